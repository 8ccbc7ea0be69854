export const ActiveContactKind = { Contact: 1, Collegue: 2 } as const;
export type ActiveContactKind = (typeof ActiveContactKind)[keyof typeof ActiveContactKind];

/** With whom the open history is. Each opening makes a new object, by which late answers are told. */
export type ActiveContact =
  | { kind: typeof ActiveContactKind.Contact; phones: readonly string[] }
  | { kind: typeof ActiveContactKind.Collegue; userId: string };
