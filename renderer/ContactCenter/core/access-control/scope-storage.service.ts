import { inject, Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { ACCESS_CONTROL_CONFIG } from './access-control.config';
import { isSameScope } from './scope-map.model';

export const SCOPES_STORAGE_KEY = 'veranta_scopes';

/**
 * Stores the rights, to detect at the next start whether they have changed. The page doesn't use
 * this service, because `AccessUpdatesListener` asks the backend instead.
 */
@Service()
export class ScopeStorage {
  /** Emits true if the rights have changed since the page was last opened. */
  readonly shouldReauth$ = new BehaviorSubject(false);

  constructor() {
    const { scope } = inject(ACCESS_CONTROL_CONFIG);
    const lastScope = this.getScope();
    if (lastScope !== null && !isSameScope(lastScope, scope)) this.shouldReauth$.next(true);
    this.saveScope(scope);
  }

  getScope(): string | null {
    return localStorage.getItem(SCOPES_STORAGE_KEY);
  }

  saveScope(scope: string): void {
    localStorage.setItem(SCOPES_STORAGE_KEY, scope);
  }
}
