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
  /** The value of `performance.now()` before the request. Later events are newer than the snapshot. */
  requestedAt: number;
  /** When the request was sent and answered, by this computer's clock, in ms since 1970. */
  sentAt: number;
  answeredAt: number;
};

/** The live call that the supervisor has joined, and how. */
export type ActivatedCall = { guid: string | null; command: SessionSupervisionMode | null };

/**
 * Returns how many seconds this computer's clock is ahead of the server's. This is `previousOffset`,
 * unless the response proves it wrong.
 */
export function estimateClockOffset(
  {
    currentServerTime,
    sentAt,
    answeredAt,
  }: Pick<LiveCallsSnapshot, 'currentServerTime' | 'sentAt' | 'answeredAt'>,
  previousOffset: number | null,
): number {
  const serverTime = Date.parse(currentServerTime);
  if (Number.isNaN(serverTime)) {
    console.warn('[estimateClockOffset]: the server has told no time:', currentServerTime);
    return previousOffset ?? 0;
  }
  // The server read its clock at some time between `sentAt` and `answeredAt`.
  const minOffset = (sentAt - serverTime) / MS_IN_SECOND;
  const maxOffset = (answeredAt - serverTime) / MS_IN_SECOND;
  if (previousOffset === null) return (minOffset + maxOffset) / 2;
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

/**
 * Whether another supervisor is already coaching the agent. Only one supervisor at a time can do
 * so.
 */
export const isCoachedByOther = (
  { supervisorInfos }: InteractionDataEvent,
  userGuid: string | undefined,
): boolean =>
  (supervisorInfos ?? []).some(({ guid, role }) => role === 'Whisper' && guid !== userGuid);
