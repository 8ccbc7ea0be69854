/*
 * Drives the roles page in a browser against a simulated cloud, and checks both what the page
 * shows and what it saves. The helpers at the top locate the role list, viewer, editor and members
 * panel, and look up roles and users in `cloud.scenario`. The tests also change that scenario
 * directly to play a colleague's part, so the moment of a change between two clicks matters.
 * Recorded requests in `cloud.control` show what the page has sent, and its rules make requests
 * fail or wait. Every test logs in before it calls `openRoles`, because the rights of the
 * logged-in user decide what the page offers.
 */
import type { Locator, Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import type { User } from './cloud.ts';
import { button, toast } from './controls.ts';
import { expect, test } from './page.ts';

/**
 * Takes the value type from the scenario's own map of roles, so it follows that map when fields
 * change.
 */
type Role = Cloud['scenario']['roles'] extends Map<string, infer Value> ? Value : never;

/**
 * The same pattern selects the recorded requests and the requests that a rule breaks or delays.
 */
const rolesPath = '/v4/roles*';
const viewer = (page: Page): Locator => page.locator('app-role-viewer');
const editor = (page: Page): Locator => page.locator('app-role-editor');
const panel = (page: Page): Locator => page.locator('app-users-panel');
const nameField = (page: Page): Locator => editor(page).getByRole('textbox', { name: 'Role name' });
/** Finds the permissions under this heading. */
const area = (page: Page, name: string): Locator =>
  page.getByRole('radiogroup', { name, exact: true });
/**
 * `hasText` matches part of a name and ignores case: "Manager" also finds "Deputy manager". A
 * click fails if several buttons match, so callers add `first()` for such names.
 */
const inList = (page: Page, name: string): Locator =>
  page.locator('app-roles-list button').filter({ hasText: name });

/**
 * Reads the scenario at the moment of the call, so a lookup after a save returns what the save has
 * stored. The name must match exactly, including case. The result is the stored object itself, so
 * tests copy it before they change anything.
 */
function findRole({ scenario }: Cloud, name: string): Role {
  const role = [...scenario.roles.values()].find((known) => known.name === name);
  if (!role) throw new Error(`There is no role ${name}`);
  return role;
}
/**
 * Deleted users stay in the map with a flag. Without the check of `isDeleted`, they would still
 * count as members of their last role.
 */
const listMembers = ({ scenario }: Cloud, { id }: Role): User[] =>
  [...scenario.users.values()].filter(({ roleId, isDeleted }) => roleId === id && !isDeleted);
const fullName = ({ firstName, lastName }: User): string => `${firstName} ${lastName}`;
/** Returns the roles that the page has saved, oldest first. */
const listSaved = ({ control }: Cloud): unknown[] =>
  control
    .requests(rolesPath)
    .filter(({ method }) => method === 'POST' || method === 'PUT')
    .map(({ body }) => body);
/** Simulates a colleague's login. All open pages get an event with the new login time. */
const signInColleague = ({ scenario }: Cloud, user: User): void => {
  // A new object replaces the stored user, so users that a test has listed earlier keep their old
  // values. All other fields come from the `user` argument, including its role.
  const updated = { ...user, lastLogin: new Date() };
  scenario.users.set(user.guid, updated);
  // The user is stored before the event is sent, so a reader that reacts to the event finds the
  // new login time.
  scenario.events.emit('users', { updated: [updated] });
};

/**
 * `path` continues the address after `#/roles` and starts with a slash. If the page is already
 * open, only the part after `#` changes, so the browser doesn't reload the document and a form
 * with unsaved input survives.
 */
async function openRoles(page: Page, cloud: Cloud, path = ''): Promise<void> {
  await page.goto(`${cloud.address}/ContactCenter/#/roles${path}`);
  // This heading also appears when the roles fail to load, so tests must still wait for the role
  // that they need.
  await expect(page.getByRole('heading', { name: 'Roles', exact: true, level: 1 })).toBeVisible();
}

async function openEditor(page: Page, name: string): Promise<void> {
  await inList(page, name).click();
  // Without this wait, the click on "Edit" could still reach the role that was shown before.
  await expect(viewer(page).getByRole('heading', { name, exact: true })).toBeVisible();
  await button(viewer(page), 'Edit').click();
  // The name in the field shows that the form has received the role. Input typed earlier could be
  // overwritten.
  await expect(nameField(page)).toHaveValue(name);
}

// The first half creates a role and compares the saved rights one by one. The second half gives
// this role to an agent whose page is already open.
test('a new role contains the selected rights, and a member gets them without a reload', async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  await logIn();
  await openRoles(page, cloud);
  await button(page, 'Create new role').click();
  await expect(panel(page)).toContainText('Save a new role to assign users');
  await expect(nameField(page)).toHaveValue('New role');
  await nameField(page).fill('Shift lead');
  // The choice may match part of several option names, and `first()` then takes the topmost.
  const pick = (group: string, choice: string) =>
    area(page, group).getByRole('radio', { name: choice }).first().check();
  const untick = async (group: string, right: string) => {
    const box = area(page, group).getByRole('checkbox', { name: right });
    await expect(box).toBeChecked(); // The group's selected option has ticked this box.
    // `uncheck()` does nothing to an empty box, so without the check above a wrong default would
    // pass unnoticed here.
    await box.uncheck();
  };
  await pick('Scope', 'Specific business numbers');
  // The role has a name, but its scope still lacks a business number, so it can't be saved yet.
  await expect(button(page, 'Save')).toBeDisabled();
  await editor(page).getByRole('checkbox', { name: 'Dallas branch' }).check();
  await editor(page).getByRole('switch', { name: 'Access to media files' }).click();
  await pick('Communication history', 'All interactions');
  await pick('Supervisor workspace', 'Full access');
  await pick('Reports', 'View & manage');
  await pick('Report types', 'Basic');
  await pick('Campaigns', 'View & manage');
  await pick('Lists', 'Only view');
  await pick('Call flow', 'Only view');
  await pick('Numbers', 'View & manage');
  // Unticking one right leaves the others of the group: "Numbers" is saved as `edit` and `add`,
  // without a right to delete.
  await untick('Numbers', 'Delete numbers');
  await pick('Personal Settings', 'View & manage');
  await pick('Members', 'View & manage');
  await untick('Members', 'Delete members');
  await pick('Workgroup', 'View & manage');
  await pick('Roles', 'Only view');
  await pick('Statuses', 'View & manage');
  await pick('API', 'View & manage');
  await untick('API', 'Edit Webhooks');
  await pick('CRM', 'Only view');
  await pick('Contacts', 'View & manage');
  await pick('Account', 'View & manage');
  await untick('Account', 'Refill minutes');
  await button(page, 'Save').click();
  await expect(page.getByText('Role Shift lead has been successfully created')).toBeVisible();
  await expect(inList(page, 'Shift lead')).toBeInViewport();
  // Comparing the whole list also proves that one click on "Save" sent one request. Two controls
  // can end up in one field: "View & manage" for reports and the type "Basic" become `viewBasic`
  // and `export`.
  expect(listSaved(cloud)).toEqual([
    {
      id: 'NEW_ROLE',
      name: 'Shift lead',
      calls: { scope: 'specificNumbers', numbers: ['+12145550118'] },
      media: ['viewAll'],
      interactions: ['viewAll'],
      supervisorWorkplace: ['full'],
      reports: ['viewBasic', 'export'],
      campaigns: ['edit'],
      lists: ['view'],
      callflows: ['view'],
      businessNumbers: ['edit', 'add'],
      profile: ['edit'],
      users: { forRoles: ['all'], operations: ['edit', 'invite'] },
      groups: ['edit'],
      roles: ['view'],
      statuses: ['edit'],
      apiIntegration: ['editApiAndKeys'],
      crmIntegrations: ['view'],
      contacts: ['edit'],
      account: ['view', 'editSubscription'],
    },
  ]);

  // The agent's page must be open before the role is assigned, or the test wouldn't show that new
  // rights reach a running page.
  const agent = await openAs('TenantAgent');
  const numbers = agent.page.getByRole('link', { name: 'Numbers' });
  await expect(numbers).toHaveCount(0);
  await expect(viewer(page)).toContainText('Shift lead');
  await button(panel(page), 'Add member').click();
  await panel(page).getByRole('searchbox').fill(fullName(agent.user));
  // Waits until the search has reduced the list to one user.
  await expect(panel(page).getByRole('checkbox')).toHaveCount(2); // The second one is "Select all".
  await panel(page)
    .getByRole('checkbox', { name: fullName(agent.user) })
    .check();
  await button(panel(page), 'Apply').click();
  await expect(page.getByText('User have been assigned to role')).toBeVisible();
  await expect(panel(page)).toContainText(fullName(agent.user));
  // `numbers` belongs to the agent's page, and nothing has reloaded that page since the link was
  // absent.
  await expect(numbers).toBeVisible();
});

