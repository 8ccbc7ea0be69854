type Range = { min: number; max: number };

/** Returns a random integer from `min` (included) to `max` (excluded). */
export const getRandomInt = (min: number, max: number): number =>
  Math.floor(min + Math.random() * (max - min));

/** Limits a number to a range. A missing value counts as 0. */
export const limit = (value: number | null | undefined, { min, max }: Range): number =>
  Math.max(min, Math.min(value ?? 0, max));

/** Works like `limit`, but returns null for a missing value. Both bounds are optional. */
export function clampValue(
  value: number | null | undefined,
  min?: number | null,
  max?: number | null,
): number | null {
  if (value == null || Number.isNaN(value)) return null;
  return Math.min(Math.max(value, min ?? -Infinity), max ?? Infinity);
}

/** Rounds up to 10, 50, 100, 500, 1000 and so on, for the upper end of a chart's axis. */
export function roundUp(value: number): number {
  let powerOfTen = 10;
  while (value > 5 * powerOfTen) powerOfTen *= 10;
  return value > powerOfTen ? 5 * powerOfTen : powerOfTen;
}
