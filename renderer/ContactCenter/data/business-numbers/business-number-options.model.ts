/*
 * Turns business numbers into list options, searches them and works out the state of the checkbox
 * above them. The functions are pure and hold no state, so the caller passes in the selection and
 * the access rights.
 */
import { formatPhone } from '@core/utils/phone-utils.model';
import type { BusinessNumber } from './business-number.model';

export type BusinessNumberOption = {
  /** The phone number. */
  id: string;
  title: string;
  subText: string;
  /**
   * True if the user may not manage the number. Such an option can still be part of the selection.
   */
  isDisabled: boolean;
  showNotice: boolean;
};

/** Campaigns can only use North American numbers. */
export const isNorthAmerican = ({ number }: BusinessNumber): boolean => /^\+?1/.test(number);

export function toNumberOption(
  { number, label }: BusinessNumber,
  { isManageable, notice }: { isManageable: boolean; notice: string | undefined },
): BusinessNumberOption {
  return {
    id: number,
    title: label,
    subText: formatPhone(number),
    isDisabled: !isManageable,
    showNotice: !!notice,
  };
}

/**
 * Removes blanks inside the text too, so that "mainline" finds "Main line".
 */
const withoutBlanks = (text: string) => text.replaceAll(/\s/g, '');

/** Searches labels and numbers. Ignores spaces and punctuation in numbers. */
export function filterNumberOptions(
  options: readonly BusinessNumberOption[],
  search: string,
): readonly BusinessNumberOption[] {
  const searchText = withoutBlanks(search.toLowerCase());
  if (!searchText) return options;
  // Only the number search drops punctuation. "(512) 555" becomes "512555" here, while titles are
  // compared with "(512)555".
  const searchedNumber = searchText.replaceAll(/[().-]/g, '');
  const matchesNumber = ({ subText }: BusinessNumberOption) =>
    searchedNumber !== '' && withoutBlanks(subText).includes(searchedNumber);
  const matchesTitle = ({ title }: BusinessNumberOption) =>
    withoutBlanks(title.toLowerCase()).includes(searchText);
  return options.filter((option) => matchesNumber(option) || matchesTitle(option));
}

/** Returns the state of the checkbox above the list. `options` contains only the search results. */
export function summarizeSelection(
  options: readonly BusinessNumberOption[],
  selected: ReadonlySet<string>,
): { checked: boolean; indeterminate: boolean; disabled: boolean } {
  const isSelected = ({ id }: BusinessNumberOption) => selected.has(id);
  // Disabled options don't count as missing: if all enabled options are selected, the checkbox
  // isn't indeterminate. With one of two enabled options selected, it is.
  const canBeAdded = (option: BusinessNumberOption) => !option.isDisabled && !isSelected(option);
  return {
    checked: options.every(isSelected),
    indeterminate: options.some(isSelected) && options.some(canBeAdded),
    disabled: options.every(({ isDisabled }) => isDisabled),
  };
}
