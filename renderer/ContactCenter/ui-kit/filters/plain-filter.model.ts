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
    const lowerCaseText = text.trim().toLowerCase();
    return ignoreWhitespace ? lowerCaseText.replace(/\s/g, '') : lowerCaseText;
  };
  const query = normalize(searchText);
  if (!query) return items;
  const containsQuery = (text: string) => normalize(text).includes(query);
  return items.filter(({ value: label, excludeFromSearch }) => {
    if (excludeFromSearch) return false;
    if (typeof label === 'string') return containsQuery(label);
    return containsQuery(label.main) || (!ignoreSub && containsQuery(label.sub));
  });
}

export const isSameSelection = (left: ReadonlySet<string>, right: ReadonlySet<string>): boolean =>
  left.size === right.size && [...left].every((id) => right.has(id));
