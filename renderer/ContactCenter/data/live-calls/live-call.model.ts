import type {
  InteractionDataEvent,
  SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';

/** All calls in progress. */
export type LiveCallsSnapshot = {
  callRequests: InteractionDataEvent[];
  currentServerTime: IsoText;
  /** By `performance.now()`; what events have told since then is newer. */
  requestedAt: number;
  /** When the server has read its clock, at a guess: the middle of the request, in ms since 1970. */
  takenAt: number;
};

/** The live call that the supervisor has joined, and how. */
export type ActivatedCall = { guid: string | null; command: SessionSupervisionMode | null };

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
