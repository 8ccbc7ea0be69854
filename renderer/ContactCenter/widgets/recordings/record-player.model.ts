import type { InteractionsTab } from '@data/interactions/interactions-tab.model';

export const RecordPlayingState = { Playing: 0, Paused: 1, Stopped: 2 } as const;
export type RecordPlayingState = (typeof RecordPlayingState)[keyof typeof RecordPlayingState];

/** Where the player is, in seconds. The length is missing until the record has loaded. */
export type PlayerData = { currentTime: number; duration?: number };

/** A call recording or voicemail, as it is handed to the player. */
export type RecordPlayData = {
  requestGuid: string;
  url: string;
  /** Number of the other party. */
  number: string;
  name?: string;
  date: Date | string;
  /** In seconds; 0 if it is not known before the record has loaded. */
  duration: number;
  isVoicemail: boolean;
  transcription?: string;
  /** Without it, the player does not lead back to the record. */
  navigation?: RecordNavigation;
};

/** Where the conversation of a record is found. */
export type RecordNavigation = {
  /** The route of the page that shows it. */
  routerTarget: readonly string[];
  tab: InteractionsTab;
  /** The id of the interaction. */
  id: string;
};

/** A record as the components that list calls hand it to its row. */
export type CallRecordData = {
  requestGuid: string;
  url: string;
  /** Number of the other party, or an empty text. */
  phone: string;
  name?: string;
  date: Date | string;
  /** In seconds; 0 if it is not known. */
  duration: number;
  isVoicemail: boolean;
  transcription?: string;
  /** Whether the voicemail has been deleted. */
  deleted?: boolean;
};
