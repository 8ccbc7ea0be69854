import type {
  InteractionDataEvent,
  SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { limit } from '@core/utils/number-utils.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';

/** All calls in progress. */
export type LiveCallsSnapshot = {
  callRequests: InteractionDataEvent[];
  currentServerTime: IsoText;
  /** By `performance.now()`; what events have told since then is newer. */
  requestedAt: number;
  /** By this computer's clock, in ms since 1970. The server has read its own in between. */
  sentAt: number;
  answeredAt: number;
};

/** The live call that the supervisor has joined, and how. */
export type ActivatedCall = { guid: string | null; command: SessionSupervisionMode | null };

/**
 * Returns this computer's clock minus the server's, in seconds. A slow answer tells little of it, so
 * the skew that was `known` before only changes as far as it can't be right. The first one takes the
 * middle of the request.
 */
export function measureSkew(
  {
    currentServerTime,
    sentAt,
    answeredAt,
  }: Pick<LiveCallsSnapshot, 'currentServerTime' | 'sentAt' | 'answeredAt'>,
  known: number | null,
): number {
  const serverTime = Date.parse(currentServerTime);
  if (Number.isNaN(serverTime)) {
    console.warn('[measureSkew]: the server has told no time:', currentServerTime);
    return known ?? 0;
  }
  const min = (sentAt - serverTime) / MS_IN_SECOND;
  const max = (answeredAt - serverTime) / MS_IN_SECOND;
  return known === null ? (min + max) / 2 : limit(known, { min, max });
}

export function isCompletedCall({ interaction }: InteractionDataEvent): boolean {
  return interaction?.dynamicRequestState === 'completed' || interaction?.evt === 'completed';
}

/** Whether an agent talks to a client, or has put them on hold. */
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

/** Only one supervisor at a time can coach the agent. */
export const isCoachedByOther = (
  { supervisorInfos }: InteractionDataEvent,
  userGuid: string | undefined,
): boolean =>
  (supervisorInfos ?? []).some(({ guid, role }) => role === 'Whisper' && guid !== userGuid);
