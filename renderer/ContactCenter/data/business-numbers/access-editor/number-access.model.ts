import type { AccessSettings, NumbersAssignment } from '../../user-details/user-details.model';
import type { BusinessNumber } from '../business-number.model';

/** A row in the access editor. The editor changes `outgoing_calls` and `messages` in place. */
export type BusinessNumberAccessOption = {
  readonly number: string;
  readonly label: string;
  /** Whether the signed-in user may change `outgoing_calls`. */
  readonly outgoing_calls_available: boolean;
  outgoing_calls: boolean;
  readonly messages_available: boolean;
  messages: boolean;
};

/** The columns with checkboxes in the access editor. */
export type AccessColumn = 'outgoing_calls' | 'messages';

export const fromBusinessNumber = (
  { number, label, mayCall, mayText }: BusinessNumber,
  calls: boolean,
  messages: boolean,
): BusinessNumberAccessOption => ({
  number,
  label,
  outgoing_calls_available: mayCall,
  outgoing_calls: calls,
  messages_available: mayText,
  messages,
});

/** Ticks calls and messages. */
export const createTickedOption = (number: BusinessNumber): BusinessNumberAccessOption =>
  fromBusinessNumber(number, true, true);

export const createUntickedOption = (number: BusinessNumber): BusinessNumberAccessOption =>
  fromBusinessNumber(number, false, false);

/**
 * Converts access settings to the format that the backend expects. Leaves out archived numbers,
 * because access to them is no longer granted.
 */
export function toAccessSettingsUpdate({
  all,
  calls,
  messages,
}: Pick<AccessSettings, 'all'> & Partial<AccessSettings>): NumbersAssignment {
  const listGrantedNumbers = (numbers: AccessSettings['calls'] = []) =>
    numbers.filter(({ access_type: type }) => type === 'selected').map(({ number }) => number);
  return { all, calls: listGrantedNumbers(calls), messages: listGrantedNumbers(messages) };
}

/**
 * Copies the user's choices from `previous` to the reloaded options, so that a reload doesn't
 * discard them.
 */
export function copyChoices(
  options: readonly BusinessNumberAccessOption[],
  previous: readonly BusinessNumberAccessOption[] = [],
): readonly BusinessNumberAccessOption[] {
  const previousOptions = new Map(previous.map((option) => [option.number, option]));
  return options.map((option) => {
    const { outgoing_calls, messages } = previousOptions.get(option.number) ?? option;
    return { ...option, outgoing_calls, messages };
  });
}

export const listTicked = (
  options: readonly BusinessNumberAccessOption[],
): Pick<NumbersAssignment, 'calls' | 'messages'> => ({
  calls: options.filter((option) => option.outgoing_calls).map(({ number }) => number),
  messages: options.filter((option) => option.messages).map(({ number }) => number),
});

/** Returns the unticked numbers that the manager may change. */
export const listUnticked = (
  options: readonly BusinessNumberAccessOption[],
): Pick<NumbersAssignment, 'calls' | 'messages'> => ({
  calls: options
    .filter((option) => option.outgoing_calls_available && !option.outgoing_calls)
    .map(({ number }) => number),
  messages: options
    .filter((option) => option.messages_available && !option.messages)
    .map(({ number }) => number),
});

const isAvailable = (option: BusinessNumberAccessOption, column: AccessColumn): boolean =>
  option[`${column}_available`];

export function filterOptions(
  options: readonly BusinessNumberAccessOption[],
  { search, onlyEditable }: { search: string; onlyEditable: boolean },
): readonly BusinessNumberAccessOption[] {
  const text = search.toLowerCase();
  if (!text && !onlyEditable) return options;
  return options.filter(
    (option) =>
      (option.label.toLowerCase().includes(text) || option.number.includes(text)) &&
      (!onlyEditable || option.outgoing_calls_available || option.messages_available),
  );
}

/**
 * Returns the state of the checkbox above a column. Numbers that the user can't change don't affect
 * `checked`.
 */
export function summarizeColumn(
  options: readonly BusinessNumberAccessOption[],
  column: AccessColumn,
): { count: number; checked: boolean; indeterminate: boolean; disabled: boolean } {
  const availableOptions = options.filter((option) => isAvailable(option, column));
  const availableCount = availableOptions.length;
  const tickedCount = availableOptions.filter((option) => option[column]).length;
  return {
    count: options.filter((option) => option[column]).length,
    checked: tickedCount > 0 && tickedCount === availableCount,
    indeterminate: tickedCount > 0 && tickedCount < availableCount,
    disabled: availableCount === 0,
  };
}

export function tickColumn(
  options: readonly BusinessNumberAccessOption[],
  column: AccessColumn,
  isTicked: boolean,
): void {
  for (const option of options) if (isAvailable(option, column)) option[column] = isTicked;
}

export const isEverythingTicked = (options: readonly BusinessNumberAccessOption[]): boolean =>
  options.length > 0 && options.every((option) => option.outgoing_calls && option.messages);

/** Whether all checkboxes are ticked and the signed-in user may change all of them. */
export const isFullyChosen = (options: readonly BusinessNumberAccessOption[]): boolean =>
  isEverythingTicked(options) &&
  options.every((option) => option.outgoing_calls_available && option.messages_available);
