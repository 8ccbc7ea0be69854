/** In characters. */
export const SEARCH_TERM_LIMITS = { min: 3, max: 200 } as const;

/** What to tell the user; nothing when the term will do. */
export function validateSearchTerm(term: string): string | null {
  const { min, max } = SEARCH_TERM_LIMITS;
  const missing = min - term.length;
  if (missing > 0) return `Type ${missing} more ${missing === 1 ? 'character' : 'characters'}`;
  // Shown at the limit already: the input takes no more.
  return term.length >= max ? `Search can’t exceed ${max} characters` : null;
}
