export const UserIconSize = {
  AdaptiveLarge: 'adaptive-large', // 96 px, or 64 px in narrow windows
  Large: 'large', // 96 px
  PreLarge: 'pre-large', // 64 px
  SemiLarge: 'semi-large', // 56 px
  Medium: 'medium', // 48 px
  PreMedium: 'pre-medium', // 40 px
  AdaptivePreMedium: 'adaptive-pre-medium', // 40 px, or 32 px in narrow windows
  Small: 'small', // 32 px
  PreSmall: 'pre-small', // 24 px
  Nano: 'nano', // 16 px
} as const;
export type UserIconSize = (typeof UserIconSize)[keyof typeof UserIconSize];

/** Removes everything except letters and spaces. */
export const cleanName = (name: string | null | undefined): string =>
  (name ?? '').normalize().replace(/[^\p{L}\p{M} ]/gu, '');

/** Returns the first letters of the first two words, or the first two letters of a single word. */
export function getInitials(name: string | null | undefined): string {
  const [firstWord = '', secondWord] = cleanName(name).split(' ').filter(Boolean);
  const letters = secondWord ? [[...firstWord][0], [...secondWord][0]] : [...firstWord].slice(0, 2);
  return letters.join('').toUpperCase();
}
