/*
 * Maps the paths of the members area to its pages and attaches the guards that control entering
 * and leaving them. The pages that edit or invite share one leave guard, which asks the
 * `EditorStateController` provided by the parent route.
 */
import type { Routes } from '@angular/router';
import { membersRouteNames } from '@core/routing/members-routing';
import { AddressEditorService } from '@data/user-details/address/address-editor.service';
import { MemberEditorPageComponent } from './editor/member-editor-page.component';
import { EditorStateController } from './editor-state.controller';
import { MemberInvitePageComponent } from './invite/member-invite-page.component';
import { MembersListPageComponent } from './list/members-list-page.component';
import {
  canEditProfileGuard,
  canInviteMembersGuard,
  canViewMembersGuard,
  canViewProfileGuard,
  discardMemberChangesGuard,
} from './members.guards';
import { ProfileEditorPageComponent } from './profile/profile-editor-page.component';
import { ProfileViewPageComponent } from './profile/profile-view-page.component';

const { view, edit, id, invite, profile } = membersRouteNames;
/**
 * The path of the member list while no member is open. When a member is open, the member's guid
 * follows the slash. All redirects lead directly to this path, because the router doesn't follow a
 * second redirect.
 */
const listPath = `${view}/`;

/**
 * The router takes the first match, so the wildcard has to stay last. The empty path needs
 * `pathMatch: 'full'`, because as a prefix it would match every URL and redirect all pages to the
 * list. The providers sit on the parent route so that its pages and `discardMemberChangesGuard`
 * get the same `EditorStateController`. With separate instances, the guard couldn't see the state
 * of the open editor.
 */
export const membersRoutes: Routes = [
  {
    path: '',
    providers: [AddressEditorService, EditorStateController],
    children: [
      { path: '', pathMatch: 'full', redirectTo: listPath },
      { path: view, pathMatch: 'full', redirectTo: listPath },
      {
        path: `${view}/:${id}`,
        component: MembersListPageComponent,
        canActivate: [canViewMembersGuard],
      },
      {
        path: invite,
        component: MemberInvitePageComponent,
        canActivate: [canInviteMembersGuard],
        canDeactivate: [discardMemberChangesGuard],
      },
      {
        path: `${profile}/${edit}`,
        component: ProfileEditorPageComponent,
        canActivate: [canEditProfileGuard],
        canDeactivate: [discardMemberChangesGuard],
      },
      { path: profile, component: ProfileViewPageComponent, canActivate: [canViewProfileGuard] },
      {
        path: `${edit}/:${id}`,
        component: MemberEditorPageComponent,
        canDeactivate: [discardMemberChangesGuard],
      },
      { path: '**', redirectTo: listPath },
    ],
  },
];
