/*
 * Drives the members pages in a browser and checks the result both on screen and in the cloud's
 * own data. A typical test logs in, picks members straight from `cloud.scenario`, works through
 * the page's forms and menus, and then reads the stored member again. Data can change behind the
 * page's back by writing to the scenario's maps, while an emitted `users` event tells the page at
 * once. Rules added through `cloud.control` delay, break or replace answers, so they must be in
 * place before the click that sends the request. Member objects held by a test are snapshots,
 * which is why current values come from `readUser`.
 */
import { rm, writeFile } from 'node:fs/promises';
import type { Cloud } from '../dev/cloud/index.ts';
import type { User } from './cloud.ts';
import { button, toast } from './controls.ts';
import {
  chooseAction,
  clickFor,
  filterByName,
  findMembers,
  isAgent,
  nameOf,
  openMembers,
  openSection,
  readUser,
  row,
  selectUser,
} from './members.ts';
import { expect, test } from './page.ts';

const usersPath = '/v4/users';
/**
 * The same bytes serve as the upload, as a file on disk and as the expected avatar, so a test can
 * compare what was stored with what was chosen.
 */
const picture = {
  name: 'portrait.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
};
/** Changes a member without an event, so that the page doesn't know about the change yet. */
const changeSilently = (cloud: Cloud, user: User, change: Partial<User>) =>
  cloud.scenario.users.set(user.guid, { ...readUser(cloud, user), ...change });

test('a manager edits all sections of a member, and sees each error beside its field', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // Members are picked before the address is removed below, because `findMembers` leaves out
  // members without an emergency address. It also throws by itself if fewer than four agents
  // qualify.
  const [, , user, colleague] = findMembers(cloud, 4, isAgent);
  if (!user || !colleague) throw new Error('Too few agents');
  changeSilently(cloud, user, { emergencyAddress: null });
  await openMembers(page);
  await filterByName(page, user);
  await chooseAction(page, user, 'Edit');
  // The colleague takes the extension and the number only once the form is open. The page can't
  // know of the conflict, so it has to come to light during the save. The number typed below as
  // 7375559999 is the same one as +17375559999 here.
  changeSilently(cloud, colleague, { extension: '777', phones: ['+17375559999'] });

  await page.getByLabel('Picture', { exact: true }).setInputFiles(picture);
  await page.getByRole('textbox', { name: 'Last name' }).fill('Marlowe');
  await page.getByLabel('Extension').fill('777');
  // Field 3 suits a member who already has two forwarding numbers: the check at the end expects
  // the old `user.phones` followed by the one entered here.
  await page.getByLabel('Forwarding number 3').fill('7375559999');
  await page.getByRole('radio', { name: 'Senior agent' }).check();
  await openSection(page, 'Permissions');
  await page.getByRole('checkbox', { name: 'Messages: Service hotline' }).check();
  await openSection(page, 'Emergency address');
  await page.getByLabel('Street Number').fill('35-75');
  await page.getByLabel('Street Name').fill('Pecan Street');
  await page.getByLabel('City').fill('Austin');
  await page.getByLabel('Zip').fill('78701');
  await page.getByLabel('State').click();
  await page.getByRole('option', { name: 'Texas' }).click();
  await button(page, 'Save').click();

  // The first save is refused for two reasons, and both must show at once. The checks after it
  // make sure that the refusal didn't reset the other input: the name is still there, and the
  // picture is still the local `data:` preview.
  await expect(page.getByText('Extension already taken').last()).toBeVisible();
  await expect(page.getByRole('alert').getByText('already exists on your account')).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Last name' })).toHaveValue('Marlowe');
  await expect(page.locator('app-avatar-editor img')).toHaveAttribute('src', /^data:image/);
  await page.getByLabel('Extension').fill('778');
  await page.getByLabel('Forwarding number 3').fill('7375558888');
  await button(page, 'Save').click();

  // With the extension and the number corrected, the second save gets as far as the address, where
  // the street number 35-75 is refused. The field must keep the refused text so that the user can
  // correct it.
  await expect(page.getByText('We were not able to update your registered')).toBeVisible();
  await expect(page.getByLabel('Street Number')).toHaveValue('35-75');
  await page.getByLabel('Street Number').fill('3575');
  // Forgetting the earlier requests makes the count of PUT requests below cover the last save
  // alone. Without this, the refused attempts could be counted too.
  cloud.control.forgetRequests();
  cloud.control.addRule({ path: `${usersPath}/*`, method: 'PUT', times: 1, delayInMs: 1000 });
  // The promise is not awaited yet, so that the next check runs while the rule above holds the PUT
  // back for a second. The wait for the toast has already begun by then.
  const saving = clickFor(button(page, 'Save'), 'Marlowe was updated');
  // The form is hidden during the save, because input would be lost.
  await expect(page.getByLabel('Street Number')).toBeHidden();
  await saving;
  await expect(page.locator('app-user-details-card-component')).toContainText('Marlowe');
  const writes = cloud.control.requests(`${usersPath}/*`).filter(({ method }) => method === 'PUT');
  // One save must send one PUT, although it covers the name, the picture, the role, the
  // permissions and the address together.
  expect(writes).toHaveLength(1);
  // `user` still holds the data from before the edit, so its phones plus the new number give the
  // expected list. `toMatchObject` compares arrays in full, hence `arrayContaining` for the
  // messages, where the member may have had other numbers before.
  expect(readUser(cloud, user)).toMatchObject({
    lastName: 'Marlowe',
    extension: '778',
    phones: [...user.phones, '+17375558888'],
    emergencyAddress: { house_number: '3575', state_code: 'TX' },
    access: { all: false, messages: expect.arrayContaining(['+18005550142']) },
  });
  // The member stores a role id, while the form shows names, so the id is looked up first. An
  // unknown id gives undefined and fails the check.
  expect(cloud.scenario.roles.get(readUser(cloud, user).roleId)?.name).toBe('Senior agent');
});

