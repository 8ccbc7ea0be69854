/*
 * Decides whether a navigation below the guarded route may go on or first leads to the onboarding.
 * It takes a single reading of the onboarding and manager data, so later changes to them don't
 * redirect an open page.
 */
import { inject } from '@angular/core';
import { Router, type CanActivateChildFn } from '@angular/router';
import { combineLatest, map, take } from 'rxjs';
import { OnboardingState } from '../config/config-document.model';
import { ConfigStateQuery } from '../config/config-state.query';
import { isOnboardingUnfinished } from './onboarding.model';
import { OnboardingRoutePaths, RoutePaths } from './route-paths.model';

/** Redirects new users to the onboarding, but not managers who work on their behalf. */
export const OnboardingGuard: CanActivateChildFn = () => {
  const { $onboardingInfo, $managerInfo } = inject(ConfigStateQuery);
  // Injected here because the `map` callback may run outside the injection context.
  const router = inject(Router);
  const { welcome, steps, emergency } = OnboardingRoutePaths;
  return combineLatest([$onboardingInfo, $managerInfo]).pipe(
    take(1),
    map(([onboardingInfo, managerInfo]) => {
      if (managerInfo || !isOnboardingUnfinished(onboardingInfo)) return true;
      // `NoStepsDone` leads to `/onboarding/welcome`, `Step1Done` to
      // `/onboarding/steps/emergency`.
      const isNew = onboardingInfo?.onboardingState === OnboardingState.NoStepsDone;
      const path = isNew ? [welcome] : [steps, emergency];
      return router.createUrlTree(['/', RoutePaths.onboarding, ...path]);
    }),
  );
};
