/*
 * Keeps the roles by `id` and fills itself from the backend, replacing the whole list after a
 * load.
 */
import { inject, Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, loadAgainIfStoreChanged, runLoad } from '@core/store/run-load';
import type { Role } from './role.model';
import { RolesApiService } from './roles-api.service';

@Service()
export class RolesStore extends BaseEntityStore<Role> {
  private readonly rolesApiService = inject(RolesApiService);

  constructor() {
    super({}, { name: 'roles', idKey: 'id' });
  }

  /**
   * If the store changes during the request, the response may be outdated, so the roles are
   * requested again before `set`.
   */
  load(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this,
      () => loadAgainIfStoreChanged(this, () => this.rolesApiService.load()),
      (roles) => this.set(roles),
      options,
    );
  }
}