test('a save changes only the edited fields, and keeps what a colleague has changed', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const [, user] = findMembers(cloud, 2, isAgent);
  if (!user) throw new Error('Too few agents');
  // Two numbers for calls and none for messages let the colleague and the form change different
  // parts of the same access object. The colleague drops +12145550118 from the calls, and the form
  // adds +18005550142 to the messages.
  const others = ['+12145550118', '+18005550142'];
  const access = { all: false, calls: others, messages: [] };
  changeSilently(cloud, user, { access });
  await openMembers(page);
  await filterByName(page, user);
  await chooseAction(page, user, 'Edit');
  const lastName = page.getByRole('textbox', { name: 'Last name' });
  // Waiting for the stored name makes sure that the form has loaded the old data. If the
  // colleague's change came earlier, the form would simply open with it and the test would prove
  // nothing.
  await expect(lastName).toHaveValue(user.lastName);

  // While the form is open, a colleague changes the member.
  const byColleague = {
    firstName: 'Renamed',
    roleId: 'TenantManager',
    phones: ['+17375559999'],
    isOutsideUs: true,
    emergencyAddress: null,
    avatar: picture.buffer,
  };
  changeSilently(cloud, user, { ...byColleague, access: { ...access, calls: others.slice(1) } });
  await lastName.fill('Corrected');
  await openSection(page, 'Permissions');
  await page.getByRole('checkbox', { name: 'Messages: Service hotline' }).check();
  // The toast already shows the merge: "Renamed" comes from the colleague and was never typed into
  // this form, "Corrected" comes from the form.
  await clickFor(button(page, 'Save'), 'User Renamed Corrected was updated');
  // The calls must be exactly the one number that the colleague left. If the save sent the list
  // with which the form was opened, +12145550118 would come back.
  expect(readUser(cloud, user)).toMatchObject({
    ...byColleague,
    lastName: 'Corrected',
    access: { all: false, calls: ['+18005550142'], messages: ['+18005550142'] },
  });
});

test('a new picture is saved even if its file has been deleted since', async ({
  page,
  cloud,
  logIn,
}, testInfo) => {
  await logIn();
  const [user] = findMembers(cloud, 1, isAgent);
  if (!user) throw new Error('There is no agent');
  await openMembers(page);
  await chooseAction(page, user, 'Edit');
  // The output path belongs to this test run, so parallel tests don't overwrite each other's file.
  // A real file is needed here, because a picture passed from memory would leave nothing to
  // delete.
  const file = testInfo.outputPath(picture.name);
  await writeFile(file, picture.buffer);
  await page.getByLabel('Picture', { exact: true }).setInputFiles(file);
  // The preview shows that the page has read the file. Deleting it before that would test a failed
  // read rather than a later save.
  await expect(page.locator('app-avatar-editor img')).toHaveAttribute('src', /^data:image/);
  await rm(file);
  await clickFor(button(page, 'Save'), 'was updated');
  expect(readUser(cloud, user).avatar).toEqual(picture.buffer);
});

test('saving the own profile keeps what an administrator has changed', async ({
  page,
  cloud,
  logIn,
}) => {
  // `logIn` returns the member who is now signed in, so the profile opened below and the record
  // changed in the cloud belong to the same person.
  const user = await logIn('TenantManager');
  await page.goto(`${cloud.address}/ContactCenter/#/members/profile/edit`);
  const lastName = page.getByRole('textbox', { name: 'Last name' });
  await expect(lastName).toHaveValue(user.lastName);
  const byColleague = { extension: '889', phones: ['+17375559999'], isOutsideUs: true };
  // As with a colleague's edit, this must follow the wait for the loaded form. The three changed
  // fields are ones that the test leaves alone in the form, so a save that wrote the whole form
  // back would undo them.
  changeSilently(cloud, user, byColleague);
  await lastName.fill('Corrected');
  await clickFor(button(page, 'Save'), 'Corrected was updated');
  expect(readUser(cloud, user)).toMatchObject({ ...byColleague, lastName: 'Corrected' });
});

