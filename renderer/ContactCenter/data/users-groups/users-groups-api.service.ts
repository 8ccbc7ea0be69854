/*
 * Requests the full list of workgroups, behind an abstract class that serves as the injection
 * token.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import type { UsersGroup } from './users-group.model';

export abstract class UsersGroupsApiService {
  abstract getAll(): Promise<UsersGroup[]>;
}

/**
 * Has to be provided explicitly for the abstract class that callers inject.
 */
@Service({ autoProvided: false })
export class HttpUsersGroupsApiService extends RestApiService implements UsersGroupsApiService {
  protected readonly serviceLogName = 'UsersGroupsApiService';

  getAll(): Promise<UsersGroup[]> {
    return this.send('getAll', 'GET', ['getUsersGroups']);
  }
}
