/*
 * Exposes the state of `AuthStore` for reading, and the web token as a stream that passes through
 * `filterDefined`.
 */
import { inject, Service } from '@angular/core';
import { StoreQuery } from '../store/store-query';
import { filterDefined } from '../utils/stream-operators.model';
import { AuthStore, type AuthState } from './auth.store';

@Service()
export class AuthStateQuery extends StoreQuery<AuthState> {
  readonly webToken$ = this.select('webToken').pipe(filterDefined());

  constructor() {
    super(inject(AuthStore));
  }
}