test('renaming a role changes none of its rights, not even unknown ones', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openRoles(page, cloud);
  for (const name of ['Analyst', 'Branch office', 'Trainer', 'Deputy manager']) {
    // This is a copy, so the deletions below don't touch the stored role. It must be taken before
    // the save, because the old name can't be found afterwards.
    const before: Partial<Role> = { ...findRole(cloud, name) };
    // The page's request contains neither of these two fields, so the expected value must not
    // contain them either.
    delete before.isDefault;
    delete before.formerNumbers;
    await openEditor(page, name);
    // Opening the form must not count as a change, even if the role has rights that the form can't
    // show.
    await expect(button(page, 'Save')).toBeDisabled();
    await nameField(page).fill(`${name} 2`);
    await button(page, 'Save').click();
    await expect(viewer(page).getByRole('heading', { name: `${name} 2` })).toBeVisible();
    // The list of saved roles grows with each pass of the loop, so the last entry belongs to the
    // current role. The viewer already shows the new name, so the request has been recorded.
    expect(listSaved(cloud).at(-1)).toEqual({ ...before, name: `${name} 2` });
    await expect(inList(page, `${name} 2`)).toBeVisible();
  }
});

test("saving a role keeps what a colleague has changed, and doesn't restore a deleted role", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openRoles(page, cloud);
  const role = findRole(cloud, 'Senior agent');
  await inList(page, role.name).click();
  // Makes sure that the viewer has loaded the old rights before a colleague changes them.
  await expect(viewer(page)).toContainText('Basic');
  // No event is sent, so the viewer doesn't learn of this change. It comes before the editor
  // opens, and the next one comes while the editor is open.
  cloud.scenario.roles.set(role.id, { ...role, reports: ['none'] });
  await button(viewer(page), 'Edit').click();
  await nameField(page).fill('Senior');
  // The second change builds on the original `role`, so it must repeat `reports` or it would undo
  // the first one.
  cloud.scenario.roles.set(role.id, { ...role, reports: ['none'], media: ['viewPersonal'] });
  await button(page, 'Save').click();
  await expect(page.getByText('Role Senior has been successfully updated')).toBeVisible();
  // The name comes from the form, and both other changes come from the colleague. A save that sent
  // the form's outdated rights would bring back the old `reports` or `media`.
  expect(findRole(cloud, 'Senior')).toEqual({
    ...role,
    name: 'Senior',
    reports: ['none'],
    media: ['viewPersonal'],
  });

  // Saving a deleted role must not create it again.
  await button(viewer(page), 'Edit').click();
  await nameField(page).fill('Expert');
  // The role disappears while its form is open, so the page learns of it from the answer to the
  // save.
  cloud.scenario.roles.delete(role.id);
  await button(page, 'Save').click();
  await expect(page.getByText('Could not find the target role')).toBeVisible();
  await expect(nameField(page)).toHaveValue('Expert');
  // This also rules out "Senior agent", the earlier name, because part of a name is enough to
  // match.
  await expect(inList(page, 'Senior')).toHaveCount(0);
});

