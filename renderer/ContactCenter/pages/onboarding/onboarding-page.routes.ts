/*
 * Defines the onboarding pages and decides who may open them. A parent route without a path runs
 * one guard for all child pages, and the welcome page has a second guard of its own. Both guards
 * read the onboarding info once and return either true or a URL to redirect to.
 */
import { inject } from '@angular/core';
import { type CanActivateChildFn, type CanActivateFn, Router, type Routes } from '@angular/router';
import { OnboardingState } from '@core/config/config-document.model';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { isOnboardingUnfinished } from '@core/routing/onboarding.model';
import { OnboardingRoutePaths } from '@core/routing/route-paths.model';
import { map, take } from 'rxjs';
import { emergencyStepPath } from './onboarding-paths.model';
import { EmergencyStepComponent } from './steps/emergency-step.component';
import { StepsComponent } from './steps/steps.component';
import { TimezoneStepComponent } from './steps/timezone-step.component';
import { WelcomeComponent } from './welcome.component';

const { welcome, steps, timezone, emergency } = OnboardingRoutePaths;

/** Redirects users who have already finished onboarding, for example after they click "Back". */
const finishedGuard: CanActivateChildFn = () => {
  // Injected here because `inject` doesn't work later, inside the `map` callback.
  const router = inject(Router);
  return inject(ConfigStateQuery).$onboardingInfo.pipe(
    take(1),
    map((info) => isOnboardingUnfinished(info) || router.parseUrl('/')),
  );
};

/** Skips the welcome page for users who have already finished a step. */
const welcomeGuard: CanActivateFn = () => {
  const router = inject(Router);
  // Only the state `NoStepsDone` opens the welcome page. Any other state, or missing info, leads
  // to the emergency step.
  return inject(ConfigStateQuery).$onboardingInfo.pipe(
    take(1),
    map(
      (info) =>
        info?.onboardingState === OnboardingState.NoStepsDone || router.parseUrl(emergencyStepPath),
    ),
  );
};

/**
 * The router takes the first match, so each '**' route must stay last in its list.
 */
const pages: Routes = [
  { path: welcome, canActivate: [welcomeGuard], component: WelcomeComponent },
  {
    path: steps,
    component: StepsComponent,
    children: [
      { path: timezone, component: TimezoneStepComponent },
      { path: emergency, component: EmergencyStepComponent },
      { path: '**', redirectTo: timezone },
    ],
  },
  { path: '**', redirectTo: welcome },
];

export const onboardingRoutes: Routes = [
  { path: '', canActivateChild: [finishedGuard], children: pages },
];
