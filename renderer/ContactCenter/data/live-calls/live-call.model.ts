import type {
  InteractionDataEvent,
  SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { limit } from '@core/utils/number-utils.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';

/** All calls that were in progress at `currentServerTime`. */
export type LiveCallsSnapshot = {
  callRequests: InteractionDataEvent[];
  currentServerTime: IsoText;
  /**
   * The value of `performance.now()` before the request. Later events are newer than the snapshot.
   */
  requestedAt: number;
  /** The time on this computer's clock when the request was sent, in ms since 1970. */
  clockAtRequest: number;
  /** The time on this computer's clock when the response arrived, in ms since 1970. */
  clockAtAnswer: number;
};

/** The live call that the supervisor has joined, and the supervision mode. */
export type ActivatedCall = { guid: string | null; command: SessionSupervisionMode | null };

/**
 * Returns how many seconds this computer's clock is ahead of the server's clock. The exact offset
 * can't be measured, so `previousOffset` is kept as long as it is plausible.
 */
export function estimateClockOffset(
  {
    currentServerTime,
    clockAtRequest,
    clockAtAnswer,
  }: Pick<LiveCallsSnapshot, 'currentServerTime' | 'clockAtRequest' | 'clockAtAnswer'>,
  previousOffset: number | null,
): number {
  const serverTime = Date.parse(currentServerTime);
  if (Number.isNaN(serverTime)) {
    console.warn('[estimateClockOffset]: the server has told no time:', currentServerTime);
    return previousOffset ?? 0;
  }
  // The server read its clock at an unknown time between the request and the response.
  const minOffset = (clockAtRequest - serverTime) / MS_IN_SECOND;
  const maxOffset = (clockAtAnswer - serverTime) / MS_IN_SECOND;
  const averageOffset = (minOffset + maxOffset) / 2;
  if (previousOffset === null) return averageOffset;
  return limit(previousOffset, { min: minOffset, max: maxOffset });
}

export function isCompletedCall({ interaction }: InteractionDataEvent): boolean {
  return interaction?.dynamicRequestState === 'completed' || interaction?.evt === 'completed';
}

/** Whether an agent is talking to a client or has put them on hold. */
export function isClientConnected({ interaction }: InteractionDataEvent): boolean {
  const { callOrigin, dynamicRequestState } = interaction ?? {};
  const isConnected = dynamicRequestState === 'connected' || dynamicRequestState === 'hold';
  return isConnected && callOrigin !== 'internal';
}

export function isClientWaiting({ interaction, clientWaitingStartTime }: InteractionDataEvent) {
  return !!clientWaitingStartTime && interaction?.callOrigin !== 'internal';
}

export function isCampaignCall({ interaction }: InteractionDataEvent): boolean {
  return interaction?.callOrigin === 'outcamp';
}

/** Whether another supervisor is coaching the agent. An agent can have only one coach at a time. */
export const isCoachedByOther = (
  { supervisorInfos }: InteractionDataEvent,
  currentUserGuid: string | undefined,
): boolean =>
  (supervisorInfos ?? []).some(({ guid, role }) => role === 'Whisper' && guid !== currentUserGuid);