test('a failed or slow save of a role is reported once and loses no input', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openRoles(page, cloud);
  await openEditor(page, 'Trainer');
  await area(page, 'Campaigns').getByRole('radio', { name: 'Only view' }).check();
  // This differs from the existing role "Analyst" only in case, and must still be refused as a
  // duplicate.
  await nameField(page).fill('analyst');
  const save = button(page, 'Save');
  const shown = toast(page);
  // Expects exactly one message and an unchanged form. It closes the message at the end, because a
  // leftover one would break the count for the next failure.
  const expectFailure = async (text: string) => {
    await expect(shown).toHaveCount(1);
    await expect(shown).toContainText(text);
    await expect(nameField(page)).toHaveValue('analyst');
    await expect(area(page, 'Campaigns').getByRole('radio', { name: 'Only view' })).toBeChecked();
    await button(shown, 'Close').click();
    await expect(shown).toHaveCount(0);
  };
  await save.click();
  await expectFailure('Another role has this name');
  // The name is still a duplicate, but the connection breaks before the page gets that answer, so
  // the general message must appear.
  const cut = cloud.control.addRule({ path: rolesPath, method: 'PUT', disconnect: true });
  await save.click();
  await expectFailure('Something went wrong');
  // Without this, the save as "Coach" would be cut off too.
  cloud.control.removeRules([cut]);

  await nameField(page).fill('Coach');
  // The delay is far longer than the following steps need, so they all run while the save is
  // pending. The test doesn't wait for its end, but removes the rule.
  const late = cloud.control.addRule({ path: rolesPath, method: 'PUT', delayInMs: 60_000 });
  await save.click();
  await expect(save).toBeHidden();
  await page.keyboard.press('Escape');
  await inList(page, 'Senior agent').click();
  // While a save is pending, neither Escape nor a click on another role may ask about discarding
  // changes or close the editor.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(editor(page)).toBeAttached();
  cloud.control.removeRules([late]);
  await expect(shown).toContainText('Role Coach has been successfully updated');
  // The click made during the save takes effect once the save is finished.
  await expect(viewer(page).getByRole('heading', { name: 'Senior agent' })).toBeVisible();
  expect(findRole(cloud, 'Coach').campaigns).toEqual(['view']);
  // The late answer must not change the role that was selected in the meantime.
  expect(findRole(cloud, 'Senior agent').campaigns).toEqual(['none']);
});