test('duplicating a former administrator creates an agent with the same numbers', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [, user] = findMembers(cloud, 2, ({ roleId }) => roleId === 'TenantAdmin');
  if (!user) throw new Error('There is one administrator');
  await filterByName(page, user);
  await row(page, user).getByText(nameOf(user)).click();
  const details = page.locator('app-user-details-card-component');
  // An administrator has all numbers, so the card shows a sentence instead of a list. After the
  // change of role, single numbers must appear, which is what the check for the first
  // `app-business-number-item` waits for.
  await expect(details).toContainText('has access to all business numbers');

  await selectUser(page, user);
  await button(page, 'Change role').click();
  await page.getByRole('menuitemradio', { name: 'Agent', exact: true }).click();
  await clickFor(button(page, 'Apply'), 'Role was successfully updated');
  // Selecting the member brought up the controls for selected members, so the test switches back
  // to the details before it looks at the numbers.
  await button(page, "Show the member's details").click();
  await expect(details.locator('app-business-number-item').first()).toBeVisible();

  await chooseAction(page, user, 'Duplicate settings and invite a new user');
  await expect(page.getByRole('radio', { name: 'Agent', exact: true })).toBeChecked();
  await page.getByRole('textbox', { name: 'First & Middle name' }).fill('Ada');
  await page.getByRole('textbox', { name: 'Last name' }).fill('Copy');
  await page.getByLabel('Email').fill('ada.copy@cedarfinch.example');
  await clickFor(button(page, 'Save'), 'User Ada Copy was created!');
  await expect(details).toContainText('Ada Copy');
  // The new member's guid is unknown to the test, so the copy is found by its last name.
  const copy = [...cloud.scenario.users.values()].find(({ lastName }) => lastName === 'Copy');
  // The access is compared with the member's current record, since `user` dates from the time as
  // administrator.
  expect(copy).toMatchObject({ roleId: 'TenantAgent', access: readUser(cloud, user).access });
});

test('switching off "Automatically select new numbers" keeps all current numbers', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // The predicate asks for a manager whose access covers all numbers. For such a member the switch
  // starts in the on position, so the single click below turns it off.
  const [user] = findMembers(cloud, 1, ({ roleId, access }) =>
    roleId === 'TenantManager' ? access.all : false,
  );
  if (!user) throw new Error('Nobody has all numbers');
  await openMembers(page);
  await chooseAction(page, user, 'Edit');
  await openSection(page, 'Permissions');
  const automatic = page.getByRole('switch', { name: 'Automatically select new numbers' });
  await automatic.click();
  await expect(automatic).not.toBeChecked();
  await clickFor(button(page, 'Save'), 'was updated');
  // Deleted numbers map to an empty array, which `flatMap` drops: with numbers A, B (deleted) and
  // C, the result is A and C. `toEqual` also compares the order, so the saved lists must follow
  // the order of the cloud's numbers.
  const numbers = [...cloud.scenario.numbers.values()].flatMap(({ number, deletedAt }) =>
    deletedAt ? [] : number,
  );
  expect(readUser(cloud, user).access).toEqual({ all: false, calls: numbers, messages: numbers });
});

test('ticked numbers for several members are kept during a disconnect', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [first, second] = findMembers(cloud, 2, isAgent);
  if (!first || !second) throw new Error('Too few agents');
  await selectUser(page, first);
  await selectUser(page, second);
  await button(page, 'Assign BN').click();
  await page.getByRole('checkbox', { name: 'Outgoing calls: Service hotline' }).check();

  const countReadings = () => cloud.control.requests('/v4/numbers').length;
  // The count is taken before the connection breaks. A higher count later means that the page has
  // loaded the numbers again, which is the moment when a tick could get lost.
  const readings = countReadings();
  // The page must be connected before the connection can fail. Otherwise the failure could come
  // too early and cause no reload.
  await expect.poll(() => cloud.control.realtimeClients()).toHaveLength(1);
  cloud.control.changeRealtime('fail');
  await expect.poll(countReadings, { timeout: 60_000 }).toBeGreaterThan(readings);

  // One box was ticked before the reload and this one after it. Both members must end up with
  // both: the hotline +18005550142 for calls and the maintenance number +15125550177 for messages.
  await page.getByRole('checkbox', { name: 'Messages: Maintenance plans' }).check();
  await clickFor(button(page, 'Apply'), 'Business numbers successfully assigned');
  for (const user of [first, second]) {
    const { calls, messages } = readUser(cloud, user).access;
    expect(calls).toContain('+18005550142');
    expect(messages).toContain('+15125550177');
  }
});

