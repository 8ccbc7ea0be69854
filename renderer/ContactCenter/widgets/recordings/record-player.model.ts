import type { InteractionsTab } from '@data/interactions/interactions-tab.model';

export const RecordPlayingState = { Playing: 0, Paused: 1, Stopped: 2 } as const;
export type RecordPlayingState = (typeof RecordPlayingState)[keyof typeof RecordPlayingState];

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
  navigation?: RecordNavigation;
  tooltip?: string;
};

/** Where the interaction of a record is found. */
export type RecordNavigation = {
  id: string;
  routerTarget: string[];
  tab: InteractionsTab;
  interactionDate: Date;
  openInNewTab?: boolean;
  warningMessage?: string;
};
