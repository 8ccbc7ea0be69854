/*
 * Maps a call to a text and an optional mark. One table covers calls in progress by status, the
 * other covers ended calls by state, and `presentCall` picks the table by whether there is a
 * status.
 */
import type { CallState, CallStatus, RequestDirection } from '@data/interactions/request.model';

/** Determines which icon is shown for a call. */
export type CallMark =
  'connected' | 'dropped' | 'inbound-missed' | 'outbound-missed' | 'ongoing' | 'hold' | 'ringing';

type Presentation = { text: string; mark?: CallMark };

const livePresentations: Record<CallStatus, Presentation> = {
  Hold: { text: 'Call on hold...', mark: 'hold' },
  Ongoing: { text: 'Ongoing call...', mark: 'ongoing' },
  Ringing: { text: 'Ringing...', mark: 'ringing' },
};

/**
 * Partial, because some states have no entry. An ended call that is 'Abandoned' therefore gets the
 * fallback text and no mark.
 */
const endedPresentations: Partial<Record<CallState, Presentation>> = {
  Accepted: { text: 'Accepted call...', mark: 'connected' },
  Connected: { text: 'Connected call...', mark: 'connected' },
  Dropped: { text: 'Dropped call...', mark: 'dropped' },
  Missed: { text: 'Didn’t connect...', mark: 'outbound-missed' },
};

/** Returns the text and the icon for a call. For a call in progress, pass its `status`. */
export function presentCall(
  direction: RequestDirection,
  state: CallState,
  status?: CallStatus,
): Presentation {
  const hasEnded = !status;
  const presentation = hasEnded ? endedPresentations[state] : livePresentations[status];
  if (!presentation) return { text: 'Unknown call type' };
  const isMissedInboundCall = hasEnded && state === 'Missed' && direction === 'Inbound';
  // Copies the entry, because changing the shared one would affect later missed outbound calls.
  return isMissedInboundCall ? { ...presentation, mark: 'inbound-missed' } : presentation;
}
