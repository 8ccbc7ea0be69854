import type { EventProperties } from '@core/analytics/analytics-config.model';
import { secondsToPeriod } from '@core/utils/period.model';
import type { DispositionAssignment } from '@data/dispositions/disposition.model';

/** Returns event properties that describe what a campaign does after a given call outcome. */
export function describeAssignment({
  resultCode,
  customRetryConfig,
}: DispositionAssignment): EventProperties {
  const isCustom = resultCode === 'RetryCustom';
  const period = isCustom && customRetryConfig?.retryPeriodSec;
  return {
    Mode: resultCode === 'Final' ? 'final' : 'retry',
    Rules: isCustom ? 'custom' : 'default',
    ...(period ? { Period: secondsToPeriod(period).type } : {}),
  };
}
