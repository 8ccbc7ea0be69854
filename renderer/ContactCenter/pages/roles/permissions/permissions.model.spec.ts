import type { BasicAccess, ReportsAccess } from '@data/roles/role.model';
import {
  accountArea,
  chooseAction,
  listRights,
  type MayGrant,
  membersArea,
  numbersArea,
  type OptionArea,
  readChoice,
  toggleRight,
} from './option-area.model';
import * as PermissionActions from './permission-actions.model';
import {
  listReportsRights,
  openReports,
  readReportsChoice,
  toggleExport,
} from './reports-choice.model';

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

/** Allows these rights, written as "create numbers". */
const allow =
  (...allowed: string[]): MayGrant =>
  (...rights) =>
    rights.every((right) => allowed.includes(right.join(' ')));

type Step<Value> = BasicAccess | { toggle: Value };
function follow<Value extends string>(
  area: OptionArea<Value>,
  read: Value[],
  mayGrant: MayGrant,
  steps: Step<Value>[],
): Value[] {
  let choice = readChoice(area, read);
  for (const step of steps) {
    choice =
      typeof step === 'string'
        ? chooseAction(area, choice, step, mayGrant)
        : toggleRight(area, choice, step.toggle, mayGrant);
  }
  return listRights(area, choice);
}

it('picks every right that the user may grant, and no other', () => {
  const mayRefill = allow('full account:minutes');
  expect(follow(accountArea, ['none'], mayRefill, ['edit'])).toEqual(['view', 'refill']);
  const mayInviteAgents = allow('create user:agent');
  expect(follow(membersArea, ['view'], mayInviteAgents, ['edit'])).toEqual([]);
  expect(() => follow(accountArea, [], mayRefill, [{ toggle: 'editSubscription' }])).toThrow(
    'Option not allowed editSubscription',
  );
});

it('keeps a right that the user may not grant beside one that is changed', () => {
  const mayAdd = allow('create numbers');
  expect(follow(numbersArea, ['edit'], mayAdd, [{ toggle: 'add' }])).toEqual(['edit', 'add']);
  expect(follow(numbersArea, ['edit'], mayAdd, ['none', 'edit'])).toEqual(['edit']);
});

it('falls back to "Only view" without a right left, and remembers nothing of it', () => {
  const mayAll: MayGrant = () => true;
  const steps: Step<'delete'>[] = [{ toggle: 'delete' }];
  expect(follow(numbersArea, ['delete'], mayAll, steps)).toEqual(['view']);
  expect(follow(numbersArea, ['delete'], mayAll, [...steps, 'edit'])).toEqual([
    'edit',
    'add',
    'delete',
  ]);
});

it.each<[string, string[], ReportsAccess[]]>([
  ['all', ['advanced', 'basic', 'exports'], ['viewAll', 'export']],
  ['the basic ones', ['basic'], ['viewBasic']],
  ['the download alone', ['exports'], ['export']],
])('opens of the reports %s to those who may grant no more', (_, scopes, expected) => {
  const mayGrant = allow(...scopes.map((scope) => `full reports:${scope}`));
  const opened = openReports(readReportsChoice(['none']), mayGrant);
  expect(listReportsRights(opened)).toEqual(expected);
  // What was chosen by hand comes back as it was.
  const basic = { ...readReportsChoice(['viewBasic']), action: 'none' as const };
  expect(listReportsRights(openReports(basic, mayGrant))).toEqual(['viewBasic']);
});

it('closes the reports with their last right', () => {
  expect(listReportsRights(toggleExport(readReportsChoice(['export'])))).toEqual(['none']);
  expect(listReportsRights(toggleExport(readReportsChoice(['viewAll'])))).toEqual([
    'viewAll',
    'export',
  ]);
});
