/*
 * Shows one of two notices, depending on the current user's role. The role stream becomes a signal
 * that the template reads, so the notice changes with the user.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { LegacyRoutePaths, RoutePaths } from '@core/routing/route-paths.model';
import { isAdminRole } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { map } from 'rxjs';

/**
 * Explains that calls require a business number, and links administrators to the list of numbers.
 */
@Component({
  selector: 'app-webphone-business-number-empty',
  imports: [RouterLink],
  template: `
    @if (isAdmin()) {
      Business number is required. Please
      <a [routerLink]="numbersPath">select a phone number</a> to make calls.
    } @else {
      Business number is required.<br />Contact your administrator to get access to a number.
    }
  `,
  styleUrl: './notice.scss',
})
export class WebphoneBusinessNumberEmptyComponent {
  /**
   * The leading "/" makes the link absolute, so it works from whichever route shows the notice.
   */
  protected readonly numbersPath = ['/', RoutePaths.legacy, LegacyRoutePaths.numbers];
  /**
   * Until the user stream emits, the signal is undefined, so the template shows the text for
   * non-administrators.
   */
  protected readonly isAdmin = toSignal(
    inject(UsersQuery).current$.pipe(map(({ role }) => isAdminRole(role))),
  );
}
