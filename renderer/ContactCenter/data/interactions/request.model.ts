/** A voicemail counts as a call. */
export type RequestType = 'Call' | 'Message';

export type RequestDirection =
  | 'Inbound'
  | 'Outbound'
  /** A call between two users of the tenant. */
  | 'Internal'
  /** A call that the power dialer placed for a campaign. */
  | 'Outcamp';

/** Only a call in progress has a status. */
export type CallStatus = 'Ringing' | 'Ongoing' | 'Hold';

/** The result of a call. For a call in progress, the result so far. */
export type CallState =
  | 'Abandoned'
  /** An answered outgoing call, or any answered call in progress. */
  | 'Connected'
  /** An answered incoming or campaign call. */
  | 'Accepted'
  | 'Dropped'
  /** An outgoing call that was not answered. */
  | 'Unanswered'
  /** An incoming or campaign call that no agent answered, even if it went to voicemail. */
  | 'Missed';

/** What someone has done with a call. The history shows this person next to the call. */
export type CallAction = 'VoicemailListened' | 'Delete' | 'CallAccepted' | 'ConferenceCall';

export const AttachmentType = { Image: 0, File: 1 } as const;
export type AttachmentType = (typeof AttachmentType)[keyof typeof AttachmentType];

/**
 * Whether the user may see the text, files, recording and notes of a call or message. They are only
 * shown if the value is "available".
 */
export type AccessAvailability = 'unknown' | 'available' | 'notAvailable';

/** The backend sends this guid if a call or message has no employee or no campaign. */
export const EMPTY_GUID = '00000000-0000-0000-0000-000000000000';
/** The backend sends this guid as the employee of calls to the tenant's general voicemail box. */
export const GENERAL_VOICEMAIL_BOX_ID = '00000000-0000-0000-0000-000000000001';
