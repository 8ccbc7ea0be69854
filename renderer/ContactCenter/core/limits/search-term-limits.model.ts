/** The minimum and maximum number of characters. */
export const SEARCH_TERM_LIMITS = { min: 3, max: 200 } as const;

/** Returns the message for the user, or null if the search term is valid. */
export function validateSearchTerm(term: string): string | null {
  const { min, max } = SEARCH_TERM_LIMITS;
  const missingCount = min - term.length;
  if (missingCount > 0) {
    return `Type ${missingCount} more ${missingCount === 1 ? 'character' : 'characters'}`;
  }
  // Warn as soon as the limit is reached, because the input doesn't accept any more characters.
  const isInputFull = term.length >= max;
  return isInputFull ? `Search can’t exceed ${max} characters` : null;
}