test('a member who was opened during a disconnect gets the missing numbers afterwards', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [user] = findMembers(cloud, 1, isAgent);
  if (!user) throw new Error('There is no agent');
  const details = page.locator('app-user-details-card-component');
  // The rule has no `times`, so every attempt to load a single member fails until the rules are
  // removed. The name can still be shown, but the card has no section for business numbers.
  cloud.control.addRule({ path: '/v4/users/*', method: 'GET', disconnect: true });
  await filterByName(page, user);
  await row(page, user).getByText(nameOf(user)).click();
  await expect(details).toContainText(nameOf(user));
  await expect(details.getByText('Business numbers')).toHaveCount(0);

  // The rule goes first, so that loading works again by the time the realtime connection fails. In
  // the reverse order, the reload after the reconnect could run into the same disconnect.
  cloud.control.removeRules();
  await expect.poll(() => cloud.control.realtimeClients()).toHaveLength(1);
  cloud.control.changeRealtime('fail');
  const number = details.locator('app-business-number-item').first();
  // The long timeout leaves room for the page to reconnect and load the member again. Nothing is
  // clicked in the meantime, so the numbers have to appear without the user's help.
  await expect(number).toBeVisible({ timeout: 60_000 });
});

test('"Select all" stops at the limit, and deleted members leave the selection', async ({
  page,
  cloud,
  logIn,
}) => {
  // The limit is lowered before the login, so the page starts with it. With 3, the selection stops
  // at a size that the test can delete completely.
  cloud.control.changeSettings({ userOperationSizeLimit: 3 });
  await logIn();
  await openMembers(page);
  const selected = page.locator('app-selected-user-option');
  const all = page.getByRole('checkbox', { name: 'Select all' });
  await all.click();
  await expect(selected).toHaveCount(3);
  await expect(page.getByText('3 of 3')).toBeVisible();
  // The selection shows names but no guids, so each name is matched against the cloud's users.
  // This relies on full names being unique among them, since `find` returns the first match.
  const names = await selected.locator('b').allTextContents();
  const [first, ...others] = names.map((name) => {
    const user = [...cloud.scenario.users.values()].find((own) => nameOf(own) === name);
    if (!user) throw new Error(`Nobody is called ${name}`);
    return user;
  });
  if (!first) throw new Error('Nobody is selected');

  await chooseAction(page, first, 'Delete');
  await clickFor(
    button(page, 'Delete anyway'),
    `User ${nameOf(first)} has been successfully deleted`,
  );
  await expect(selected).toHaveCount(2);
  const deleteAll = page
    .locator('app-users-batch-operations')
    .getByRole('button', { name: 'Delete' });
  const path = `${usersPath}/operation/deleteUsers`;
  // This answer has the HTTP status 200, and the page must still report an error because of the
  // body. The rule applies once, so the second attempt reaches the cloud as usual.
  cloud.control.addRule({ path, times: 1, answer: { status: 200, body: { status: 'fdel' } } });
  await deleteAll.click();
  await clickFor(button(page, 'Delete anyway'), 'Something went wrong');
  await deleteAll.click(); // The users are still selected after the failed attempt.
  await expect(page.getByRole('heading', { name: 'Delete 2 users' })).toBeVisible();
  await clickFor(button(page, 'Delete anyway'), 'Users have been successfully deleted');
  await expect(selected).toHaveCount(0);
  // Deleted members stay in the cloud's map with `isDeleted` set, so `readUser` finds them and
  // doesn't throw.
  expect([first, ...others].map((user) => readUser(cloud, user).isDeleted)).toEqual([
    true,
    true,
    true,
  ]);
});

test("a colleague's change doesn't reset a form, and leaving the form asks for confirmation", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [, user] = findMembers(cloud, 2, isAgent);
  if (!user) throw new Error('Too few agents');
  await chooseAction(page, user, 'Edit');
  const lastName = page.getByRole('textbox', { name: 'Last name' });
  await lastName.fill('Half');
  const changed = { ...user, firstName: 'Colleague' };
  // The map is updated as well as the event sent, so that a page which loads the member again gets
  // the same data as the event carried.
  cloud.scenario.users.set(user.guid, changed);
  cloud.scenario.events.emit('users', { updated: [changed] });
  // The new first name on the card proves that the event has arrived. Only then does an unchanged
  // last name in the form mean anything.
  await expect(page.locator('app-user-card')).toContainText('Colleague');
  await expect(lastName).toHaveValue('Half');

  const leave = () => page.getByRole('link', { name: 'Cancel' }).click();
  const question = page.getByRole('dialog', { name: 'Discarding changes' });
  await leave();
  // Two controls are called "Cancel": the link leaves the form, while this button in the dialog
  // stays on it. The search is therefore limited to the dialog.
  await button(question, 'Cancel').click();
  await expect(lastName).toHaveValue('Half');
  await leave();
  await button(question, 'Yes, discard').click();
  await expect(page.locator('app-user-list-item').first()).toBeVisible();
  expect(readUser(cloud, user).lastName).toBe(user.lastName);
});

