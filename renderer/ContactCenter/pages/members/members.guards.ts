import { inject } from '@angular/core';
import { type CanActivateFn, type CanDeactivateFn, Router } from '@angular/router';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { ProfileAccessService } from '@data/access/profile-access.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { mayDiscardChanges } from '@ui-kit/modal/discard-changes';
import { EditorStateController } from './editor-state.controller';

const toStart = () => inject(Router).createUrlTree(['/']);

function refuse() {
  inject(ToastNotificationsService).openDefaultAccessError();
  return toStart();
}

export const canViewMembersGuard: CanActivateFn = () =>
  inject(UserAccessControlService).mayViewUsers() || toStart();

export const canInviteMembersGuard: CanActivateFn = () =>
  inject(UserAccessControlService).mayInviteUsers() || refuse();

export const canViewProfileGuard: CanActivateFn = () =>
  inject(ProfileAccessService).mayViewProfile() || refuse();

export const canEditProfileGuard: CanActivateFn = () =>
  inject(ProfileAccessService).mayEditProfile() || refuse();

export const discardMemberChangesGuard: CanDeactivateFn<unknown> = () =>
  mayDiscardChanges(inject(EditorStateController));
