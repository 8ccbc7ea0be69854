import type { Provider, ProviderToken } from '@angular/core';

/** Some members of T. Unlike `Partial<T>`, this type also refuses unknown members of a variable. */
type Members<T, Name extends PropertyKey> = {
  [Key in Name]?: Key extends keyof T ? T[Key] : never;
};

/** Provides only the members that a test needs. The compiler refuses a fake that no longer fits the real type. */
export const fake = <T, Name extends PropertyKey>(
  token: ProviderToken<T | null>,
  members: Members<T, Name>,
): Provider => ({ provide: token, useValue: members });
