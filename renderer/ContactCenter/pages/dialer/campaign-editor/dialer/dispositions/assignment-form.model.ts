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
  canSetMaxAttempts: boolean,
): AssignmentForm {
  const retryPeriodSec = customRetryConfig?.retryPeriodSec;
  const form: AssignmentForm = {
    code: resultCode === 'Final' ? 'Final' : 'Retry',
    customRules: resultCode === 'RetryCustom' && !!customRetryConfig,
    retryPeriod: retryPeriodSec ? secondsToPeriod(retryPeriodSec) : null,
    maxAttempts: customRetryConfig?.maxAttemptsPerRecord ?? null,
  };
  return normalizeForm(form, defaults, canSetMaxAttempts);
}

/**
 * If the disposition has custom rules, fills empty retry fields with the campaign's values.
 * Otherwise, clears the retry fields.
 */
export function normalizeForm(
  { code, customRules, retryPeriod, maxAttempts }: AssignmentForm,
  defaults: RetryDefaults,
  canSetMaxAttempts: boolean,
): AssignmentForm {
  if (code === 'Final' || !customRules) {
    return { code, customRules: false, retryPeriod: null, maxAttempts: null };
  }
  const allowedAttempts = limit(maxAttempts ?? defaults.maxAttempts, attemptLimits);
  return {
    code,
    customRules,
    retryPeriod: retryPeriod ?? secondsToPeriod(defaults.retryPeriodSecs),
    maxAttempts: canSetMaxAttempts ? allowedAttempts : null,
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
  const customConfig = resultCode === 'RetryCustom' ? customRetryConfig : undefined;
  const period = customConfig?.retryPeriodSec ?? defaults.retryPeriodSecs;
  const attempts = customConfig?.maxAttemptsPerRecord ?? defaults.maxAttempts;
  return {
    period: { value: period, isCustom: period !== defaults.retryPeriodSecs },
    attempts: { value: attempts, isCustom: attempts !== defaults.maxAttempts },
  };
}
