/*
 * Lays out the onboarding steps: a header that greets the user, navigation dots, the current step
 * in the router outlet, and a link to the support chat. The dots are plain router links, so
 * clicking one changes the page without saving or skipping the current step.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink, RouterLinkActive, RouterOutlet } from '@angular/router';
import { UsersQuery } from '@data/users/users.query';
import { HeaderSimpleComponent } from '../header-simple.component';
import { emergencyStepPath, timezoneStepPath } from '../onboarding-paths.model';
import { ChatWithUsComponent } from './chat-with-us.component';

/** The frame around all steps of the onboarding. It has a dot for each step, which opens the step. */
@Component({
  selector: 'app-steps',
  imports: [ChatWithUsComponent, HeaderSimpleComponent, RouterLink, RouterLinkActive, RouterOutlet],
  template: `
    <app-header-simple [firstname]="user()?.first_name" />
    <div class="page">
      <article>
        <nav aria-label="Steps">
          @for (step of steps; track step.path) {
            <a
              routerLinkActive="active"
              ariaCurrentWhenActive="step"
              [routerLink]="step.path"
              [attr.aria-label]="step.label"
            ></a>
          }
        </nav>
        <router-outlet />
        <app-chat-with-us text="Have questions?" linkText="Chat with us" />
      </article>
    </div>
  `,
  styleUrl: './steps.component.scss',
})
export class StepsComponent {
  /**
   * Undefined until the query emits a user, so the header starts without a greeting.
   */
  protected readonly user = toSignal(inject(UsersQuery).current$);
  /**
   * The dots appear in this order. They have no visible text, so `label` is what screen readers
   * announce.
   */
  protected readonly steps = [
    { path: timezoneStepPath, label: 'Time zone' },
    { path: emergencyStepPath, label: 'Emergency address' },
  ];
}
