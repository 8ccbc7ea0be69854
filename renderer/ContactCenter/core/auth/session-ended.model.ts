/**
 * Thrown when the user has to log in again. A toast already tells the user, so callers needn't show
 * an error.
 */
export class SessionEndedError extends Error {}
