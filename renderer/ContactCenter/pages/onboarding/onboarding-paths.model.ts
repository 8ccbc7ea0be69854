/*
 * Builds the absolute URLs of the onboarding steps, for use in links and redirects.
 */
import { OnboardingRoutePaths, RoutePaths } from '@core/routing/route-paths.model';

const steps = `/${RoutePaths.onboarding}/${OnboardingRoutePaths.steps}`;

export const timezoneStepPath = `${steps}/${OnboardingRoutePaths.timezone}`;
export const emergencyStepPath = `${steps}/${OnboardingRoutePaths.emergency}`;
