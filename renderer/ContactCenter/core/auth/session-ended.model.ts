/** Only another login helps. A toast that stays tells the user so, and no other one has to. */
export class SessionEndedError extends Error {}
