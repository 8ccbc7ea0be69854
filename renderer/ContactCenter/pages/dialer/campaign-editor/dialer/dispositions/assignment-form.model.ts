import { limit } from '@core/utils/number-utils.model';
import { periodToSeconds, type PeriodUnitValue, secondsToPeriod } from '@core/utils/period.model';
import type { DispositionAssignment } from '@data/dispositions/disposition.model';

/** The values in the menu of a disposition (a call outcome) before the user applies them. */
export type AssignmentForm = {
  code: 'Final' | 'Retry';
  /** Whether the disposition has its own retry policy instead of the campaign's. */
  customRules: boolean;
  /** The disposition's own retry period, or null if it uses the campaign's. */
  retryPeriod: PeriodUnitValue | null;
  /**
   * The disposition's own number of attempts. Null if it uses the campaign's setting, as all agent
   * dispositions do.
   */
  maxAttempts: number | null;
};

/** The campaign's retry policy, which applies to dispositions without custom rules. */
export type RetryDefaults = { retryPeriodSecs: number; maxAttempts: number };

export const attemptLimits = { min: 2, max: 20 };

export function toAssignmentForm(
  { resultCode, customRetryConfig }: DispositionAssignment,
  defaults: RetryDefaults,
  hasAttempts: boolean,
): AssignmentForm {
  const code = resultCode === 'Final' ? 'Final' : 'Retry';
  const customRules = resultCode === 'RetryCustom' && !!customRetryConfig;
  const { retryPeriodSec, maxAttemptsPerRecord = null } = customRetryConfig ?? {};
  const form: AssignmentForm = {
    code,
    customRules,
    retryPeriod: retryPeriodSec ? secondsToPeriod(retryPeriodSec) : null,
    maxAttempts: maxAttemptsPerRecord,
  };
  return normalizeForm(form, defaults, hasAttempts);
}

/**
 * With custom rules, fills empty retry fields with the campaign's values. Otherwise, clears them.
 */
export function normalizeForm(
  { code, customRules, retryPeriod, maxAttempts }: AssignmentForm,
  defaults: RetryDefaults,
  hasAttempts: boolean,
): AssignmentForm {
  if (code === 'Final' || !customRules) {
    return { code, customRules: false, retryPeriod: null, maxAttempts: null };
  }
  return {
    code,
    customRules,
    retryPeriod: retryPeriod ?? secondsToPeriod(defaults.retryPeriodSecs),
    maxAttempts: hasAttempts ? limit(maxAttempts ?? defaults.maxAttempts, attemptLimits) : null,
  };
}

export function toAssignment({
  code,
  customRules,
  retryPeriod,
  maxAttempts,
}: AssignmentForm): DispositionAssignment {
  if (!customRules || !retryPeriod) return { resultCode: code };
  const customRetryConfig = {
    retryPeriodSec: periodToSeconds(retryPeriod),
    ...(maxAttempts !== null && { maxAttemptsPerRecord: maxAttempts }),
  };
  return { resultCode: 'RetryCustom', customRetryConfig };
}

export type RetrySummary = Record<'period' | 'attempts', { value: number; isCustom: boolean }>;

/**
 * Returns when and how often the dialer calls people back after calls with this outcome. Null if
 * the dialer doesn't call them back.
 */
export function summarizeRetry(
  { resultCode, customRetryConfig }: DispositionAssignment,
  defaults: RetryDefaults,
): RetrySummary | null {
  if (resultCode === 'Final') return null;
  const custom = resultCode === 'RetryCustom' ? customRetryConfig : undefined;
  const period = custom?.retryPeriodSec ?? defaults.retryPeriodSecs;
  const attempts = custom?.maxAttemptsPerRecord ?? defaults.maxAttempts;
  return {
    period: { value: period, isCustom: period !== defaults.retryPeriodSecs },
    attempts: { value: attempts, isCustom: attempts !== defaults.maxAttempts },
  };
}
