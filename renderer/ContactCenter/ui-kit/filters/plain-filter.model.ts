import type { InputSignal, Type } from '@angular/core';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';

/** The label of an option, optionally with a second line. */
export type FilterItemLabel = string | { main: string; sub: string };

/** A component that is shown before the label. It receives the id of the option. */
export type PlainFilterItemIcon = { readonly id: InputSignal<string> };

export type PlainFilterItem = {
  id: string;
  value: FilterItemLabel;
  /** The tooltip of an info icon after the label. */
  hint?: TooltipContent | null;
  tooltip?: TooltipContent | null;
  icon?: Type<PlainFilterItemIcon>;
  disabled?: boolean;
  /** Deleted options are marked and listed last. */
  deleted?: boolean;
  /** Whether a search hides this option. Set for special options such as "No employee". */
  excludeFromSearch?: boolean;
};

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

export const isSameSelection = (left: ReadonlySet<string>, right: ReadonlySet<string>): boolean =>
  left.size === right.size && [...left].every((id) => right.has(id));
