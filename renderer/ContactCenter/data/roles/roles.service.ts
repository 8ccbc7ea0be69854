import { inject, Service } from '@angular/core';
import { BaseErrorHandler } from '@core/http/base-error-handler';
import { toLoggedError } from '@core/http/logged-error.model';
import { isSuccess, type OperationAnswer } from '@core/utils/operation-status.model';
import type { Role } from './role.model';
import { type RoleOperation, RolesApiService } from './roles-api.service';
import { RolesStore } from './roles.store';

/**
 * Returns the backend's answer. A refused change leaves the store as it is, and the caller shows
 * the error.
 */
@Service()
export class RolesService extends BaseErrorHandler {
  private readonly rolesApiService = inject(RolesApiService);
  private readonly rolesStore = inject(RolesStore);

  async put(role: Role): Promise<RoleOperation> {
    const answer = await this.report('put', this.rolesApiService.put(role));
    const { status, id, data } = answer;
    if (isSuccess(status) && id && data) this.rolesStore.update(id, data);
    return answer;
  }

  async create(role: Role): Promise<OperationAnswer<Role>> {
    const answer = await this.report('create', this.rolesApiService.create(role));
    if (isSuccess(answer.status) && answer.data) this.rolesStore.add(answer.data);
    return answer;
  }

  async delete(id: string): Promise<RoleOperation> {
    const answer = await this.report('delete', this.rolesApiService.delete(id));
    if (isSuccess(answer.status) && answer.id) this.rolesStore.remove(answer.id);
    return answer;
  }

  /** The role that is shown or edited. */
  setActive(id: string | null): void {
    this.rolesStore.setActive(id);
  }

  private async report<Answer>(name: string, request: Promise<Answer>): Promise<Answer> {
    try {
      return await request;
    } catch (error) {
      console.error(`[RolesService.${name}]:`, toLoggedError(error));
      this.handleErrorResponse(error);
      throw error;
    }
  }
}
