import type { CallState, CallStatus, RequestDirection } from '@data/interactions/request.model';

/** Determines the icon of a call. A call without a mark has no icon. */
export type CallMark =
  'connected' | 'dropped' | 'inbound-missed' | 'outbound-missed' | 'ongoing' | 'hold' | 'ringing';

type Presentation = { text: string; mark?: CallMark };

const live: Record<CallStatus, Presentation> = {
  Hold: { text: 'Call on hold...', mark: 'hold' },
  Ongoing: { text: 'Ongoing call...', mark: 'ongoing' },
  Ringing: { text: 'Ringing...', mark: 'ringing' },
};

const ended: Partial<Record<CallState, Presentation>> = {
  Accepted: { text: 'Accepted call...', mark: 'connected' },
  Connected: { text: 'Connected call...', mark: 'connected' },
  Dropped: { text: 'Dropped call...', mark: 'dropped' },
  Missed: { text: 'Didn’t connect...', mark: 'outbound-missed' },
};

/** Uses the status of a call in progress, or the state of a call that has ended. */
export function presentCall(
  direction: RequestDirection,
  state: CallState,
  status?: CallStatus,
): Presentation {
  const presentation = (status ? live[status] : ended[state]) ?? { text: 'Unknown call type' };
  const isMissedByUs = !status && state === 'Missed' && direction === 'Inbound';
  return isMissedByUs ? { ...presentation, mark: 'inbound-missed' } : presentation;
}
