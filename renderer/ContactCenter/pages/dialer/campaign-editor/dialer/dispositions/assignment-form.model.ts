import { limit } from '@core/utils/number-utils.model';
import { periodToSeconds, type PeriodUnitValue, secondsToPeriod } from '@core/utils/period.model';
import type { DispositionAssignment } from '@data/dispositions/disposition.model';

/** What the menu of a disposition holds until it is applied. */
export type AssignmentForm = {
  code: 'Final' | 'Retry';
  /** The disposition has a retry policy of its own. */
  customRules: boolean;
  /** Null without custom rules. */
  retryPeriod: PeriodUnitValue | null;
  /** Null without custom rules, and for agent dispositions. */
  maxAttempts: number | null;
};

/** The retry policy of the campaign. */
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

/** Fills in the campaign's policy with custom rules, and leaves out what means nothing without. */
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

/** Returns when, and how often, people are called again after an outcome. */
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
