type Range = { min: number; max: number };

/** A whole number from `min` up to, but not including, `max`. */
export const getRandomInt = (min: number, max: number): number =>
  Math.floor(min + Math.random() * (max - min));

/** No value counts as 0. */
export const limit = (value: number | null | undefined, { min, max }: Range): number =>
  Math.max(min, Math.min(value ?? 0, max));

/** Like `limit`, but "no number" stays null and either bound may be missing. */
export function clampValue(
  value: number | null | undefined,
  min?: number | null,
  max?: number | null,
): number | null {
  if (value == null || Number.isNaN(value)) return null;
  return Math.min(Math.max(value, min ?? -Infinity), max ?? Infinity);
}

/** The first of 10, 50, 100, 500, 1000, ... that is not below the value: an upper bound for axes. */
export function roundUp(value: number): number {
  let bound = 10;
  for (let factor = 5; bound < value; factor = factor === 5 ? 2 : 5) bound *= factor;
  return bound;
}
