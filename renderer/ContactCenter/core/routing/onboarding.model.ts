/*
 * Tells whether a user's onboarding is still open and whether a URL leads there. Missing `info`
 * counts as finished.
 */
import { OnboardingState, type OnboardingInfo } from '../config/config-document.model';
import { RoutePaths } from './route-paths.model';

export const isOnboardingUnfinished = (info: OnboardingInfo | undefined): boolean =>
  info?.onboardingState === OnboardingState.NoStepsDone ||
  info?.onboardingState === OnboardingState.Step1Done;

export const isOnboardingUrl = (url: string): boolean => url.includes(RoutePaths.onboarding);
