/** Thrown when the user has to log in again. A toast already says so, so callers don't show an error. */
export class SessionEndedError extends Error {}