test('leaving the editor with changes asks for confirmation, and Escape closes one thing at a time', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openRoles(page, cloud);
  await openEditor(page, 'Trainer');
  // Nothing has been changed yet, so Escape closes the editor without a question.
  await page.keyboard.press('Escape');
  await expect(viewer(page)).toBeVisible();

  await openEditor(page, 'Trainer');
  await nameField(page).fill('Coach');
  const question = page.getByRole('dialog', { name: 'Discarding changes' });
  await page.keyboard.press('Escape');
  await expect(question).toBeVisible();
  // With the question open, Escape closes just the question. The editor and its input stay.
  await page.keyboard.press('Escape');
  await expect(question).toHaveCount(0);
  await expect(nameField(page)).toHaveValue('Coach');

  await inList(page, 'Analyst').click();
  await expect(question).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(question).toHaveCount(0);
  await expect(nameField(page)).toHaveValue('Coach');
  // The second attempt is confirmed, and the page then goes on to the role that was clicked.
  await inList(page, 'Analyst').click();
  await button(page, 'Yes, discard').click();
  await expect(viewer(page).getByRole('heading', { name: 'Analyst' })).toBeVisible();

  // Opening another role by its URL also asks for confirmation.
  await openEditor(page, 'Trainer');
  await nameField(page).fill('Coach');
  // Only the part of the address after `#` changes, so the edited form is still there and can ask.
  await openRoles(page, cloud, `/${findRole(cloud, 'Analyst').id}/edit`);
  await button(page, 'Yes, discard').click();
  await expect(nameField(page)).toHaveValue('Analyst');
  // None of the discarded edits may have reached the cloud.
  expect(listSaved(cloud)).toEqual([]);
});

