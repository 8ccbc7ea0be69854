import type { Provider, ProviderToken } from '@angular/core';

/** Like `Partial<T>`, but the compiler always rejects members that `T` doesn't have. */
type Members<T, Name extends PropertyKey> = {
  [Key in Name]?: Key extends keyof T ? T[Key] : never;
};

/**
 * Replaces a service with an object that has only the members that a test needs. The types of these
 * members must match the service.
 */
export const fake = <T, Name extends PropertyKey>(
  token: ProviderToken<T | null>,
  members: Members<T, Name>,
): Provider => ({ provide: token, useValue: members });
