import type { InteractionsTab } from '@data/interactions/interactions-tab.model';

export const RecordPlayingState = { Playing: 0, Paused: 1, Stopped: 2 } as const;
export type RecordPlayingState = (typeof RecordPlayingState)[keyof typeof RecordPlayingState];

/** Both times are in seconds. The duration is undefined until the recording has loaded. */
export type PlayerData = { currentTime: number; duration?: number };

/** A call recording or voicemail for the player. */
export type RecordPlayData = {
  requestGuid: string;
  url: string;
  /** The phone number of the client or colleague. */
  number: string;
  name?: string;
  date: Date | string;
  /** In seconds. If it is 0, the player shows the duration once the recording has loaded. */
  duration: number;
  isVoicemail: boolean;
  transcription?: string;
  /** If undefined, the player has no link to the conversation. */
  navigation?: RecordNavigation;
};

/** The conversation that the player links to. */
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
  /** The phone number of the client or colleague. Empty if it is unknown. */
  phone: string;
  name?: string;
  date: Date | string;
  /** In seconds. 0 if the duration is unknown. */
  duration: number;
  isVoicemail: boolean;
  transcription?: string;
  /** Whether the voicemail was deleted. If so, the row only shows "Deleted voicemail". */
  deleted?: boolean;
};