test('a copied role has exactly the rights of the original', async ({ page, cloud, logIn }) => {
  await logIn();
  await openRoles(page, cloud);
  await inList(page, 'Manager').first().click();
  await expect(viewer(page).getByRole('heading', { name: 'Manager' })).toBeVisible();
  await button(viewer(page), 'Copy').click();
  await expect(nameField(page)).toHaveValue('Manager (copy)');
  await button(page, 'Save').click();
  await expect(page.getByText('Role Manager (copy) has been successfully created')).toBeVisible();
  const copy = findRole(cloud, 'Manager (copy)');
  const { id, name } = copy;
  // The copy's own `id` and `name` are put into the expected value, so all other fields must equal
  // the original's. `isDefault` is the exception: a copy of a default role is an ordinary role.
  expect(copy).toEqual({ ...findRole(cloud, 'Manager'), id, name, isDefault: false });
});

test("users can't assign rights that they don't have, not even by opening a link", async ({
  page,
  cloud,
  logIn,
}) => {
  const lead = findRole(cloud, 'Team lead');
  // `logIn` takes the id of a role, and the user then has the rights of that role.
  await logIn(lead.id);
  await openRoles(page, cloud);
  await button(page, 'Create new role').click();
  await expect(nameField(page)).toHaveValue('New role');
  const radios = (group: string) => area(page, group).getByRole('radio');
  await expect(radios('Scope').first()).toBeDisabled();
  // The index starts at 0, so this is the third scope. The widest rights are blocked, but the
  // group as a whole isn't.
  await expect(radios('Scope').nth(2)).toBeEnabled();
  await expect(radios('Account').first()).toBeDisabled();
  // The tooltip must also appear while the pointer is over a disabled option.
  await area(page, 'Account').getByText('View & manage').hover({ force: true });
  await expect(
    page.getByRole('tooltip', { name: 'You do not have permissions to change this setting' }),
  ).toBeVisible();
  await radios('Numbers').first().check();
  const checked = area(page, 'Numbers').getByRole('checkbox', { checked: true });
  // The option ticks just the one right that a team lead has, and the role can be saved with it.
  await expect(checked).toHaveCount(1);
  await expect(checked).toHaveAccessibleName('Edit number settings');
  await button(page, 'Save').click();
  await expect(page.getByText('successfully created')).toBeVisible();

  const { id } = findRole(cloud, 'Deputy manager');
  // The first link edits the role and the second copies it. Both must end in the viewer, because
  // this role has rights that a team lead lacks.
  for (const path of [`/${id}/edit`, `/new?from=${id}`]) {
    await openRoles(page, cloud, path);
    await expect(viewer(page).getByRole('heading', { name: 'Deputy manager' })).toBeVisible();
    const refusal = toast(page, 'due to your account permissions');
    await button(refusal, 'Close').click();
    // The message must be gone before the next pass, or that pass could find the old one and
    // succeed without a new refusal.
    await expect(refusal).toHaveCount(0);
  }
  await expect(button(viewer(page), 'Edit')).toBeDisabled();
  await openRoles(page, cloud, `/${lead.id}/edit`);
  await expect(page.getByText('It is not possible to edit personal role')).toBeVisible();
  await openRoles(page, cloud, '/TenantAgent/edit');
  await expect(
    page.getByText('It is not possible to edit the default role of Agent'),
  ).toBeVisible();
});

