/**
 * Supplies the title and the text of the dialog in which the user confirms an action on a record
 * list.
 */
export type RecordListAction = 'add' | 'replace' | 'delete';

/**
 * The `Record` type makes the compiler demand a title for each action that is added to the union.
 */
const titles: Record<RecordListAction, string> = {
  add: 'Add more records',
  replace: 'Replace record list',
  delete: 'Delete record list',
};

/** Returns the title of the dialog that asks the user to confirm the action. */
export const recordListActionTitle = (action: RecordListAction): string => titles[action];

/**
 * `isUsedInCampaigns` changes only the text for "delete". The other texts mention campaigns in
 * either case.
 */
export function recordListActionDescription(
  action: RecordListAction,
  isUsedInCampaigns: boolean,
): string {
  // There is no default case, so under strict null checks a new action without a text is a compile
  // error.
  switch (action) {
    case 'add':
      return 'New records won’t be added to running and paused campaigns.\nDo you want to continue?';
    case 'replace':
      return 'Replacing this list won’t affect running and paused campaigns.\nDo you want to continue?';
    case 'delete':
      return isUsedInCampaigns
        ? 'Deleting the record list will not affect the running campaigns'
        : 'Are you sure you want to delete the record list?';
  }
}
