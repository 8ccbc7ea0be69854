import type { InteractionDataEvent } from '../interactions/interaction-event.model';

/** All calls in progress, re-read while a supervisor watches. */
export type LiveCallsSnapshot = {
  callRequests: InteractionDataEvent[];
  /** ISO text. */
  currentServerTime: string;
};