test('a user who may not manage administrators can give rights to manage all other members', async ({
  page,
  cloud,
  logIn,
}) => {
  // Administrators are absent from `forRoles`, which is the limit that the new role must inherit.
  const users = {
    forRoles: ['agent', 'manager', 'custom'],
    operations: ['view', 'edit', 'invite'],
  };
  const manager = findRole(cloud, 'Manager');
  // Stored before the login, so the session starts with these rights. `roles: ['edit']` lets the
  // manager create roles at all.
  cloud.scenario.roles.set(manager.id, { ...manager, users, roles: ['edit'] });
  await logIn(manager.id);
  await openRoles(page, cloud);
  await inList(page, 'Agent').first().click();
  await button(viewer(page), 'Copy').click();
  await expect(nameField(page)).toHaveValue('Agent (copy)');
  await area(page, 'Members').getByRole('radio', { name: 'View & manage' }).check();
  await button(page, 'Save').click();
  await expect(page.getByText('Role Agent (copy) has been successfully created')).toBeVisible();
  // For an unrestricted user, the same option saves `forRoles: ['all']`, as in the first test.
  // Here it is narrowed to the user's own list.
  expect(findRole(cloud, 'Agent (copy)').users).toEqual({
    forRoles: ['agent', 'manager', 'custom'],
    operations: ['edit', 'invite'],
  });
});

test('a user who may only view roles can open all of them but change none', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn('TenantManager');
  await openRoles(page, cloud);
  await expect(viewer(page).getByRole('heading', { name: 'Administrator' })).toBeVisible();
  await expect(button(page, 'Create new role')).toHaveCount(0);
  await expect(button(viewer(page), 'Copy')).toBeDisabled();
  await inList(page, 'Analyst').click();
  await expect(button(viewer(page), 'Edit')).toBeDisabled();
  // The button is absent, but the address can still be typed. The page must then lead away from
  // the form.
  await page.goto(`${cloud.address}/ContactCenter/#/roles/new`);
  await expect(page).toHaveURL(/#\/(supervisor|agent)/);
});

test('ticked members get the role for which they were ticked, and no other', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openRoles(page, cloud);
  const [trainer, analyst] = [findRole(cloud, 'Trainer'), findRole(cloud, 'Analyst')];
  // Takes three agents, the second to the fourth. The list is fixed here, so it still names them
  // after their roles change.
  const agents = listMembers(cloud, findRole(cloud, 'Agent')).slice(1, 4);
  const tick = async () => {
    for (const agent of agents) {
      await panel(page)
        .getByRole('checkbox', { name: fullName(agent) })
        .check();
    }
  };
  await inList(page, trainer.name).click();
  await button(panel(page), 'Assign a new user').click();
  await expect(panel(page)).toContainText('Assign as Trainer');
  await tick();
  // Opening another role discards the selection.
  await inList(page, analyst.name).click();
  // Waits until the panel shows a member of the other role. Otherwise the next click could still
  // open the selection for "Trainer".
  await expect(panel(page)).toContainText(fullName(listMembers(cloud, analyst)[0]!));
  await button(panel(page), 'Assign a new user').click();
  await expect(panel(page).getByRole('checkbox', { checked: true })).toHaveCount(0);
  await tick();
  // Colleagues sign in, and one of the ticked members is deleted.
  for (const user of [...agents, ...listMembers(cloud, analyst)]) signInColleague(cloud, user);
  // One of the three agents is deleted and two stay.
  const [gone, ...stayed] = agents;
  cloud.scenario.users.set(gone!.guid, { ...gone!, isDeleted: true });
  cloud.scenario.events.emit('users', { deleted: [gone!] });
  // The page must have handled the deletion before "Apply" is clicked. The ticks of the other two
  // must outlast this event and the logins.
  await expect(panel(page).getByRole('checkbox', { name: fullName(gone!) })).toHaveCount(0);
  await button(panel(page), 'Apply').click();
  await expect(page.getByText('Users have been assigned to role')).toBeVisible();
  // The role had members before, so the result may contain more than the two new ones.
  expect(listMembers(cloud, analyst).map(fullName)).toEqual(
    expect.arrayContaining(stayed.map(fullName)),
  );
  // The trainer from the start is still alone. If the discarded ticks had been applied, there
  // would be more members.
  expect(listMembers(cloud, trainer)).toHaveLength(1);

  const [one] = stayed;
  await button(panel(page), `Change role of ${fullName(one!)}`).click();
  await panel(page).getByRole('radio', { name: 'Trainer' }).check();
  await button(panel(page), 'Change').click();
  await expect(
    page.getByText(`Role of ${fullName(one!)} has been successfully changed`),
  ).toBeVisible();
  // The panel still belongs to "Analyst", so the moved member disappears from it.
  await expect(panel(page)).not.toContainText(fullName(one!));
  expect(listMembers(cloud, trainer).map(fullName)).toContain(fullName(one!));
});

