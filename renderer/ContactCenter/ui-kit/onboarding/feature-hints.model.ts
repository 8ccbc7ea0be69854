import type { FeatureHint, WindowConfig } from '@bridge/window-config.model';
import type { SubscriptionLimits } from '@core/config/config-document.model';

/** A hint from the configuration, and whether to show the hint. */
export type OnboardingData = { show: boolean } & Partial<FeatureHint>;

type Limits = Pick<SubscriptionLimits, 'CreatedDateTime'>;
type Config = Pick<WindowConfig, 'onboardings'>;

/** The ids of features that have been presented as new. */
export const OnboardingFeatureIds = {
  outCampInCallLog: 'out-camp-in-call-log',
  callLogDialTime: 'call-log--dial-time',
  roles: 'roles',
} as const;

const findHint = ({ onboardings }: Config, featureId: string | null | undefined) =>
  onboardings?.find((hint) => hint.featureId === featureId);

/**
 * Returns the hint that explains a new feature. The hint is shown for `durationInDays` after its
 * start date, but only to accounts that were created before the start date.
 */
export function getOnboardingData(
  limits: Limits | null | undefined,
  config: Config,
  featureId: string | null | undefined,
): OnboardingData {
  const hint = findHint(config, featureId);
  if (!limits || !hint?.dateStart || !hint.durationInDays) return { show: false };
  const start = new Date(hint.dateStart);
  const end = new Date(start);
  end.setDate(end.getDate() + hint.durationInDays);
  const now = new Date();
  if (now < start || now > end) return { show: false };
  const wasAccountCreatedBefore = new Date(limits.CreatedDateTime) < start;
  return { ...hint, show: wasAccountCreatedBefore };
}

export const shouldShowOnboarding = (...request: Parameters<typeof getOnboardingData>): boolean =>
  getOnboardingData(...request).show;

/** Returns whether the start date of the hint is in the future. */
export function isFeatureUpcoming(config: Config, featureId: string | null | undefined): boolean {
  const hint = findHint(config, featureId);
  return !!hint?.dateStart && new Date(hint.dateStart) > new Date();
}
