import type { IsoText } from '@core/utils/iso-text.model';

/** Every field can be missing, because only the fields for visible columns are requested. */
type Optional<Fields> = { [Key in keyof Fields]?: Fields[Key] | null };

export type LogAgent = Optional<{
  guid: string;
  name: string;
  role: string;
  phone: string;
  callStatus: string;
  wasConnected: boolean;
}>;

/** Who handled a request: nobody, a user, or an external number. */
export type LogOwner = Optional<{ data: string; resultType: 'EMPTY' | 'EXTERNAL_PHONE' | 'GUID' }>;

export type LogStatistics = Optional<
  Record<
    | 'greetingsTime'
    | 'handleTime'
    | 'holdTime'
    | 'previewTime'
    | 'talkTime'
    | 'waitTime'
    | 'transferWaitTime'
    | 'dialTime',
    number
  >
>;

type LogItem = {
  created: IsoText;
  requestGuid: string;
  /** The note about the call or message. */
  comment: string;
  client: Optional<{ address: string }>;
  agents: LogAgent[];
  callOwnerInfo: LogOwner;
};

/** A call as the request log returns it. */
export type CallLogItem = Optional<
  LogItem & {
    callInfo: Optional<{
      origin: string;
      businessNumber: string;
      /** In seconds, like all durations. */
      duration: number;
      telephonyId: string;
      recordingId: string;
      recordingDuration: number;
      campaignId: string;
      groups: Optional<{ name: string; groupGuid: string }>[];
      systemDisposition: string;
      agentDisposition: string;
    }>;
    voiceMailInfo: Optional<{
      /**
       * When the voicemail was deleted. A time before 1970 means that the voicemail still exists.
       */
      removed: IsoText;
      text: string;
      recordingId: string;
      duration: number;
      whoRemoved: string;
      whoRemovedId: string;
    }>;
    flags: Optional<{ state: string }>;
    statistics: LogStatistics;
  }
>;

/** A message as the request log returns it. */
export type MessageLogItem = Optional<
  LogItem & {
    messageInfo: Optional<{
      origin: string;
      businessNumber: string;
      numParts: number;
      text: string;
      attachments: Optional<{ file: string; size: number; isNotSupportedFormat: boolean }>[];
    }>;
  }
>;
