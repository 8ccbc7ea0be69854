import { inject, Service } from '@angular/core';
import { BaseErrorHandler } from '@core/http/base-error-handler';
import { toLoggedError } from '@core/http/logged-error.model';
import { isRefusal, waitForAnswer } from '@core/http/lost-answer.model';
import { SingleCreation } from '@core/http/single-creation';
import {
  hasErrorCode,
  isNoChanges,
  isSuccess,
  type OperationAnswer,
} from '@core/utils/operation-status.model';
import { hasSameRights } from './role-utils.model';
import type { Role, RoleUpdate } from './role.model';
import { type RoleOperation, RolesApiService } from './roles-api.service';
import { RolesStore } from './roles.store';

/** Changes roles in the backend, and then in the store. Shows an error if a change fails. */
@Service()
export class RolesService extends BaseErrorHandler {
  private readonly rolesApiService = inject(RolesApiService);
  private readonly rolesStore = inject(RolesStore);
  private readonly creation = new SingleCreation(
    () => this.rolesStore.getAll(),
    () => this.loadAnew(),
  );
  /** New roles that were sent but got no response. The backend may have created one of them. */
  private rolesWithoutResponse: RoleUpdate[] = [];

  /**
   * Loads the current role, applies the user's changes to it and saves the result. Fails if the
   * role no longer exists.
   */
  async put(id: string, applyChanges: (storedRole: Role) => RoleUpdate): Promise<RoleOperation> {
    const request = waitForAnswer(this.changeStoredRole(id, applyChanges));
    const answer = await this.handleErrors('put', request);
    if (isSuccess(answer.status) && answer.data) this.rolesStore.update(id, answer.data);
    return answer;
  }

  async create(role: RoleUpdate): Promise<OperationAnswer<Role>> {
    const request = this.creation.create<OperationAnswer<Role>>(
      role.name,
      () => this.sendNew(role),
      (createdRole) => this.updateAfterLostResponse(createdRole, role),
    );
    const answer = await this.handleErrors('create', request);
    this.rolesWithoutResponse = [];
    if (isSuccess(answer.status) && answer.data) this.rolesStore.add(answer.data);
    return answer;
  }

  async delete(id: string): Promise<RoleOperation> {
    const answer = await this.handleErrors('delete', this.remove(id));
    if (isSuccess(answer.status) && answer.id) this.rolesStore.remove(answer.id);
    return answer;
  }

  /** Sets the role that is shown or edited. */
  setActive(id: string | null): void {
    this.rolesStore.setActive(id);
  }

  private async changeStoredRole(
    id: string,
    applyChanges: (storedRole: Role) => RoleUpdate,
  ): Promise<RoleOperation> {
    const roles = await this.loadAnew();
    const storedRole = roles.find((role) => role.id === id);
    if (!storedRole) return { status: 'fupd', message: 'Could not find the target role' };
    return this.rolesApiService.put(applyChanges(storedRole));
  }

  private sendNew(role: RoleUpdate): Promise<OperationAnswer<Role>> {
    this.rolesWithoutResponse.push(role);
    return this.rolesApiService.create(role);
  }

  /**
   * Called if an earlier request got no response, but a role with the same name now exists. If the
   * earlier request created this role, updates the role with the user's latest changes.
   */
  private async updateAfterLostResponse(
    createdRole: Role,
    role: RoleUpdate,
  ): Promise<OperationAnswer<Role>> {
    const wasSentByThisUser = this.rolesWithoutResponse.some((sentRole) =>
      hasSameRights(createdRole, sentRole),
    );
    // A colleague has created the role. The backend refuses the new role because of its name, and
    // the user sees the backend's error.
    if (!wasSentByThisUser) return this.sendNew(role);
    const answer = await this.rolesApiService.put({ ...role, id: createdRole.id });
    const isUpdated = isSuccess(answer.status) || isNoChanges(answer.status);
    return {
      ...answer,
      status: isUpdated ? 'crd' : answer.status,
      data: { ...createdRole, ...answer.data },
    };
  }

  private async loadAnew(): Promise<Role[]> {
    const roles = await this.rolesApiService.loadAnew();
    this.rolesStore.setIfChanged(roles);
    return roles;
  }

  private async remove(id: string): Promise<RoleOperation> {
    const answer = await this.rolesApiService.delete(id);
    // A colleague has already deleted the role.
    return hasErrorCode(answer, 'RoleNotFound') ? { status: 'del', id } : answer;
  }

  private async handleErrors<Answer extends OperationAnswer>(
    methodName: string,
    request: Promise<Answer>,
  ): Promise<Answer> {
    try {
      const answer = await request;
      const isAccepted = isSuccess(answer.status) || isNoChanges(answer.status);
      if (!isAccepted) this.handleErrorResponse(answer);
      return answer;
    } catch (error) {
      console.error(`[RolesService.${methodName}]:`, toLoggedError(error));
      this.handleErrorResponse(error);
      const mayHaveSucceeded = !isRefusal(error);
      if (mayHaveSucceeded) void this.rolesStore.load({ skipLoadingIndication: true });
      throw error;
    }
  }
}