test("deleting a member doesn't discard the changes in the next member's form", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [deleted, edited] = findMembers(cloud, 2, isAgent);
  if (!deleted || !edited) throw new Error('Too few agents');
  await chooseAction(page, deleted, 'Edit');
  // The long delay keeps the deletion pending while the test opens and edits the next member.
  // Removing the rule later lets it finish at a chosen moment.
  const deletion = cloud.control.addRule({
    path: `${usersPath}/*`,
    method: 'DELETE',
    delayInMs: 60_000,
  });
  await button(page.locator('app-user-card'), 'More actions').click();
  await page.getByRole('menuitem', { name: 'Delete user' }).click();
  await button(page, 'Delete anyway').click();
  // The first form has no edits, so it can be left without a question even though its member is
  // still being deleted.
  await page.getByRole('link', { name: 'Cancel' }).click();
  await chooseAction(page, edited, 'Edit');
  const lastName = page.getByRole('textbox', { name: 'Last name' });
  await lastName.fill('Half');
  cloud.control.removeRules([deletion]);
  await expect(toast(page, 'has been successfully deleted')).toBeVisible();
  await page.getByRole('link', { name: 'Cancel' }).click();
  // The question shows that the form is still open and still counts as changed after the deletion
  // has finished. A reset form would have let the user leave silently.
  await expect(page.getByRole('dialog', { name: 'Discarding changes' })).toBeVisible();
  await expect(lastName).toHaveValue('Half');
});

test("leaving a member's form while it loads keeps the user on the new page", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [user] = findMembers(cloud, 1, isAgent);
  if (!user) throw new Error('There is no agent');
  // Loading the member will end in a refusal, but only when the test removes the rule. By then the
  // user has moved on to the statuses, and the late error must not navigate away from there.
  const refusal = cloud.control.addRule({
    path: `${usersPath}/*`,
    method: 'GET',
    delayInMs: 60_000,
    answer: { status: 403 },
  });
  await chooseAction(page, user, 'Edit');
  await expect(page.getByRole('heading', { name: 'Edit profile' })).toBeVisible();
  await button(page, 'Team').click();
  await page.getByRole('menuitem', { name: 'Statuses' }).click();
  const heading = page.getByRole('heading', { name: 'Statuses' });
  await expect(heading).toBeVisible();
  cloud.control.removeRules([refusal]);
  await expect(toast(page, 'due to your account permissions')).toBeVisible();
  // There is no event to wait for when nothing should happen, so a fixed pause gives a wrong
  // navigation time to show itself.
  await page.waitForTimeout(300); // Longer than it takes to open another page.
  await expect(heading).toBeVisible();
});

test('leaving the form during a save waits for the result, and a failure loses no input', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [, user] = findMembers(cloud, 2, isAgent);
  if (!user) throw new Error('Too few agents');
  await chooseAction(page, user, 'Edit');
  const lastName = page.getByRole('textbox', { name: 'Last name' });
  await lastName.fill('Marlowe');
  const question = page.getByRole('dialog', { name: 'Discarding changes' });
  // Starts a save and leaves the form while the answer is held back for two seconds. Without
  // `answer` the request is only delayed and then handled normally.
  const leaveDuringSave = async (method: string, answer?: { status: number }) => {
    // There is no slash before the star, so the same pattern serves the POST to the collection and
    // the requests for single members. Each rule applies once and doesn't affect the next step.
    const rule = { path: `${usersPath}*`, method, times: 1, delayInMs: 2000 };
    cloud.control.addRule(answer ? { ...rule, answer } : rule);
    await button(page, 'Save').click();
    await page.getByRole('link', { name: 'Cancel' }).click();
  };

  // The save first loads the member again. That fails, so nothing is saved.
  await leaveDuringSave('GET', { status: 503 });
  // The wish to leave is remembered until the save fails. Then the input is unsaved again, so the
  // page has to ask.
  await expect(question).toBeVisible();
  await button(question, 'Cancel').click();
  await expect(lastName).toHaveValue('Marlowe');
  expect(readUser(cloud, user).lastName).toBe(user.lastName);

  await leaveDuringSave('PUT');
  await expect(page.getByText('Marlowe was updated')).toBeVisible();
  await expect(page.locator('app-user-list-item').first()).toBeVisible();
  // The list is visible by now, so a missing question means that the successful save let the user
  // leave without one.
  await expect(question).toHaveCount(0);

  await page.getByRole('link', { name: 'Invite team member' }).click();
  await page.getByRole('textbox', { name: 'First & Middle name' }).fill('Ada');
  // A locator is evaluated anew at each use, so `lastName` now finds the field in the invitation
  // form.
  await lastName.fill('Late');
  await page.getByLabel('Email').fill('ada.late@cedarfinch.example');
  await leaveDuringSave('POST');
  await expect(page.getByText('User Ada Late was created!')).toBeVisible();
  // The address ends without a guid: since the user left during the save, the new member isn't
  // opened.
  await expect(page).toHaveURL(/#\/members\/view\/$/);
});

