import type { User } from '../users/user.model';

/** A workgroup: a call queue or team, defined in the web console. */
export type UsersGroup = {
  /** Only the store goes by it. */
  id: number | string;
  /** What filters and selections go by. */
  guid: string;
  name: string;
  members: Pick<User, 'userGuid' | 'first_name' | 'last_name' | 'avatars'>[];
};
