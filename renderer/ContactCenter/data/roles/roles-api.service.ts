/*
 * Loads, saves, creates and deletes roles over HTTP. Callers depend on the abstract class, and the
 * HTTP class fulfils it by passing each call to the inherited `send` with a method, a path and,
 * for saving, a body.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import { singleFlight } from '@core/utils/async-utils.model';
import type { OperationAnswer } from '@core/utils/operation-status.model';
import type { Role, RoleUpdate } from './role.model';

export type RoleOperation = OperationAnswer<Partial<Role>> & { id?: string };

export abstract class RolesApiService {
  /** If a request is already running, returns its response instead of sending another one. */
  abstract load(): Promise<Role[]>;
  /** Always sends a new request, so that the roles are up to date. */
  abstract loadAnew(): Promise<Role[]>;
  abstract put(role: RoleUpdate): Promise<RoleOperation>;
  abstract create(role: RoleUpdate): Promise<OperationAnswer<Role>>;
  abstract delete(id: string): Promise<RoleOperation>;
}

/**
 * Not provided automatically, so it has to be listed in the providers.
 */
@Service({ autoProvided: false })
export class HttpRolesApiService extends RestApiService implements RolesApiService {
  protected readonly serviceLogName = 'RolesApiService';

  @singleFlight()
  load(): Promise<Role[]> {
    // Only this method is shared between simultaneous callers. `loadAnew` must stay undecorated,
    // or it could return an answer requested before a change.
    return this.loadAnew();
  }

  loadAnew(): Promise<Role[]> {
    return this.send('load', 'GET', ['getRolesUrl']);
  }

  put(role: RoleUpdate): Promise<RoleOperation> {
    return this.send('put', 'PUT', ['getRolesUrl', role.id], { body: role });
  }

  /**
   * Unlike `put`, leaves the id out of the path, because the backend chooses it.
   */
  create(role: RoleUpdate): Promise<OperationAnswer<Role>> {
    return this.send('create', 'POST', ['getRolesUrl'], { body: role });
  }

  delete(id: string): Promise<RoleOperation> {
    return this.send('delete', 'DELETE', ['getRolesUrl', id]);
  }
}