test('reloading the page asks first if the form has unsaved changes', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [, user] = findMembers(cloud, 2, isAgent);
  if (!user) throw new Error('Too few agents');
  await chooseAction(page, user, 'Edit');
  const questions: string[] = [];
  // Once a listener exists, Playwright no longer closes dialogs itself, so each one must be
  // answered here or the page would hang. Dismissing a `beforeunload` dialog means staying on the
  // page.
  page.on('dialog', (dialog) => {
    questions.push(dialog.type());
    void dialog.dismiss();
  });
  const lastName = page.getByRole('textbox', { name: 'Last name' });
  await expect(lastName).toHaveValue(user.lastName);
  await page.reload();
  await expect(lastName).toHaveValue(user.lastName);
  expect(questions).toEqual([]);

  await lastName.fill('Marlowe');
  // The reload is started from inside the page, because `page.reload()` would wait for a
  // navigation that the dismissed dialog prevents.
  await page.evaluate(() => location.reload());
  await expect.poll(() => questions).toEqual(['beforeunload']);
  await expect(lastName).toHaveValue('Marlowe');
  await clickFor(button(page, 'Save'), 'Marlowe was updated');
  await page.reload();
  // The count stays at 1: the question from before the save is the last one, because the saved
  // form has nothing left to lose.
  expect(questions).toHaveLength(1);
});

test("a new member whose creation wasn't confirmed opens like any other new member", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  await page.getByRole('link', { name: 'Invite team member' }).click();
  await page.getByRole('textbox', { name: 'First & Middle name' }).fill('Ada');
  await page.getByRole('textbox', { name: 'Last name' }).fill('Late');
  await page.getByLabel('Email').fill('Ada.Late@cedarfinch.example');
  const rule = { path: usersPath, method: 'POST', times: 1, disconnect: true };
  // With the first rule the connection breaks and the page reports an error. The second one also
  // breaks it, but the cloud carries out the creation, so the page has to find out that the member
  // exists and treat the save as a success.
  cloud.control.addRule(rule);
  await clickFor(button(page, 'Save'), 'Something went wrong');
  cloud.control.addRule({ ...rule, isCarriedOut: true });
  await clickFor(button(page, 'Save'), 'User Ada Late was created!');
  await expect(page.locator('app-user-details-card-component')).toContainText('Ada Late');
});

test('a new role appears everywhere as soon as a colleague has assigned it', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [, user] = findMembers(cloud, 2, isAgent);
  const source = cloud.scenario.roles.get('TenantAgent');
  if (!user || !source) throw new Error('Too few agents');
  const role = { ...source, id: 'night-shift', name: 'Night shift', isDefault: false };
  // The role is stored before a member refers to it. The event below reports just the changed
  // member, so the page has to get the unknown role `night-shift` for itself.
  cloud.scenario.roles.set(role.id, role);
  const changed = { ...readUser(cloud, user), roleId: role.id };
  cloud.scenario.users.set(user.guid, changed);
  cloud.scenario.events.emit('users', { updated: [changed] });
  await expect(row(page, user)).toContainText(role.name);

  await selectUser(page, user);
  await button(page, 'Roles').click();
  await expect(page.getByRole('checkbox', { name: role.name })).toBeVisible();
  await page.keyboard.press('Escape');
  await chooseAction(page, user, 'Edit');
  const choice = page.getByRole('radio', { name: role.name });
  await expect(choice).toBeChecked();
  // Being checked is not enough: in a long list of roles, the chosen one must also be scrolled
  // into view.
  await expect(choice).toBeInViewport();
});

test('an invitation offers only roles that the manager may assign', async ({
  page,
  cloud,
  logIn,
}) => {
  const source = cloud.scenario.roles.get('TenantManager');
  if (!source) throw new Error('There are no managers');
  // These managers have all of an agent's rights, but may invite only members with custom roles.
  const users = { forRoles: ['custom'], operations: ['view', 'invite', 'edit'] };
  // The rights are changed before the login, so that the manager's session starts with them.
  cloud.scenario.roles.set('TenantManager', { ...source, users });
  await logIn('TenantManager');
  await openMembers(page);
  await expect(button(page, 'Bulk invite team members')).toHaveCount(0);
  await page.getByRole('link', { name: 'Invite team member' }).click();
  const agent = page.getByRole('radio', { name: 'Agent', exact: true });
  await expect(agent).toBeDisabled();
  // The preselected role is read from the page instead of being assumed. It must turn out to be a
  // custom one, as the agent role is disabled; the text is trimmed before it is compared with the
  // role names.
  const [chosen] = await page.locator('mat-radio-button.mat-mdc-radio-checked').allTextContents();
  const role = [...cloud.scenario.roles.values()].find(({ name }) => name === chosen?.trim());
  expect(role?.isDefault).toBe(false);

  await page.getByPlaceholder('First & Middle name').fill('Una');
  await page.getByPlaceholder('Last name').fill('Brand');
  await page.getByLabel('Email').fill('una.brand@cedarfinch.example');
  // The role disappears while the form is open and without an event, so the page learns of it
  // through the failed save. It must then remove the option as well.
  cloud.scenario.roles.delete(role?.id ?? '');
  await clickFor(button(page, 'Save'), 'Role not found');
  await expect(page.getByRole('radio', { name: chosen, exact: true })).toHaveCount(0);
  // The edit rules out that Save is disabled merely because nothing has changed since the failure.
  // What is left is the missing choice of a role.
  await page.getByPlaceholder('Last name').fill('Brandt');
  await expect(button(page, 'Save')).toBeDisabled();
});

