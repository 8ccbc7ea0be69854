/** The selected employees, and a flag for each selected special option, such as "No employee". */
export type UserFilterSelection = {
  guids: string[];
  noEmployee?: true;
  anyPhone?: true;
  gvm?: true;
};

/** The ids of the special options. The keys are the flags in `UserFilterSelection`. */
export const specialOptionIds = {
  noEmployee: 'no-employee',
  anyPhone: 'any-phone',
  gvm: 'gvm',
} as const;
export type SpecialOption = keyof typeof specialOptionIds;

export function toOptionIds(
  selection: UserFilterSelection,
  offeredOptions: readonly SpecialOption[],
): string[] {
  const selectedOptions = offeredOptions.filter((option) => selection[option]);
  const selectedOptionIds = selectedOptions.map((option) => specialOptionIds[option]);
  return [...selectedOptionIds, ...selection.guids];
}

export function toSelection(
  ids: readonly string[],
  offeredOptions: readonly SpecialOption[],
): UserFilterSelection {
  const selection: UserFilterSelection = { guids: [] };
  for (const id of ids) {
    const specialOption = offeredOptions.find((option) => specialOptionIds[option] === id);
    if (specialOption) selection[specialOption] = true;
    else selection.guids.push(id);
  }
  return selection;
}
