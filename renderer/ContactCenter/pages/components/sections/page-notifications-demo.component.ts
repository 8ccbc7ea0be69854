/*
 * Shows a page notification of each kind used here: an error with a short text and an action, a
 * warning with a long text that contains a link, and an info message without an action.
 */
import { Component } from '@angular/core';
import { PageNotificationComponent } from '@ui-kit/page-notification/page-notification.component';

/**
 * The text and action attributes mark the projected parts. The links are plain hash addresses, so
 * following one changes the fragment without reloading the page, and no router directive has to be
 * imported.
 */
@Component({
  selector: 'app-page-notifications-demo',
  imports: [PageNotificationComponent],
  template: `
    <h2>Page Notifications</h2>
    <app-page-notification kind="error">
      <span text>Time setting on your computer doesn't fit timezone in your profile</span>
      <a action class="secondary dark" href="#/components">Change</a>
    </app-page-notification>
    <app-page-notification kind="warning">
      <span text
        >Your trial ends in three days. Choose a plan <a href="#/components">here</a> to keep your
        numbers, recordings and reports, and to go on taking calls without an interruption.</span
      >
      <a action class="secondary" href="#/components">Contact</a>
    </app-page-notification>
    <app-page-notification kind="info">
      <span text
        >There are members in the user list with undefined roles marked as "Legacy." Please update
        their information.</span
      >
    </app-page-notification>
  `,
  styles: `
    app-page-notification {
      margin-bottom: 8px;
    }
  `,
})
export class PageNotificationsDemoComponent {}
