/**
 * The sizes in px are 96, 96, 64, 56, 48, 40, 40, 32, 24 and 16. Adaptive sizes are smaller in
 * narrow windows.
 */
export const UserIconSize = {
  AdaptiveLarge: 'adaptive-large',
  Large: 'large',
  PreLarge: 'pre-large',
  SemiLarge: 'semi-large',
  Medium: 'medium',
  PreMedium: 'pre-medium',
  AdaptivePreMedium: 'adaptive-pre-medium',
  Small: 'small',
  PreSmall: 'pre-small',
  Nano: 'nano',
} as const;
export type UserIconSize = (typeof UserIconSize)[keyof typeof UserIconSize];

/** Removes everything except letters and spaces. */
export const cleanName = (name: string | null | undefined): string =>
  (name ?? '').normalize().replace(/[^\p{L}\p{M} ]/gu, '');

/** Returns the first letters of the first two words, or the first two letters of a single word. */
export function getInitials(name: string | null | undefined): string {
  const [first = '', second] = cleanName(name).split(' ').filter(Boolean);
  const letters = second ? [[...first][0], [...second][0]] : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}
