/** The selected employees and special options. Flags of unselected options are missing. */
export type UserFilterSelection = {
  guids: string[];
  noEmployee?: true;
  anyPhone?: true;
  gvm?: true;
};

/** The ids of the options that aren't users, by the flag that each option sets. */
export const specialOptionIds = {
  noEmployee: 'no-employee',
  anyPhone: 'any-phone',
  gvm: 'gvm',
} as const;
export type SpecialOption = keyof typeof specialOptionIds;

export function toOptionIds(
  selection: UserFilterSelection,
  offered: readonly SpecialOption[],
): string[] {
  const special = offered.filter((option) => selection[option]);
  return [...special.map((option) => specialOptionIds[option]), ...selection.guids];
}

export function toSelection(
  ids: readonly string[],
  offered: readonly SpecialOption[],
): UserFilterSelection {
  const selection: UserFilterSelection = { guids: [] };
  for (const id of ids) {
    const option = offered.find((option) => specialOptionIds[option] === id);
    if (option) selection[option] = true;
    else selection.guids.push(id);
  }
  return selection;
}
