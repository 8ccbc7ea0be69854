/*
 * Chooses between two versions of a notice, depending on whether the user may edit the profile:
 * one links to the page for editing it, the other refers the user to a manager.
 */
import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ProfileAccessService } from '@data/access/profile-access.service';
import { LegacyRoutePaths } from '@core/routing/route-paths.model';
import { PROFILE_PATH } from '@core/routing/user-paths';

/** Explains that outgoing calls are limited until the emergency address is confirmed. */
@Component({
  selector: 'app-webphone-emergency',
  imports: [RouterLink],
  template: `
    @if (mayEditProfile) {
      Outbound calling temporarily limited until your
      <a [routerLink]="editPath">Emergency Address</a> is confirmed
    } @else {
      Outbound calling temporarily limited until your Emergency Address is&nbsp;confirmed. Ask your
      manager for assistance.
    }
  `,
  styleUrl: './notice.scss',
})
export class WebphoneEmergencyComponent {
  /**
   * Evaluated once, when the component is created. A permission that changes later doesn't switch
   * the text.
   */
  protected readonly mayEditProfile = inject(ProfileAccessService).mayEditProfile();
  /**
   * An array of router commands, which RouterLink joins into one path.
   */
  protected readonly editPath = [inject(PROFILE_PATH), LegacyRoutePaths.edit];
}
