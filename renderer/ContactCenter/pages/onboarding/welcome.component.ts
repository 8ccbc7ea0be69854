/*
 * Greets the current user by full name and links to the time zone step. The greeting waits until
 * the users query delivers a user, while the logo and the artwork don't depend on one. A page view
 * is sent after the first render, and a click on the link sends its own event.
 */
import { afterNextRender, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { rendererEnvironment } from '@core/environment/environment';
import { getOnboardingWelcomeText } from '@data/user-details/user-details.model';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { OnboardingAnalyticsService } from './onboarding-analytics.service';
import { timezoneStepPath } from './onboarding-paths.model';

/** The first page that new users see. */
@Component({
  selector: 'app-welcome',
  imports: [RouterLink],
  template: `
    <section>
      <img src="assets/brand/logo-name-dark.svg" width="160" height="40" [alt]="brand" />
      @if (user(); as user) {
        <div class="greeting" animate.enter="fade-in">
          <h1>Hey, {{ name() }}!<br />Welcome to {{ brand }}</h1>
          <p>{{ text() }}</p>
          <a
            class="primary"
            [routerLink]="timezoneStepPath"
            (click)="analytics.sendEvent('Onb_Get_Started')"
            >Get started</a
          >
        </div>
      }
    </section>
    <img class="art" src="assets/images/art/onboarding-welcome.svg" alt="" />
  `,
  styleUrl: './welcome.component.scss',
})
export class WelcomeComponent {
  protected readonly analytics = inject(OnboardingAnalyticsService);
  protected readonly timezoneStepPath = timezoneStepPath;
  protected readonly brand = rendererEnvironment.brand;
  /**
   * Undefined until the query emits, because toSignal gets no initial value. The template
   * therefore checks it before it shows the name.
   */
  protected readonly user = toSignal(inject(UsersQuery).current$);
  protected readonly name = computed(() => getFullUserName(this.user()));
  protected readonly text = computed(() => {
    // Passes a missing user through, so that the welcome text is only built for a real one.
    const user = this.user();
    return user && getOnboardingWelcomeText(user);
  });

  constructor() {
    // The callback runs once, so a user that arrives later doesn't cause a second page view.
    afterNextRender(() => this.analytics.sendPageView());
  }
}
