export const ActiveContactKind = { Contact: 1, Collegue: 2 } as const;
export type ActiveContactKind = (typeof ActiveContactKind)[keyof typeof ActiveContactKind];

/** Whose history is open. Compared by identity: an answer for an older object is dropped. */
export type ActiveContact =
  | { kind: typeof ActiveContactKind.Contact; phones: readonly string[] }
  | { kind: typeof ActiveContactKind.Collegue; userId: string };
