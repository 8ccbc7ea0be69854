/** The type of the last request. A voicemail counts as a call. */
export type RequestType = 'Call' | 'Message';

export type RequestDirection =
  | 'Inbound'
  | 'Outbound'
  /** A call between two users of the tenant. */
  | 'Internal'
  /** A call that the power dialer placed for a campaign. */
  | 'Outcamp';

/** The status of a call in progress. Absent after its end. */
export type CallStatus = 'Ringing' | 'Ongoing' | 'Hold';

/** The result of a call. Absent while it is in progress. */
export type CallState =
  | 'Abandoned'
  /** An answered call that was not incoming. */
  | 'Connected'
  /** An answered incoming call. */
  | 'Accepted'
  | 'Dropped'
  /** An outgoing call that was not answered. */
  | 'Unanswered'
  /** An incoming call that was not answered, or went to voicemail. */
  | 'Missed';

/** The action of the people who are shown beside an item of a conversation. */
export type CallAction = 'VoicemailListened' | 'Delete' | 'CallAccepted' | 'ConferenceCall';

export const AttachmentType = { Image: 0, File: 1 } as const;
export type AttachmentType = (typeof AttachmentType)[keyof typeof AttachmentType];

/** Texts, files, records and notes are only shown if this is "available". */
export type AccessAvailability = 'unknown' | 'available' | 'notAvailable';

/** Stands for no employee. */
export const EMPTY_GUID = '00000000-0000-0000-0000-000000000000';
/** The "employee" of a call that belongs to the tenant's general voicemail box. */
export const GENERAL_VOICEMAIL_BOX_ID = '00000000-0000-0000-0000-000000000001';
