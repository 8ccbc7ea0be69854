/*
 * Translates access checks into router results: a positive answer lets the navigation continue,
 * and a refusal becomes a redirect to the start page, for most pages with an error message.
 */
import { inject } from '@angular/core';
import { type CanActivateFn, type CanDeactivateFn, Router } from '@angular/router';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { ProfileAccessService } from '@data/access/profile-access.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { mayDiscardChanges } from '@ui-kit/modal/discard-changes';
import { EditorStateController } from './editor-state.controller';

/**
 * `inject` works only in an injection context, which the router provides while a guard runs, so
 * this must be called synchronously from a guard.
 */
const redirectToStart = () => inject(Router).createUrlTree(['/']);

function denyAccess() {
  inject(ToastNotificationsService).openDefaultAccessError();
  return redirectToStart();
}

/**
 * Redirects without a message, unlike the guards that use `denyAccess`.
 */
export const canViewMembersGuard: CanActivateFn = () =>
  inject(UserAccessControlService).mayViewUsers() || redirectToStart();

export const canInviteMembersGuard: CanActivateFn = () =>
  inject(UserAccessControlService).mayInviteUsers() || denyAccess();

export const canViewProfileGuard: CanActivateFn = () =>
  inject(ProfileAccessService).mayViewProfile() || denyAccess();

export const canEditProfileGuard: CanActivateFn = () =>
  inject(ProfileAccessService).mayEditProfile() || denyAccess();

export const discardMemberChangesGuard: CanDeactivateFn<unknown> = () =>
  mayDiscardChanges(inject(EditorStateController));
