import { InjectionToken } from '@angular/core';
import { RoutePaths } from './route-paths.model';

export const membersRouteNames = {
  root: RoutePaths.members,
  view: 'view',
  edit: 'edit',
  id: 'id',
  invite: 'invite',
  profile: 'profile',
  from: 'from',
} as const;

/** Router commands that open the members pages. Append a user's guid to `view` and `edit`. */
export type MembersRouteCommands = Readonly<
  Record<'view' | 'edit' | 'invite' | 'viewProfile' | 'editProfile', readonly string[]>
> & {
  /** The query parameter with the guid of the user to duplicate. */
  from_query: string;
};

export function membersRouteCommands(): MembersRouteCommands {
  const { root, view, edit, invite, profile, from } = membersRouteNames;
  return {
    view: ['/', root, view],
    edit: ['/', root, edit],
    invite: ['/', root, invite],
    viewProfile: ['/', root, profile],
    editProfile: ['/', root, profile, edit],
    from_query: from,
  };
}

export const membersRouting = new InjectionToken<MembersRouteCommands>(
  'app:members:routing:token',
  { factory: membersRouteCommands },
);
