export const ActiveContactKind = { Contact: 1, Collegue: 2 } as const;
export type ActiveContactKind = (typeof ActiveContactKind)[keyof typeof ActiveContactKind];

/** The client or colleague whose history of calls and messages is open. */
export type ActiveContact =
  | { kind: typeof ActiveContactKind.Contact; phones: readonly string[] }
  | { kind: typeof ActiveContactKind.Collegue; userId: string };
