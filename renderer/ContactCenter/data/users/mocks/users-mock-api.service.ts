import { inject, InjectionToken, type Provider, Service } from '@angular/core';
import type { RendererEnvironment } from '@core/environment/environment.model';
import { HttpUsersApiService, UsersApiService } from '../users-api.service';
import type { User } from '../user.model';

const MOCK_USERS_COUNT = new InjectionToken<number>('users.mock_count');

/** Adds mock users to the real ones. Each request returns different mock users. */
@Service({ autoProvided: false })
export class UsersMockApiService extends HttpUsersApiService {
  private readonly count = inject(MOCK_USERS_COUNT);

  override async getAll(withDeleted?: boolean): Promise<User[]> {
    const [users, { generateMockUsers }] = await Promise.all([
      super.getAll(withDeleted),
      import('./mock-users'),
    ]);
    const lastId = Math.max(0, ...users.map(({ id }) => id));
    return [...users, ...generateMockUsers(this.count, lastId)];
  }
}

export const createUserMocks = (users: RendererEnvironment['users']): Provider[] =>
  users?.addMockUsers
    ? [
        { provide: MOCK_USERS_COUNT, useValue: users.addMockUsers },
        { provide: UsersApiService, useClass: UsersMockApiService },
      ]
    : [];
