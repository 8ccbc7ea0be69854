import type { InputSignal, Type } from '@angular/core';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';

/** The name of an option, and perhaps a second, dimmer line. */
export type FilterItemLabel = string | { main: string; sub: string };

/** Drawn before a label, for the option with that id. */
export type PlainFilterItemIcon = { readonly id: InputSignal<string> };

export type PlainFilterItem = {
  id: string;
  value: FilterItemLabel;
  /** Behind an info icon after the name. */
  hint?: TooltipContent | null;
  tooltip?: TooltipContent | null;
  icon?: Type<PlainFilterItemIcon>;
  disabled?: boolean;
  /** Stands after all others, marked as deleted. */
  deleted?: boolean;
  /** For options that are no names; a search hides them. */
  excludeFromSearch?: boolean;
};

/** How a search reads the labels. */
export type FilterSearch = { ignoreWhitespace: boolean; ignoreSub: boolean };

export function selectItemsBySearch(
  items: readonly PlainFilterItem[],
  searchText: string,
  { ignoreWhitespace, ignoreSub }: FilterSearch,
): readonly PlainFilterItem[] {
  const normalize = (text: string) => {
    const normalized = text.trim().toLowerCase();
    return ignoreWhitespace ? normalized.replace(/\s/g, '') : normalized;
  };
  const query = normalize(searchText);
  if (!query) return items;
  const isFound = (text: string) => normalize(text).includes(query);
  return items.filter(({ value, excludeFromSearch }) => {
    if (excludeFromSearch) return false;
    if (typeof value === 'string') return isFound(value);
    return isFound(value.main) || (!ignoreSub && isFound(value.sub));
  });
}

/** Selections are equal in whatever order they were made. */
export const isSameSelection = (left: ReadonlySet<string>, right: ReadonlySet<string>): boolean =>
  left.size === right.size && [...left].every((id) => right.has(id));