test('a role can be deleted only after its last member has another role', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openRoles(page, cloud);
  const role = findRole(cloud, 'Trainer');
  await inList(page, role.name).click();
  const [member] = listMembers(cloud, role);
  await expect(panel(page)).toContainText(fullName(member!));
  // The role still has a member, so it can't be deleted.
  await expect(button(viewer(page), 'Delete')).toBeDisabled();
  await button(panel(page), `Change role of ${fullName(member!)}`).click();
  // `exact` is needed because "Agent" is also part of "Senior agent".
  await panel(page).getByRole('radio', { name: 'Agent', exact: true }).check();
  await button(panel(page), 'Change').click();
  await expect(panel(page)).toContainText('No user has been assigned yet');
  // The click waits until the button is enabled, which happens after the last member has left.
  await button(viewer(page), 'Delete').click();
  // The search is limited to the dialog, because the viewer has a "Delete" button too.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('Role Trainer has been successfully deleted')).toBeVisible();
  await expect(viewer(page).getByRole('heading', { name: 'Administrator' })).toBeVisible();
  await expect(inList(page, 'Trainer')).toHaveCount(0);

  // Deleted members don't prevent the deletion of their role.
  await inList(page, 'Door-to-door sales').click();
  await expect(button(viewer(page), 'Delete')).toBeEnabled();
});

test('if roles fail to load, the page shows an error and no form', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // Each stage removes its rule to let the page recover, so the list, the editor and the viewer
  // each need a new one.
  const failing = () =>
    cloud.control.addRule({ path: rolesPath, method: 'GET', answer: { status: 503 } });
  let rule = failing();
  await openRoles(page, cloud);
  await expect(page.getByRole('alert')).toContainText('Cannot load data.');
  cloud.control.removeRules([rule]);
  await inList(page, 'Trainer').click(); // The page also retries by itself.
  // The rule must exist before the click on "Edit", because the editor loads roles again when it
  // opens.
  rule = failing();
  await button(viewer(page), 'Edit').click();
  await expect(editor(page).getByRole('alert')).toContainText('Cannot load data.');
  // An empty form must not appear, since saving it could replace the role's real rights.
  await expect(nameField(page)).toHaveCount(0);
  cloud.control.removeRules([rule]);
  await button(editor(page), 'Try again').click();
  await expect(nameField(page)).toHaveValue('Trainer');

  // A colleague has just created this role, so the page hasn't loaded it yet.
  const role = { ...findRole(cloud, 'Trainer'), id: 'new-one', name: 'Night shift' };
  // No event is sent, so the page has to request the role when its address is opened, and that
  // request fails.
  cloud.scenario.roles.set(role.id, role);
  rule = failing();
  await openRoles(page, cloud, `/${role.id}`);
  await expect(viewer(page).getByRole('alert')).toContainText('Cannot load data.');
  cloud.control.removeRules([rule]);
  await button(viewer(page), 'Try again').click();
  await expect(viewer(page).getByRole('heading', { name: role.name })).toBeVisible();
});
