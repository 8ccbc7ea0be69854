import type { InteractionsTab } from '@data/interactions/interactions-tab.model';

export const RecordPlayingState = { Playing: 0, Paused: 1, Stopped: 2 } as const;
export type RecordPlayingState = (typeof RecordPlayingState)[keyof typeof RecordPlayingState];

/**
 * The position and the duration in seconds. The duration is missing until the record has loaded.
 */
export type PlayerData = { currentTime: number; duration?: number };

/** A call recording or voicemail for the player. */
export type RecordPlayData = {
  requestGuid: string;
  url: string;
  /** The number of the other party. */
  number: string;
  name?: string;
  date: Date | string;
  /** In seconds. 0 if the duration is only known after the record has loaded. */
  duration: number;
  isVoicemail: boolean;
  transcription?: string;
  /** Without it, the player has no link to the conversation. */
  navigation?: RecordNavigation;
};

/** The conversation that contains the record. */
export type RecordNavigation = {
  /** The route of the page that shows the conversation. */
  routerTarget: readonly string[];
  tab: InteractionsTab;
  id: string;
};

/** A call recording or voicemail for a row in a list. */
export type CallRecordData = {
  requestGuid: string;
  url: string;
  /** The number of the other party. Empty if it is unknown. */
  phone: string;
  name?: string;
  date: Date | string;
  /** In seconds. 0 if the duration is not known. */
  duration: number;
  isVoicemail: boolean;
  transcription?: string;
  /** Whether the voicemail was deleted. Its row then only shows a note about that. */
  deleted?: boolean;
};