test('the form of a member shows every error, and keeps a refused address', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [, user, other] = findMembers(cloud, 3, isAgent);
  if (!user || !other) throw new Error('Too few agents');
  // Members who were invited in bulk have neither an extension nor an address.
  changeSilently(cloud, user, { extension: '', emergencyAddress: null });
  cloud.scenario.events.emit('users', { updated: [readUser(cloud, user)] });
  await chooseAction(page, user, 'Edit');
  const extension = page.getByLabel('Extension');
  await expect(extension).toHaveValue('');
  const missing = page.getByText('Extension must be between 10 and 999').last();
  // An error that was there from the start stays hidden until the user edits something. After the
  // last name has been changed, the missing extension must be shown too, although nobody touched
  // that field.
  await expect(missing).toBeHidden();
  const lastName = page.getByRole('textbox', { name: 'Last name' });
  await lastName.fill('  ');
  await expect(page.getByText('Last name required').last()).toBeVisible();
  await lastName.fill('Marlowe ');
  await expect(missing).toBeVisible();
  await extension.fill(' 778 ');
  await page.getByLabel('Email').fill(' marlowe@cedarfinch.example ');
  await openSection(page, 'Emergency address');
  await expect(page.getByText('Street Name is required')).toBeVisible();
  // Living in another country lifts the need for a street, so the member can be saved without an
  // address.
  await page.getByRole('radio', { name: 'I reside in another country' }).check();
  await clickFor(button(page, 'Save'), 'Marlowe was updated');
  // Spaces around the input are removed before saving: "Marlowe " becomes "Marlowe" and " 778 "
  // becomes "778".
  expect(readUser(cloud, user)).toMatchObject({
    lastName: 'Marlowe',
    extension: '778',
    email: 'marlowe@cedarfinch.example',
  });

  await filterByName(page, other);
  await chooseAction(page, other, 'Edit');
  await openSection(page, 'Emergency address');
  const house = page.getByLabel('Street Number');
  await expect(house).toHaveValue(other.emergencyAddress?.house_number ?? '');
  // Unlike a member without an address, this one has a valid address on record. After the refusal
  // the form must show the refused 35-75 and not fall back to the stored number.
  await house.fill('35-75');
  await button(page, 'Save').click();
  await expect(page.getByText('We were not able to update your registered')).toBeVisible();
  await expect(house).toHaveValue('35-75');
});

