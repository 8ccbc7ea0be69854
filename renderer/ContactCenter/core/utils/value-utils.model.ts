/**
 * Small helpers for passing values through and for handling null and undefined.
 */
export const identity = <T>(value: T): T => value;

/**
 * The loose comparison excludes only null and undefined, so 0, false and an empty string count as
 * defined.
 */
export const isDefined = <T>(value: T): value is NonNullable<T> => value != null;

export function assertDefined<T>(
  value: T,
  message?: string | { errorMessage: string },
): NonNullable<T> {
  if (isDefined(value)) return value;
  const errorMessage = typeof message === 'string' ? message : message?.errorMessage;
  throw new Error(errorMessage ?? 'Value is undefined');
}
