// Query keys that open the agent workplace on a request of the thread.

export const REQUEST_GUID_QUERY_KEY = 'requestGuid';
/** Shown when the request is not in the thread. */
export const WARNING_MESSAGE_QUERY_KEY = 'warningMessage';
/** Holds a `CommunicationErrorType`. */
export const ERROR_TYPE_QUERY_KEY = 'type';

export const CommunicationErrorType = { CouldNotLocateRequest: 'CouldNotLocateRequest' } as const;
export type CommunicationErrorType =
  (typeof CommunicationErrorType)[keyof typeof CommunicationErrorType];
