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
   * Lacks the reserved extensions if they can't be loaded. The service still refuses them when the
   * member is saved.
   */
  readonly occupiedExtensions$: Observable<OccupiedExtensions> = combineLatest([
    whenLoaded(this, this.select('extensions')),
    this.usersQuery.withLoading(this.usersQuery.allExtensions$),
  ]).pipe(map(([extensions, occupied]) => ({ reserved: extensions?.reserved ?? [], occupied })));

  constructor() {
    const editorContextStore = inject(EditorContextStore);
    super(editorContextStore, (options) => editorContextStore.init(options));
  }

  /** Returns null if all extensions are taken. */
  async getFreeExtension(): Promise<string | null> {
    return findFreeExtension(await firstValueFrom(this.occupiedExtensions$));
  }
}
