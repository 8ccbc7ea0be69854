/**
 * Thrown when the user has to log in again. Callers don't have to show an error, because a toast
 * already asks the user to log in.
 */
export class SessionEndedError extends Error {}
