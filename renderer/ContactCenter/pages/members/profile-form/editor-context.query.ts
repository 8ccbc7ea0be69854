import { inject, Service } from '@angular/core';
import { BaseQuery } from '@core/store/base-query';
import { whenLoaded } from '@core/store/when-loaded';
import { UsersQuery } from '@data/users/users.query';
import { combineLatest, firstValueFrom, map, type Observable } from 'rxjs';
import { findFreeExtension, type OccupiedExtensions } from '../validation/profile-errors.model';
import { type EditorContextState, EditorContextStore } from './editor-context.store';

/** Knows which extensions are left for a member. */
@Service()
export class EditorContextQuery extends BaseQuery<EditorContextState> {
  private readonly usersQuery = inject(UsersQuery);

  /**
   * Emits without the reserved ones if these can't be loaded. The service checks them once more.
   */
  readonly occupiedExtensions$: Observable<OccupiedExtensions> = combineLatest([
    whenLoaded(this, this.select('extensions')),
    this.usersQuery.withLoading(this.usersQuery.allExtensions$),
  ]).pipe(map(([extensions, occupied]) => ({ reserved: extensions?.reserved ?? [], occupied })));

  constructor() {
    const editorContextStore = inject(EditorContextStore);
    super(editorContextStore, (options) => editorContextStore.init(options));
  }

  /** Null when all are taken. */
  async getFreeExtension(): Promise<string | null> {
    return findFreeExtension(await firstValueFrom(this.occupiedExtensions$));
  }
}
