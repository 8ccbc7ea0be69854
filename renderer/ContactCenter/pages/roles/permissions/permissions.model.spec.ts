/*
 * Tests how saved rights become progress marks and editor choices, and how choices become saved
 * rights again. The first test is a table of results from the progress functions. The editor tests
 * use `allow` to play a signed-in user with certain rights, and `applySteps` to replay a series of
 * clicks between reading and saving a role. The last tests cover reports, which have their own
 * choice model.
 */
import type { BasicAccess, ReportsAccess } from '@data/roles/role.model';
import {
  accountArea,
  chooseAction,
  toSavedValues,
  type MayGrant,
  membersArea,
  numbersArea,
  type OptionArea,
  toChoice,
  toggleOption,
} from './option-area.model';
import * as PermissionActions from './permission-actions.model';
import {
  allowReports,
  listReportsRights,
  readReportsChoice,
  toggleExport,
} from './reports-choice.model';

// The progress functions run while this table is built, before any of its tests start. An error
// thrown in one of them therefore doesn't show up as a single failing row.
it.each([
  [PermissionActions.progressByBasicActions(['edit']), 'full'],
  [PermissionActions.progressByBasicActions(['view', 'edit']), 'partial'],
  [PermissionActions.progressByBasicActions([]), 'none'],
  [PermissionActions.progressByReportAction(['export']), 'none'],
  [PermissionActions.progressByReportAction(['viewBasic', 'export']), 'partial'],
  [PermissionActions.progressByReportAction(['viewAll', 'export']), 'full'],
  [PermissionActions.progressByNumberAction(['add']), 'partial'],
  [PermissionActions.progressByApiActions(['editApiAndKeys']), 'partial'],
  [PermissionActions.progressByTeamActions(['edit', 'invite', 'delete'], ['admin']), 'full'],
  [PermissionActions.progressByTeamActions(['edit', 'invite', 'delete'], ['agent']), 'partial'],
  [PermissionActions.progressByTeamActions([], ['all']), 'none'],
  [PermissionActions.resultingProgress(['full', 'full']), 'full'],
  [PermissionActions.resultingProgress(['none', 'full']), 'partial'],
  [PermissionActions.resultingProgress(['none', 'none']), 'none'],
])('marks an area (%#) as "%s"', (progress, expected) => expect(progress).toBe(expected));

/** Allows only the given rights. A right is written as "create numbers", for example. */
const allow =
  (...allowed: string[]): MayGrant =>
  (...rights) =>
    rights.every((right) => allowed.includes(right.join(' ')));

/**
 * A plain string selects an action for the area, and an object toggles one option.
 */
type Step<Value> = BasicAccess | { toggle: Value };
function applySteps<Value extends string>(
  area: OptionArea<Value>,
  read: Value[],
  mayGrant: MayGrant,
  steps: Step<Value>[],
): Value[] {
  // Each step gets the choice that the former step returned, so the order of the steps matters.
  let choice = toChoice(area, read);
  for (const step of steps) {
    choice =
      typeof step === 'string'
        ? chooseAction(area, choice, step, mayGrant)
        : toggleOption(area, choice, step.toggle, mayGrant);
  }
  return toSavedValues(area, choice);
}

it('checks exactly those rights that the user may grant', () => {
  const mayRefill = allow('full account:minutes');
  // Only "refill" is grantable, so selecting "edit" checks that option alone. "view" comes from
  // the `managingValues` of the area.
  expect(applySteps(accountArea, ['none'], mayRefill, ['edit'])).toEqual(['view', 'refill']);
  // Inviting requires the right to create all three kinds of users. With the right for agents
  // alone, no option is checked and the saved list is empty.
  const mayInviteAgents = allow('create user:agent');
  expect(applySteps(membersArea, ['view'], mayInviteAgents, ['edit'])).toEqual([]);
  expect(() => applySteps(accountArea, [], mayRefill, [{ toggle: 'editSubscription' }])).toThrow(
    'Option not allowed editSubscription',
  );
});

it('keeps a right that the user may not grant when another right changes', () => {
  const mayAdd = allow('create numbers');
  expect(applySteps(numbersArea, ['edit'], mayAdd, [{ toggle: 'add' }])).toEqual(['edit', 'add']);
  // "No access" keeps the checked options, so going back to "edit" finds one and doesn't select
  // the grantable ones anew. Otherwise the result would be `['add']`.
  expect(applySteps(numbersArea, ['edit'], mayAdd, ['none', 'edit'])).toEqual(['edit']);
});

it('changes to "Only view" when the last right is unchecked, and checks all rights for "View & manage"', () => {
  const mayAll: MayGrant = () => true;
  // The toggle empties the set, which turns the action into "view". Selecting "edit" after that
  // starts from an empty set and so checks all options.
  const steps: Step<'delete'>[] = [{ toggle: 'delete' }];
  expect(applySteps(numbersArea, ['delete'], mayAll, steps)).toEqual(['view']);
  expect(applySteps(numbersArea, ['delete'], mayAll, [...steps, 'edit'])).toEqual([
    'edit',
    'add',
    'delete',
  ]);
});

it.each<[string, string[], ReportsAccess[]]>([
  ['all reports', ['advanced', 'basic', 'exports'], ['viewAll', 'export']],
  ['only the basic reports', ['basic'], ['viewBasic']],
  ['only the download', ['exports'], ['export']],
])('grants %s if the user may not grant more', (_, scopes, expected) => {
  const mayGrant = allow(...scopes.map((scope) => `full reports:${scope}`));
  const choice = allowReports(readReportsChoice(['none']), mayGrant);
  expect(listReportsRights(choice)).toEqual(expected);
  // Restores the kind of reports that the user chose earlier.
  const basic = { ...readReportsChoice(['viewBasic']), action: 'none' as const };
  // Expected in all three rows: "viewBasic" comes back even for a user who may grant all reports
  // or just the download.
  expect(listReportsRights(allowReports(basic, mayGrant))).toEqual(['viewBasic']);
});

it('changes to "No access" when the last right to reports is unchecked', () => {
  expect(listReportsRights(toggleExport(readReportsChoice(['export'])))).toEqual(['none']);
  // The opposite case: toggling adds the download and leaves the chosen kind of reports as it was.
  expect(listReportsRights(toggleExport(readReportsChoice(['viewAll'])))).toEqual([
    'viewAll',
    'export',
  ]);
});