test('the list keeps its scroll position after an edit, and "Back" returns to it', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const list = page.locator('app-users-checkbox-selector-wide app-scrollbar .viewport');
  await list.evaluate((element) => element.scrollTo({ top: 1000 }));
  const position = () => list.evaluate((element) => element.scrollTop);
  await expect.poll(position).toBe(1000);
  await page.locator('app-user-list-item').nth(4).hover();
  // The position is read again after hovering, because Playwright may scroll the row into view and
  // so move the list away from 1000.
  const place = await position();
  // The list may still be rendering rows above, so `nth(4)` could be another row now.
  await button(page.locator('app-user-list-item:hover'), 'Edit').click();
  const lastName = page.getByRole('textbox', { name: 'Last name' });
  await lastName.fill('Half');
  const question = page.getByRole('dialog', { name: 'Discarding changes' });
  // Going back is started inside the page, as the form holds the navigation up with its question
  // and `page.goBack()` might wait for it in vain.
  const goBack = async () => {
    await page.evaluate(() => history.back());
    await expect(question).toBeVisible();
  };
  await goBack();
  await button(question, 'Cancel').click();
  await expect(question).toHaveCount(0);
  await expect(lastName).toHaveValue('Half');
  // A second attempt shows that the cancelled one left the history intact, so that going back
  // still leads to the list.
  await goBack();
  await button(question, 'Yes, discard').click();
  await expect(page).toHaveURL(/#\/members\/view\/$/);
  await expect.poll(position).toBe(place);

  const [, user] = findMembers(cloud, 2, isAgent);
  if (!user) throw new Error('Too few agents');
  await filterByName(page, user);
  await row(page, user).getByText(nameOf(user)).click();
  const card = page.locator('app-user-details-card-component');
  await expect(card).toContainText(nameOf(user));
  const address = page.url();
  await chooseAction(page, user, 'Delete');
  await clickFor(button(page, 'Delete anyway'), 'has been successfully deleted');
  await expect(page).toHaveURL(/#\/members\/view\/$/);
  await page.goto(address);
  // The new address differs from the old one only after the `#`, so `goto` doesn't load the
  // document again. The reload makes the page start from the address of a deleted member, which
  // must lead to the plain list.
  await page.reload();
  await expect(page).toHaveURL(/#\/members\/view\/$/);
  await expect(card).toHaveCount(0);
});

test('a click on a member shows the details, even if the dial pad covered them', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [other, user] = findMembers(cloud, 2, isAgent);
  if (!user || !other) throw new Error('Too few members');
  const open = (member: User) => row(page, member).getByText(nameOf(member)).click();
  const card = page.locator('app-user-details-card-component');
  // The second click of a double click hits a member who is already open, and must not close the
  // details again.
  await row(page, user).getByText(nameOf(user)).dblclick();
  await expect(card).toContainText(nameOf(user));
  const coverCard = async () => {
    await button(page, 'Dial pad').click();
    await expect(card).toBeHidden();
  };
  await coverCard();
  await open(user); // This member is already selected.
  await expect(card).toContainText(nameOf(user));
  await coverCard();
  await filterByName(page, other);
  await open(other);
  await expect(card).toContainText(nameOf(other));
});

test('Escape closes the menu that assigns numbers to selected members', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openMembers(page);
  const [user] = findMembers(cloud, 1, isAgent);
  if (!user) throw new Error('There is no agent');
  await filterByName(page, user);
  await selectUser(page, user);
  await button(page, 'Assign BN').click();
  const menu = page.getByRole('dialog', { name: 'Assign business numbers' });
  await expect(menu).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(menu).toHaveCount(0);
});

test('the menu that unassigns numbers ignores a late response for a deselected member', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const [deselected, selected] = findMembers(cloud, 2, isAgent);
  if (!deselected || !selected) throw new Error('Too few agents');
  // Each member gets a single number of their own, so the menu's text reveals whose data it shows:
  // "Service hotline" for the deselected member, "Maintenance plans" for the selected one.
  const allow = (number: string) => ({ access: { all: false, calls: [number], messages: [] } });
  changeSilently(cloud, deselected, allow('+18005550142'));
  changeSilently(cloud, selected, allow('+15125550177'));
  await openMembers(page);
  const path = `${usersPath}/operation/getAccessSettings`;
  // The delay applies to the first request alone, so the request for the second member overtakes
  // it.
  const delay = cloud.control.addRule({ path, times: 1, delayInMs: 60_000 });
  // The wait is set up before the click that sends the request, and is awaited much later. Set up
  // afterwards, it could miss the request.
  const lateRequest = page.waitForRequest(`**${path}`);
  await selectUser(page, deselected);
  await button(page, 'Unassign BN').click();
  const menu = page.getByRole('dialog', { name: 'Unassign business numbers' });
  await expect(menu).toBeVisible();
  await page.keyboard.press('Escape');
  await selectUser(page, selected);
  await page.getByRole('checkbox', { name: `Select ${nameOf(deselected)}` }).uncheck();
  await button(page, 'Unassign BN').click();
  await expect(menu).toContainText('Maintenance plans');
  cloud.control.removeRules([delay]);
  // Waits until the late response has fully arrived. `response()` gives null if the request
  // failed, hence the optional call.
  await (await (await lateRequest).response())?.finished();
  await page.waitForTimeout(300); // Longer than the page takes to show a response.
  await expect(menu).toContainText('Maintenance plans');
  await expect(menu).not.toContainText('Service hotline');
});

test('a member with a legacy role shows a new role at once', async ({ page, cloud, logIn }) => {
  await logIn();
  await openMembers(page);
  // `findMembers` can't be used here, since it leaves out members with a legacy role.
  const legacy = [...cloud.scenario.users.values()].find(
    ({ isLegacy, isDeleted }) => isLegacy && !isDeleted,
  );
  if (!legacy) throw new Error('Everybody has a role of today');
  await filterByName(page, legacy);
  await expect(row(page, legacy)).toContainText('Legacy');
  const changed = { ...legacy, isLegacy: false, roleId: 'TenantManager' };
  cloud.scenario.users.set(legacy.guid, changed);
  cloud.scenario.events.emit('users', { updated: [changed] });
  await expect(row(page, legacy)).toContainText('Manager');
  await expect(row(page, legacy).locator('app-supervisor-badge')).toBeVisible();
});
