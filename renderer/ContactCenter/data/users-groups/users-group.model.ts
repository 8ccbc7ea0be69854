import type { User } from '../users/user.model';

/** A workgroup: a call queue or team, defined in the web console. */
export type UsersGroup = {
  /** Used only as the store's key. */
  id: number | string;
  /** Used by filters and selections. */
  guid: string;
  name: string;
  members: Pick<User, 'userGuid' | 'first_name' | 'last_name' | 'avatars'>[];
};
