import { inject, Service } from '@angular/core';
import { BaseQuery } from '@core/store/base-query';
import { whenLoaded } from '@core/store/when-loaded';
import { UsersQuery } from '@data/users/users.query';
import { combineLatest, firstValueFrom, map, type Observable } from 'rxjs';
import { findFreeExtension, type OccupiedExtensions } from '../validation/profile-errors.model';
import { type EditorContextState, EditorContextStore } from './editor-context.store';

/** Finds out which extensions are still free. */
@Service()
export class EditorContextQuery extends BaseQuery<EditorContextState> {
  private readonly usersQuery = inject(UsersQuery);

  /**
   * All extensions that are taken or reserved. If the reserved extensions can't be loaded,
   * `reserved` is empty, and only the backend rejects them.
   */
  readonly occupiedExtensions$: Observable<OccupiedExtensions> = combineLatest([
    whenLoaded(this, this.select('extensions')),
    this.usersQuery.withLoading(this.usersQuery.allExtensions$),
  ]).pipe(map(([extensions, occupied]) => ({ reserved: extensions?.reserved ?? [], occupied })));

  constructor() {
    const editorContextStore = inject(EditorContextStore);
    super(editorContextStore, (options) => editorContextStore.init(options));
  }

  /** Returns an extension that no member has yet, or null if all extensions are taken. */
  async getFreeExtension(): Promise<string | null> {
    return findFreeExtension(await firstValueFrom(this.occupiedExtensions$));
  }
}
