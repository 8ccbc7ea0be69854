/** What the last request was; a voicemail counts as a call. */
export type RequestType = 'Call' | 'Message';

export type RequestDirection =
  | 'Inbound'
  | 'Outbound'
  /** Between two users of the tenant. */
  | 'Internal'
  /** Placed by the power dialer for a campaign. */
  | 'Outcamp';

/** Of a call in progress; absent once it has ended. */
export type CallStatus = 'Ringing' | 'Ongoing' | 'Hold';

/** Of a finished call; absent while it is in progress. */
export type CallState =
  | 'Abandoned'
  /** Answered, and not incoming. */
  | 'Connected'
  /** Incoming and answered. */
  | 'Accepted'
  | 'Dropped'
  /** Outgoing and not answered. */
  | 'Unanswered'
  /** Incoming and not answered, also when it went to voicemail. */
  | 'Missed';

/** What the people shown beside an item of a conversation did with it. */
export type CallAction = 'VoicemailListened' | 'Delete' | 'CallAccepted' | 'ConferenceCall';

export const AttachmentType = { Image: 0, File: 1 } as const;
export type AttachmentType = (typeof AttachmentType)[keyof typeof AttachmentType];

/** Texts, files, records and notes show only when this is "available". */
export type AccessAvailability = 'unknown' | 'available' | 'notAvailable';

/** Stands for no employee. */
export const EMPTY_GUID = '00000000-0000-0000-0000-000000000000';
/** The "employee" of a call that belongs to the tenant's general voicemail box. */
export const GENERAL_VOICEMAIL_BOX_ID = '00000000-0000-0000-0000-000000000001';
