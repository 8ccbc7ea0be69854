/*
 * Converts a campaign's retry rules between two lists, one for system and one for agent
 * dispositions, and a single record keyed by disposition id. Reading merges the lists, and writing
 * splits them again by whether the key is a known system id. On the way out, each rule is
 * completed from its result code and the campaign's defaults, so the lists can hold settings that
 * the record left out.
 */
import type { DispositionAssignmentLists } from '../campaigns/campaign.model';
import {
  type CustomRetryConfig,
  type DispositionAssignment,
  type DispositionAssignments,
  isSystemDispositionId,
  parseSystemDispositionId,
} from './disposition.model';

/** A campaign's default retry settings. */
export type RetryDefaults = { maxAttempts?: number; retryPeriodSecs?: number };

/**
 * A list that is absent counts as empty. An unknown system id throws, so no partial record is
 * returned.
 */
export function mapDispositionAssignmentsFromApi({
  agentDispositionAssignments = [],
  systemDispositionAssignments = [],
}: DispositionAssignmentLists): DispositionAssignments {
  return Object.fromEntries([
    ...agentDispositionAssignments.map((entry) => [entry.dispositionGuid, entry.dispositionResult]),
    ...systemDispositionAssignments.map((entry) => [
      parseSystemDispositionId(entry.dispositionId),
      entry.dispositionResult,
    ]),
  ]);
}

/**
 * An id outside the system set is taken for an agent guid. The system id "12" goes out as the
 * number 12. One custom rule without a retry period throws and stops the whole conversion.
 */
export function mapDispositionAssignmentsToApi(
  assignments: DispositionAssignments,
  defaults: RetryDefaults,
): Required<DispositionAssignmentLists> {
  const entries = Object.entries(assignments);
  return {
    systemDispositionAssignments: entries
      .filter(([id]) => isSystemDispositionId(id))
      .map(([id, assignment]) => ({
        dispositionId: Number(id),
        dispositionResult: resolveDispositionResult(assignment, 'system', defaults),
      })),
    agentDispositionAssignments: entries
      .filter(([id]) => !isSystemDispositionId(id))
      .map(([id, assignment]) => ({
        dispositionGuid: id,
        dispositionResult: resolveDispositionResult(assignment, 'agent', defaults),
      })),
  };
}

/** Agent dispositions allow at least two attempts, even if the campaign allows only one. */
const MIN_ATTEMPTS_AFTER_AGENT_DISPOSITION = 2;

/** Returns complete retry settings, because the backend doesn't fill in missing ones. */
export function resolveDispositionResult(
  { resultCode, customRetryConfig }: DispositionAssignment,
  type: 'system' | 'agent',
  { maxAttempts = 2, retryPeriodSecs = 0 }: RetryDefaults,
): DispositionAssignment & { customRetryConfig: Required<CustomRetryConfig> } {
  if (resultCode === 'Final') {
    return { resultCode, customRetryConfig: { maxAttemptsPerRecord: 1, retryPeriodSec: 0 } };
  }
  // With a campaign default of 1, an agent disposition gets 2 attempts and a system one gets 1.
  // With a default of 5, both get 5.
  const defaultAttempts =
    type === 'agent' ? Math.max(MIN_ATTEMPTS_AFTER_AGENT_DISPOSITION, maxAttempts) : maxAttempts;
  // A custom config still present on the assignment is ignored here.
  if (resultCode === 'Retry') {
    const defaultRetry = { maxAttemptsPerRecord: defaultAttempts, retryPeriodSec: retryPeriodSecs };
    return { resultCode, customRetryConfig: defaultRetry };
  }
  // An explicit attempt count is kept as it is, even 1 after an agent disposition. The default
  // fills in only for undefined.
  const { maxAttemptsPerRecord = defaultAttempts, retryPeriodSec } = customRetryConfig ?? {};
  // A period of 0 is accepted, since only null and undefined are rejected.
  if (retryPeriodSec == null) {
    throw new Error('assignment with "custom retry" policy should have a retry period');
  }
  return { resultCode, customRetryConfig: { maxAttemptsPerRecord, retryPeriodSec } };
}
