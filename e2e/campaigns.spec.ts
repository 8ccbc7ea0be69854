/*
 * Drives the dialer's campaign pages in a browser and checks what the user sees against what the
 * cloud holds. The hook before each test logs in and opens the dialer. From there, tests work in
 * the table or open a campaign's editor by its address. The tests share the page and the cloud:
 * they act on the page like a user, and use `cloud.scenario` and `cloud.control` to play the
 * colleague, disturb requests or read the result. Where a test inspects a saved campaign, it first
 * waits for the table row, which shows that the save has ended.
 */
import { type Locator, type Page } from '@playwright/test';
import { randomUUID } from 'node:crypto';
import { type Cloud } from '../dev/cloud/index.ts';
import { answerDialog, readDownload, toast } from './controls.ts';
import { expect, test } from './page.ts';
import { press, waitForLine } from './softphone.ts';

/**
 * Takes the type of the map's values, so the tests follow the cloud's own campaign type without
 * naming it. If `campaigns` stopped being a map with string keys, the type would become `never`
 * and the tests would no longer compile.
 */
type Campaign =
  Cloud['scenario']['dialer']['campaigns'] extends Map<string, infer Value> ? Value : never;

/**
 * Spreads the map into a new array in insertion order. A length read from it is a snapshot that
 * later changes don't touch, but the elements are the stored campaigns themselves, not copies.
 */
const campaignsOf = ({ scenario }: Cloud): Campaign[] => [...scenario.dialer.campaigns.values()];
/**
 * Looks up the current name, so after a rename the caller must pass the new one. Throwing on an
 * unknown name makes a test fail here, and not later with a confusing `undefined`.
 */
const findByName = (cloud: Cloud, name: string): Campaign => {
  const campaign = campaignsOf(cloud).find(({ uniqueName }) => uniqueName === name);
  if (!campaign) throw new Error(`There is no campaign ${name}`);
  return campaign;
};
/** Returns the campaigns that the page has saved, oldest first. */
const savesOf = ({ control }: Cloud): Campaign[] =>
  control
    .requests('/v4/autodialer/campaigns/*')
    .filter(({ method, path }) => method === 'PUT' && !path.endsWith('/state'))
    .map(({ body }) => body as Campaign);

/**
 * The address differs from the other pages only after the `#`, so calling this from within the
 * application doesn't load the document again. Tests that need a fresh start call `page.reload()`
 * afterwards or visit `about:blank` first.
 */
const openEditor = async (page: Page, cloud: Cloud, id: string): Promise<void> => {
  await page.goto(`${cloud.address}/ContactCenter/#/dialer/campaigns/${id}`);
};
const stepper = (page: Page): Locator => page.locator('app-campaign-editor-stepper');
/**
 * Searches only inside the stepper and for the exact title, because a step's title could also be
 * part of another button's name.
 */
const openStep = (page: Page, title: string): Promise<void> =>
  stepper(page).getByRole('button', { name: title, exact: true }).click();
const nameField = (page: Page): Locator => page.getByLabel('Campaign name');
/**
 * `fill` replaces the whole value, so this serves both for naming a new campaign and for renaming
 * an existing one.
 */
const enterName = async (page: Page, name: string): Promise<void> => {
  await nameField(page).click();
  await nameField(page).fill(name);
};
/**
 * Without `exact`, Playwright would accept any button whose name contains "save" in any case.
 */
const saveButton = (page: Page): Locator => page.getByRole('button', { name: 'Save', exact: true });
/**
 * Matches a part of the row's accessible name, which includes the text of its cells, so the
 * campaign name is enough. The locator is evaluated anew at each use and therefore survives
 * re-rendering. After a rename, it needs the new name.
 */
const rowOf = (page: Page, name: string): Locator => page.getByRole('row', { name });

/**
 * The campaign that many tests start from. They rely on it being in the state `Ready`, and some
 * also use its name as one that is already taken or as a sign that the table has loaded.
 */
const readyName = 'New homeowners in Round Rock';

// The table renders only visible rows, and these tests need all of them.
test.use({ viewport: { width: 1280, height: 1000 } });
test.beforeEach(async ({ page, cloud, logIn }) => {
  await logIn();
  await page.goto(`${cloud.address}/ContactCenter/#/dialer`);
});

test('a manager creates a campaign, runs it, pauses it and resumes it', async ({ page }) => {
  await page.getByRole('button', { name: 'Create campaign' }).click();
  await enterName(page, 'Spring offer');
  // The editor asks for at least one business number, one agent and a record list. The test
  // provides all three, because the campaign has to run after the save.
  await page.getByRole('checkbox', { name: 'Business numbers' }).click();
  await openStep(page, 'Dialer settings');
  await page.getByRole('radio', { name: 'Progressive' }).check();
  await openStep(page, 'Agent list');
  await page.locator('app-user-option').first().getByRole('checkbox').check();
  await openStep(page, 'Record list');
  await page.locator('app-record-lists').getByRole('radio').nth(1).check();
  await saveButton(page).click();

  const row = rowOf(page, 'Spring offer');
  // Each click waits until its button exists and is enabled. "Pause" can thus only be clicked once
  // the campaign runs, and "Resume" once it is paused, so the chain needs no checks in between.
  await row.getByRole('button', { name: 'Run' }).click();
  await row.getByRole('button', { name: 'Pause' }).click();
  await row.getByRole('button', { name: 'Resume' }).click();
  await expect(row).toContainText('Running');
});

test('a double click pauses a campaign only once, and a click while the rows move does nothing', async ({
  page,
  cloud,
}) => {
  const running = campaignsOf(cloud).find(({ state }) => state === 'Running');
  if (!running) throw new Error('No campaign runs');
  const row = rowOf(page, running.uniqueName);
  const pause = row.getByRole('button', { name: 'Pause' });
  // Hovering scrolls the button into view. The raw mouse calls below don't scroll, so the position
  // has to be measured after this.
  await pause.hover();
  const box = await pause.boundingBox();
  if (!box) throw new Error('The button is gone');
  // The centre of the button: a box at x = 100 with a width of 40 gives 120. The numbers stay
  // fixed when the rows move, which a locator would not do.
  const place = [box.x + box.width / 2, box.y + box.height / 2] as const;
  // A function, because the requests must be read at the end, after the clicks have been made.
  const commands = () =>
    cloud.control.requests('/v4/autodialer/campaigns/*/state').map(({ body }) => body);
  // Clicks by coordinates, so the second click hits whatever the first one has put there. The
  // delay holds the mouse button for 100 ms per click, which gives the page time to react between
  // the two.
  await page.mouse.dblclick(...place, { delay: 100 });
  await expect(row).toContainText('Paused');
  // Resuming sends the operation `Run`, which is the second command expected at the end. Waiting
  // for "Pause" to return ensures that the row has settled before the table changes.
  await row.getByRole('button', { name: 'Resume' }).click();
  await expect(pause).toBeVisible();

  // The copy keeps the state `Running` but gets its own ID and name, so the cloud treats it as a
  // separate campaign and the table gains a row.
  const made = { ...running, campaignId: randomUUID(), uniqueName: 'Brand new' };
  const created = new Date().toISOString();
  cloud.scenario.dialer.campaigns.set(made.campaignId, { ...made, created });
  // The page reloads the list when its window gets the focus. The synthetic event triggers this
  // without leaving the page.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  // `waitForFunction` checks every frame, so the click follows directly after the rows have moved.
  await page.waitForFunction(() => document.body.textContent.includes('Brand new'));
  // Clicks the place where "Pause" was before the rows moved. A user who aimed at the old row must
  // not pause a different campaign.
  await page.mouse.click(...place);
  // The absence of a request can't be awaited. Without this pause, the check could run before a
  // wrongly sent command had arrived.
  await page.waitForTimeout(500);
  // `Pause` comes from the double click and `Run` from "Resume". A second command from the double
  // click, or one from the last click, would make the list longer than two.
  expect(commands()).toEqual([{ operation: 'Pause' }, { operation: 'Run' }]);
});

test('cancelling a new campaign deletes it', async ({ page, cloud }) => {
  await expect(rowOf(page, readyName)).toBeVisible();
  const count = campaignsOf(cloud).length;
  await page.getByRole('button', { name: 'Create campaign' }).click();
  await enterName(page, 'Never mind');
  // The campaign exists in the cloud before it is first saved, which is why "Cancel" has to delete
  // it. The check doesn't poll, so it relies on the name field appearing only after the campaign
  // has been created.
  expect(campaignsOf(cloud)).toHaveLength(count + 1);
  // The second click of the double click must not cause an error, for example by deleting the
  // campaign again. The check for toasts at the end covers this.
  await page.getByRole('button', { name: 'Cancel' }).last().dblclick();
  await expect(rowOf(page, readyName)).toBeVisible();
  // Polls because the table may be back before the cloud has processed the deletion.
  await expect.poll(() => campaignsOf(cloud).length).toBe(count);
  await expect(toast(page)).toHaveCount(0);
});

test.describe('with a second manager', () => {
  // The second manager's page. It is set again for each test, after the outer hook has logged in
  // the first user, so both pages work on the same cloud.
  let colleague: Page;
  test.beforeEach(async ({ openAs }) => {
    ({ page: colleague } = await openAs('TenantManager'));
  });
  const openCampaigns = (cloud: Cloud) =>
    colleague.goto(`${cloud.address}/ContactCenter/#/dialer/campaigns`);
  // Returns the ID of the new campaign by comparing the keys before and after: if {a, b} becomes
  // {a, b, c}, the result is c. The names can't tell them apart reliably, because a colleague may
  // use the same one.
  const create = async (page: Page, cloud: Cloud): Promise<string> => {
    const known = new Set(cloud.scenario.dialer.campaigns.keys());
    await page.getByRole('button', { name: 'Create campaign' }).click();
    await enterName(page, 'Spring offer');
    const id = [...cloud.scenario.dialer.campaigns.keys()].find((key) => !known.has(key));
    if (!id) throw new Error('No campaign was created');
    return id;
  };

  test('neither "Cancel" nor "Delete" deletes a campaign that a colleague has started', async ({
    page,
    cloud,
  }) => {
    const id = await create(page, cloud);
    await openEditor(colleague, cloud, id);
    // The new name lets the test find the colleague's version in both tables, while the first
    // manager's editor still holds "Spring offer".
    await enterName(colleague, 'Summer offer');
    await colleague.getByRole('checkbox', { name: 'Business numbers' }).click();
    await openStep(colleague, 'Agent list');
    await colleague.locator('app-user-option').first().getByRole('checkbox').check();
    await openStep(colleague, 'Record list');
    await colleague.locator('app-record-lists').getByRole('radio').nth(1).check();
    await saveButton(colleague).click();
    await rowOf(colleague, 'Summer offer').getByRole('button', { name: 'Run' }).click();
    // For the first manager this is still a new campaign, which "Cancel" would normally delete.
    // Since it has been started, it must stay, and without an error message.
    await page.getByRole('button', { name: 'Cancel' }).last().click();
    // While a campaign is being prepared, the page reloads the list by itself.
    await expect(rowOf(page, 'Summer offer')).toContainText('Running');
    await expect(toast(page)).toHaveCount(0);

    const row = rowOf(page, readyName);
    await expect(row).toContainText('Ready');
    await rowOf(colleague, readyName).getByRole('button', { name: 'Run' }).click();
    // Waits until the start has taken effect. Otherwise the deletion below could reach the cloud
    // first and succeed.
    await expect(rowOf(colleague, readyName)).not.toContainText('Ready');
    await row.getByRole('button', { name: 'More actions' }).click();
    await page.getByRole('menuitem', { name: 'Delete' }).click();
    await answerDialog(page, 'Delete');
    await expect(toast(page)).toContainText('has just been started');
    // Accepts both states, because the preparation may or may not have ended by now.
    await expect(row).toContainText(/Preparing|Running/);
    // `findByName` throws if the campaign is gone, so this covers the refused "Delete". The next
    // line covers "Cancel", by ID because that campaign has been renamed.
    expect(findByName(cloud, readyName)).toBeTruthy();
    expect(cloud.scenario.dialer.campaigns.has(id)).toBe(true);
  });

  test('saving a new campaign works even if a colleague has deleted it in the meantime', async ({
    page,
    cloud,
  }) => {
    const id = await create(page, cloud);
    // The description marks the user's input. If it shows up in the table at the end, the input
    // has survived the colleague's deletion.
    await page.getByLabel('Description').fill('Ask for the model');
    await openCampaigns(cloud);
    // Counts the new campaign too. With 10 campaigns, the deletion leaves 9 and the save must
    // bring back 10. A double click that created two would give 11.
    const count = campaignsOf(cloud).length;
    const unfinished = colleague.getByRole('row').filter({ hasText: 'Incomplete' });
    // The page may first show an outdated list without the new campaign.
    await expect(unfinished).toHaveCount(3);
    // Assumes that the new campaign is the first of the three incomplete ones. The poll for its ID
    // below fails if another one was deleted.
    await unfinished.first().getByRole('button', { name: 'More actions' }).click();
    await colleague.getByRole('menuitem', { name: 'Delete' }).click();
    await answerDialog(colleague, 'Delete');
    await expect.poll(() => cloud.scenario.dialer.campaigns.has(id)).toBe(false);

    // The first save is refused because the name is taken.
    await enterName(page, readyName);
    await saveButton(page).click();
    await expect(toast(page)).toHaveText(/Another campaign is called/);
    await enterName(page, 'Spring offer');
    await saveButton(page).dblclick();
    await expect(rowOf(page, 'Spring offer')).toContainText('Ask for the model');
    expect(campaignsOf(cloud)).toHaveLength(count);
    // Going back returns to the editor. It must show the saved campaign, even though the one that
    // was first created has been deleted.
    await page.goBack();
    await expect(nameField(page)).toHaveValue('Spring offer');
  });
});

// Each case fills in `fields` by label, switches to `other` and back, and compares the saved
// settings with `expected`. The retry period is entered in minutes but saved in seconds, so 45
// becomes 45 × 60 = 2700. The number of attempts is limited to 20, so the 25 in the progressive
// case is saved as 20.
for (const { mode, fields, other, expected } of [
  {
    mode: 'Preview',
    fields: {
      'Preview time': 40,
      'Wrap-up time': 50,
      'Max ring time': 30,
      'Default retry period': 45,
      'Max att-s per record': 5,
    },
    other: 'Predictive',
    expected: {
      previewDialingSettings: {
        previewTimeSecs: 40,
        wrapUpTimeSecs: 50,
        maxRingTimeSecs: 30,
        defaultRetryPeriodSecs: 2700,
        maxAttemptsPerRecord: 5,
      },
    },
  },
  {
    mode: 'Progressive',
    fields: {
      'Ringing agent time': 45,
      'Wrap-up time': 50,
      'Max ring time': 30,
      'Default retry period': 45,
      'Max att-s per record': 25,
    },
    other: 'Preview',
    expected: {
      progressiveDialingSettings: {
        ringingAgentTimeSecs: 45,
        wrapUpTimeSecs: 50,
        maxRingTimeSecs: 30,
        defaultRetryPeriodSecs: 2700,
        maxAttemptsPerRecord: 20,
      },
    },
  },
  {
    mode: 'Predictive',
    fields: {
      'Ringing agent time': 45,
      'Wrap-up time': 50,
      'Max ring time': 30,
      'Default retry period': 45,
      'Max att-s per record': 5,
      'Abandon rate': 9,
    },
    other: 'Progressive',
    expected: {
      predictiveDialingSettings: {
        ringingAgentTimeSecs: 45,
        wrapUpTimeSecs: 50,
        maxRingTimeSecs: 30,
        defaultRetryPeriodSecs: 2700,
        maxAttemptsPerRecord: 5,
        abandonRate: 9,
      },
    },
  },
]) {
  test(`${mode}: every setting is saved as shown, also after switching to another mode and back`, async ({
    page,
    cloud,
  }) => {
    await openEditor(page, cloud, findByName(cloud, readyName).campaignId);
    await openStep(page, 'Dialer settings');
    await page.getByRole('radio', { name: mode }).check();
    const autoAnswer = page.getByRole('switch', { name: 'Auto answer' });
    // With the switch off, the saved settings must not contain an answer time, which the end of
    // the test checks. The preview mode is left out here and there.
    if (mode !== 'Preview') await autoAnswer.setChecked(false);
    for (const [label, value] of Object.entries(fields)) {
      await page.locator('app-dialing-field').getByLabel(label).fill(String(value));
    }
    // The mouse wheel must not change the field, and Escape must undo the edit.
    const attempts = page.getByLabel('Max att-s per record');
    // A number field reacts to the mouse wheel only while it has the focus, so the click is needed
    // to make the test meaningful.
    await attempts.click();
    await page.mouse.wheel(0, 200);
    const wrapUp = page.getByLabel('Wrap-up time');
    // Escape must bring back the 50 entered above. If the 7 stayed, the loop below would find it
    // after the change of modes.
    await wrapUp.fill('7');
    await wrapUp.press('Escape');
    // "Wrap-up time" still has the focus when the mode changes.
    await page.getByRole('radio', { name: other }).check();
    await page.getByRole('radio', { name: mode }).check();
    for (const [label, value] of Object.entries(fields)) {
      // The field itself shows the limited value: 25 appears as 20, while 5 stays 5. The user thus
      // sees what will be saved.
      const shown = label === 'Max att-s per record' ? Math.min(value, 20) : value;
      const field = page.locator('app-dialing-field').getByLabel(label);
      await expect(field).toHaveValue(String(shown));
    }
    await saveButton(page).click();
    await expect(rowOf(page, readyName)).toBeVisible();
    // `savesOf` lists the oldest save first, and the visible row shows that it has been completed.
    const [saved] = savesOf(cloud);
    expect(saved).toMatchObject({ campaignMode: mode, dialerSettings: expected });
    if (mode === 'Preview') return;
    // Finds the block by its content, because its key depends on the mode. The check above has
    // already proved that a block with this setting exists.
    const block = Object.values(saved?.dialerSettings ?? {}).find(
      (settings) => typeof settings === 'object' && 'ringingAgentTimeSecs' in settings,
    );
    expect(block).not.toHaveProperty('autoAnswerTimeSecs');
  });
}

test('settings that exist only for automatic dialing are saved too', async ({ page, cloud }) => {
  await openEditor(page, cloud, findByName(cloud, readyName).campaignId);
  await openStep(page, 'Dialer settings');
  await page.getByRole('radio', { name: 'Predictive' }).check();
  const autoAnswer = page.getByRole('switch', { name: 'Auto answer' });
  await autoAnswer.click();
  // The switch only changes once the campaign has been updated.
  await expect(autoAnswer).toBeChecked();
  await page.getByLabel('Timeout').fill('4');
  // Replaces the automatic dialing rate with a fixed rate of 5, which is saved as
  // `fixedDialingRate`. The abandon rate then no longer applies, so its field is disabled.
  await page.getByRole('button', { name: 'Auto', exact: true }).click();
  await page.getByRole('menuitem', { name: '5', exact: true }).click();
  await expect(page.getByLabel('Abandon rate')).toBeDisabled();
  const detection = page.getByRole('switch', { name: 'Answering machine detection' });
  // Reads the initial state, so the test works whichever way the campaign starts: if detection was
  // on, the save must turn it off, and the other way round.
  const isDetected = await detection.isChecked();
  await detection.click();
  await saveButton(page).click();
  await expect(rowOf(page, readyName)).toBeVisible();
  expect(savesOf(cloud)[0]?.dialerSettings).toMatchObject({
    answeringMachineDetection: !isDetected,
    predictiveDialingSettings: { autoAnswerTimeSecs: 4, fixedDialingRate: 5 },
  });
});

test('the user loses no input when a save is refused, interrupted or slow', async ({
  page,
  cloud,
}) => {
  const { campaignId } = findByName(cloud, readyName);
  await openEditor(page, cloud, campaignId);
  await page.getByLabel('Description').fill('Ask for the model');
  // This name belongs to another campaign, so the cloud refuses the save. Both inputs must remain,
  // not only the one that caused the refusal.
  await enterName(page, 'Spring AC tune-up');
  await saveButton(page).click();
  await expect(toast(page)).toHaveText(/Another campaign is called/);
  await expect(nameField(page)).toHaveValue('Spring AC tune-up');
  await expect(page.getByLabel('Description')).toHaveValue('Ask for the model');

  await enterName(page, 'Heat pumps');
  const path = `/v4/autodialer/campaigns/${campaignId}`;
  // Without `times`, the rule cuts every matching save until it is removed, so a repeated attempt
  // would fail as well. The user must still see just one message.
  const cut = cloud.control.addRule({ path, method: 'PUT', disconnect: true });
  await saveButton(page).click();
  await expect(toast(page).filter({ hasText: 'Something went wrong' })).toHaveCount(1);
  await expect(nameField(page)).toHaveValue('Heat pumps');
  cloud.control.removeRules([cut]);

  // Delays one save by 5 seconds but lets it succeed. It must end like a quick one: the editor
  // closes and the table shows the name and the description.
  cloud.control.addRule({ path, method: 'PUT', times: 1, delayInMs: 5000 });
  await saveButton(page).click();
  await expect(saveButton(page)).toBeHidden();
  await expect(rowOf(page, 'Heat pumps')).toContainText('Ask for the model');
});

test("a save keeps a colleague's changes, even if the colleague has started the campaign", async ({
  page,
  cloud,
}) => {
  // Takes the settings before the colleague's change, so that they can serve as the expected
  // values below.
  const { campaignId, generalSettings } = findByName(cloud, readyName);
  await openEditor(page, cloud, campaignId);
  await page.getByLabel('Description').fill('Ask for the model');
  // The colleague changes the name and one general setting while the editor is open. The user has
  // changed only the description, so the save must not write back the old name or the old setting.
  const change = { uniqueName: 'Renamed by Bob', generalSettings: { localPresence: false } };
  cloud.control.changeCampaign({ id: campaignId, change });
  await saveButton(page).click();
  const row = rowOf(page, 'Renamed by Bob');
  await expect(row).toContainText('Ask for the model');
  // `localPresence` comes from the colleague, and the business numbers are those from before. This
  // shows that neither the change nor the save replaced the settings as a whole.
  expect(findByName(cloud, 'Renamed by Bob').generalSettings).toMatchObject({
    localPresence: false,
    businessNumbers: generalSettings.businessNumbers,
  });

  await openEditor(page, cloud, campaignId);
  await page.getByLabel('Description').fill('Ask for the year');
  await openStep(page, 'Dialer settings');
  await page.getByRole('radio', { name: 'Predictive' }).check();
  // The campaign starts after the user has chosen another mode. The save must keep the
  // description, which can still be changed, but drop the mode, which can't, and tell the user
  // about it.
  cloud.control.changeCampaign({ id: campaignId, change: { state: 'Running' } });
  await saveButton(page).click();
  await expect(toast(page)).toContainText('started while you were editing it');
  await expect(row).toContainText('Ask for the year');
  await expect(row).toContainText('Running');
  expect(findByName(cloud, 'Renamed by Bob').campaignMode).not.toBe('Predictive');
});

test('a record list that a colleague has deleted is not saved with the campaign', async ({
  page,
  cloud,
}) => {
  const { campaignId } = findByName(cloud, readyName);
  const { recordLists } = cloud.scenario.dialer;
  // Marks the list as deleted instead of removing it from the map, so its entry can still be found
  // by ID. An unknown name changes nothing.
  const deleteList = (listName: string) => {
    const list = [...recordLists.values()].find(({ name }) => name === listName);
    if (list) recordLists.set(list.id, { ...list, isDeleted: true });
  };
  const choose = (listName: string) =>
    page.locator('app-record-lists').getByRole('radio', { name: listName }).check();
  await openEditor(page, cloud, campaignId);
  await page.getByLabel('Description').fill('Ask for the model');
  await openStep(page, 'Record list');
  // The list is chosen before it is deleted, so the editor holds a choice that is no longer valid
  // when the user saves.
  await choose('Heaters of 2019');
  deleteList('Heaters of 2019');
  await saveButton(page).click();
  await expect(toast(page).filter({ hasText: 'Heaters of 2019 no longer exists' })).toBeVisible();
  await expect(stepper(page)).toContainText('Select or create a new record list');
  // The page must notice the deletion before it sends the campaign. A request that the cloud
  // refused would also be in this list.
  expect(savesOf(cloud)).toEqual([]);

  await choose('Plans ending soon');
  await saveButton(page).click();
  await expect(rowOf(page, readyName)).toContainText('Ask for the model');

  // When a record list is deleted, the service also removes the list from all campaigns.
  await openEditor(page, cloud, campaignId);
  await page.getByLabel('Description').fill('Ask for the year');
  cloud.control.changeCampaign({ id: campaignId, change: { recordLists: [] } });
  // Here the user didn't touch the record list, so the save isn't stopped as above. It goes
  // through without a list, and the toast explains what has happened.
  await saveButton(page).click();
  await expect(toast(page).filter({ hasText: 'record list was removed' })).toBeVisible();
  await expect(rowOf(page, readyName)).toContainText('Ask for the year');
});

test("a campaign that a colleague has deleted can't be saved, but the user's input stays", async ({
  page,
  cloud,
}) => {
  const { campaignId } = findByName(cloud, readyName);
  await openEditor(page, cloud, campaignId);
  await enterName(page, 'Heat pumps');
  // Deletes the campaign behind the page's back, so the editor learns of it only when the user
  // saves.
  cloud.scenario.dialer.campaigns.delete(campaignId);
  await saveButton(page).click();
  await expect(toast(page)).toContainText('no longer exists');
  await expect(nameField(page)).toHaveValue('Heat pumps');
  expect(savesOf(cloud)).toEqual([]);
  await page.getByRole('button', { name: 'Cancel' }).last().click();
  // Waits for another row first. In a table that hasn't loaded yet, the next check would pass
  // without proving anything.
  await expect(rowOf(page, 'Maintenance plan renewals')).toBeVisible();
  await expect(rowOf(page, readyName)).toHaveCount(0);
});

test('a command without a response shows its real result, and an error appears on any page', async ({
  page,
  cloud,
}) => {
  const { campaignId } = findByName(cloud, readyName);
  const row = rowOf(page, readyName);
  const failure = toast(page).filter({ hasText: 'Something went wrong' });
  const path = `/v4/autodialer/campaigns/${campaignId}`;
  // The service starts the campaign, but the response and the next two reloads fail.
  cloud.control.addRule({ path, method: 'GET', disconnect: true, times: 2 });
  await row.getByRole('button', { name: 'Run' }).click();
  // Allows more time than usual, because the page has to get past the failed reloads before it can
  // learn the real state.
  await expect(row).toContainText('Running', { timeout: 20_000 });
  await expect(failure).toHaveCount(0);

  // The rule has no limit, so repeated commands fail too. The 2 seconds leave time to open another
  // page before the connection is cut.
  cloud.control.addRule({ path: `${path}/state`, delayInMs: 2000, disconnect: true });
  await row.getByRole('button', { name: 'Pause' }).click();
  // Only the part after the `#` changes, so the application keeps running and can still report the
  // failure of the command from the previous page.
  await page.goto(`${cloud.address}/ContactCenter/#/statuses`);
  await expect(failure).toHaveCount(1);
});

test("an editor that was opened by a link saves only the user's changes", async ({
  page,
  cloud,
}) => {
  const first = findByName(cloud, readyName);
  // Copies the settings, because the save below may change the stored campaign, and the checks
  // need the values from before.
  const { dialerSettings, generalSettings } = structuredClone(first);
  // Slows down the dispositions, so the user can already type while the editor may still be
  // waiting for them.
  cloud.control.addRule({ path: '/v4/autodialer/dispositions/*', delayInMs: 3000, times: 3 });
  await openEditor(page, cloud, first.campaignId);
  // Loads the application directly at the editor's address, as a link would. Without this, it
  // would still have the data of the table.
  await page.reload();
  await enterName(page, 'Renamed');

  // Opening another campaign discards the input.
  const second = findByName(cloud, 'Unpaid invoices, March');
  await openEditor(page, cloud, second.campaignId);
  await expect(nameField(page)).toHaveValue(second.uniqueName);
  // A disabled button shows that the input for the first campaign wasn't carried over to the
  // second.
  await expect(saveButton(page)).toBeDisabled();

  await openEditor(page, cloud, first.campaignId);
  await expect(nameField(page)).toHaveValue(readyName);
  await enterName(page, 'Renamed');
  await saveButton(page).click();
  await expect(rowOf(page, 'Renamed')).toBeVisible();
  const [saved] = savesOf(cloud);
  // The user has changed only the name, so the numbers and the business hours must be saved as
  // they were.
  expect(saved?.generalSettings).toMatchObject({
    businessNumbers: generalSettings.businessNumbers,
    businessHours: generalSettings.businessHours,
  });
  const agentResults = dialerSettings?.agentDispositionAssignments ?? [];
  // An editor that saved before it had the dispositions could lose assignments. Comparing the
  // counts reveals this.
  expect(saved?.dialerSettings?.agentDispositionAssignments).toHaveLength(agentResults.length);
});

test('the table reloads when the user returns, and keeps its scroll position', async ({
  page,
  cloud,
}) => {
  // The low window makes the table scrollable. With the usual height, there might be no scroll
  // position to keep.
  await page.setViewportSize({ width: 1280, height: 600 });
  const name = 'Heat pump rebate';
  const row = rowOf(page, name);
  const comeBack = () => page.evaluate(() => window.dispatchEvent(new Event('focus')));
  const viewport = page.locator('app-campaigns-list .viewport');
  // An empty table can't be scrolled, so the rows must be there before the position is set.
  await expect(page.getByRole('cell').first()).toBeVisible();
  await viewport.evaluate((element) => element.scrollTo(0, 70));
  const { campaignId } = findByName(cloud, name);
  const other = findByName(cloud, 'Maintenance plan renewals');

  // Cuts the next reload of the list once. A failed reload in the background must neither stop
  // later ones nor show a toast.
  cloud.control.addRule({ path: '/v4/autodialer/campaigns', times: 1, disconnect: true });
  await comeBack();
  cloud.control.changeCampaign({ id: campaignId, change: { state: 'Completed' } });
  // Repeats the focus event until the change appears, because one event may fall into the failed
  // reload. The short inner timeout leaves room for further attempts.
  await expect(async () => {
    await comeBack();
    await expect(row).toContainText('Completed', { timeout: 1500 });
  }).toPass();
  await expect(toast(page)).toHaveCount(0);
  cloud.control.changeCampaign({ id: campaignId, change: { state: 'Ready' } });
  await comeBack();
  await expect(row).toContainText('Ready');

  // Uses the keyboard, because a mouse click on the re-rendered row could scroll the table.
  await row.getByRole('button', { name: 'More actions' }).press('Enter');
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await expect(nameField(page)).toHaveValue(name);
  // Changes the list while the editor is open. On return, the table must both show the current
  // rows and be at the old position of 70 pixels.
  cloud.scenario.dialer.campaigns.delete(other.campaignId);
  await page.getByRole('button', { name: 'Cancel' }).last().click();
  await expect(row).toBeVisible();
  await expect.poll(() => viewport.evaluate(({ scrollTop }) => scrollTop)).toBe(70);
  await expect(rowOf(page, other.uniqueName)).toHaveCount(0);
});

test('a user can edit a campaign that a colleague has just created', async ({ page, cloud }) => {
  // Ensures that the list has been loaded without the new campaign, so the editor can't simply
  // take it from there.
  await expect(rowOf(page, readyName)).toBeVisible();
  // A deep copy, so that saving the new campaign can't alter nested settings of the original.
  const made = { ...structuredClone(findByName(cloud, readyName)), campaignId: randomUUID() };
  cloud.scenario.dialer.campaigns.set(made.campaignId, { ...made, uniqueName: 'Gutter cleaning' });
  await openEditor(page, cloud, made.campaignId);
  await page.getByLabel('Description').fill('Before the autumn');
  await saveButton(page).click();
  await expect(rowOf(page, 'Gutter cleaning')).toContainText('Before the autumn');
});

test("a user who may only view campaigns sees the table but can't open the editor", async ({
  page,
  cloud,
}) => {
  const { campaignId } = findByName(cloud, readyName);
  const manager = cloud.scenario.roles.get('TenantManager');
  if (!manager) throw new Error('There are no managers');
  // Replaces the role with a copy that may only view campaigns. The map entry is exchanged, so the
  // original object stays unchanged.
  cloud.scenario.roles.set(manager.id, { ...manager, campaigns: ['view'] });
  const [user] = cloud.scenario.users.values();
  // The test relies on the first user of the scenario being the one who is logged in. The reload
  // below makes the page pick up the new rights.
  cloud.control.changeRole({ userGuid: user?.guid ?? '', roleId: manager.id });
  await page.reload();
  const row = rowOf(page, readyName);
  // Waiting for this button proves that the table is complete, so the missing buttons below are
  // really withheld and not just late. Running a campaign remains possible with this role.
  await expect(row.getByRole('button', { name: 'Run' })).toBeEnabled();
  await expect(page.getByRole('button', { name: 'Create campaign' })).toHaveCount(0);
  await expect(row.getByRole('button', { name: 'More actions' })).toHaveCount(0);

  await openEditor(page, cloud, campaignId);
  await expect(page).toHaveURL(/#\/supervisor/);
  // Leaves the application, so the next call loads it from scratch. The redirect must work both
  // for a change of page and for a direct start at the editor.
  await page.goto('about:blank');
  await openEditor(page, cloud, campaignId);
  await expect(page).toHaveURL(/#\/supervisor/);
  await expect(nameField(page)).toHaveCount(0);
});

test('an editor that fails to load offers a retry, but not for a deleted campaign', async ({
  page,
  cloud,
}) => {
  const { campaignId } = findByName(cloud, readyName);
  // Has no limit, so the manual retry below fails as well and the message must come back.
  const rule = cloud.control.addRule({
    path: '/v4/autodialer/dispositions/*',
    answer: { status: 503 },
  });
  await openEditor(page, cloud, campaignId);
  await page.reload();
  await expect(page.getByRole('alert')).toContainText('Cannot load data.');
  await expect(saveButton(page)).toBeHidden();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('alert')).toContainText('Cannot load data.');
  // The page also retries by itself.
  cloud.control.removeRules([rule]);
  await expect(nameField(page)).toHaveValue(readyName);

  // A deleted campaign can't be loaded by trying again, so the page must show a different message
  // here, with "Cancel" as the way back to the table.
  cloud.scenario.dialer.campaigns.delete(campaignId);
  await page.reload();
  await expect(page.getByRole('alert')).toHaveText(
    "We couldn't find this campaign. It may have been deleted.",
  );
  await page.getByRole('button', { name: 'Cancel' }).last().click();
  await expect(page).toHaveURL(/dialer\/campaigns$/);
});

test('changing the time zone of a campaign keeps its dates and hours', async ({ page, cloud }) => {
  const { campaignId, generalSettings } = findByName(cloud, 'Unpaid invoices, March');
  // From midnight in Chicago to the last millisecond of a day there.
  const period = { start: '2027-01-10T06:00:00.000Z', end: '2027-01-21T05:59:59.999Z' };
  cloud.control.changeCampaign({ id: campaignId, change: { generalSettings: period } });
  await openEditor(page, cloud, campaignId);
  const dates = page.locator('app-date-input');
  // Reads the fields of the first date input, the start of the period. They are compared as a
  // list, so the test doesn't depend on how the date is split up.
  const readDay = async () =>
    dates
      .first()
      .locator('input')
      .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));
  // `evaluateAll` doesn't wait for elements. Without this check, it could return an empty list
  // both times, and the comparison would prove nothing.
  await expect(dates).toHaveCount(2);
  const day = await readDay();
  await page.getByRole('button', { name: /Central Time/ }).click();
  await page.getByRole('menuitem', { name: /Eastern Time/ }).click();
  expect(await readDay()).toEqual(day);
  await saveButton(page).click();
  await expect(rowOf(page, 'Unpaid invoices, March')).toBeVisible();
  const [saved] = savesOf(cloud);
  // The day and the clock time stay, while the instant moves. The start was 06:00 UTC, midnight in
  // Chicago, and becomes midnight in New York, 05:00 UTC. The end stays the last millisecond of
  // January 20.
  expect(saved?.generalSettings).toMatchObject({
    start: '2027-01-10T00:00:00.000-05:00',
    end: '2027-01-20T23:59:59.999-05:00',
    businessHours: {
      timezone: 'America/New_York',
      weekSchedule: generalSettings.businessHours?.weekSchedule,
    },
  });
});

test('"Refresh" shows a newly bought number, which the user can then select', async ({
  page,
  cloud,
}) => {
  const { campaignId, generalSettings } = findByName(cloud, readyName);
  await openEditor(page, cloud, campaignId);
  // The numbers must be loaded before a new one is added. Otherwise the first load could already
  // contain it and "Refresh" would not be tested.
  await expect(page.getByText('+1 512 555 0100').first()).toBeVisible();
  cloud.control.changeNumbers({ add: ['+13035550111'] });
  await page.getByRole('button', { name: 'Refresh' }).click();
  await page.getByRole('checkbox', { name: /\+1 303 555 0111/ }).check();
  await saveButton(page).click();
  await expect(rowOf(page, readyName)).toBeVisible();
  const numbers = savesOf(cloud)[0]?.generalSettings.businessNumbers;
  // Compares the whole list in order: the earlier numbers are kept and the new one is added at the
  // end.
  expect(numbers).toEqual([...(generalSettings.businessNumbers ?? []), { number: '+13035550111' }]);
});

test("deleted business numbers and agents don't count for a campaign", async ({ page, cloud }) => {
  const { campaignId, generalSettings } = findByName(cloud, readyName);
  cloud.control.changeNumbers({
    remove: (generalSettings.businessNumbers ?? []).map(({ number }) => number),
  });
  // Takes the last user as the deleted agent, while the other tests here use the first one as the
  // user at the page.
  const former = [...cloud.scenario.users.values()].at(-1);
  if (!former) throw new Error('There are no users');
  cloud.scenario.users.set(former.guid, { ...former, isDeleted: true });
  const agents = [{ userGuid: former.guid }];
  cloud.control.changeCampaign({ id: campaignId, change: { generalSettings: { agents } } });
  await openEditor(page, cloud, campaignId);
  await page.reload();
  // With an array, `toHaveText` expects exactly these two messages in this order, so a third
  // complaint would also fail the test.
  await expect(stepper(page).getByRole('alert')).toHaveText([
    'Select at least one business number',
    'Select at least one agent',
  ]);
  await expect(page.getByRole('switch', { name: 'Local presence' })).toBeDisabled();
  await expect(saveButton(page)).toBeDisabled();
});

test('a campaign keeps its coverage score when the user selects a business number again', async ({
  page,
  cloud,
}) => {
  const { campaignId, generalSettings } = findByName(cloud, readyName);
  // Selecting this number again changes the order of the numbers.
  expect(generalSettings.businessNumbers?.[0]).toEqual({ number: '+15125550177' });
  await openEditor(page, cloud, campaignId);
  const option = page.getByRole('checkbox', { name: '+1 512 555 0177' });
  await option.uncheck();
  // Starts to wait before the click, because a quick response could otherwise be missed. Requiring
  // the number in the request excludes calculations made while it was unchecked.
  const newScore = page.waitForResponse(
    (response) =>
      response.url().endsWith('/score/calculate') &&
      !!response.request().postData()?.includes('+15125550177'),
  );
  await option.check();
  // Saving earlier could store the campaign before its new score is known.
  await newScore;
  await saveButton(page).click();
  await expect(rowOf(page, readyName)).toBeVisible();
  expect(savesOf(cloud)[0]?.localPresenceCoverage).toMatchObject({ uncoveredTotal: 4 });
});

test("the user can download the area codes that the selected numbers don't cover", async ({
  page,
  cloud,
}) => {
  const { campaignId, recordLists } = findByName(cloud, readyName);
  // Adds a phone number with the area code 907 to the first client, directly in the stored row.
  // This must happen before the editor asks for the coverage. If there were no client, nothing
  // would be added and the check of the file would fail.
  const [client] = cloud.scenario.dialer.recordLists.get(recordLists[0] ?? '')?.rows ?? [];
  client?.phones.push('+19075550100');
  await openEditor(page, cloud, campaignId);
  const saved = page.waitForEvent('download');
  const path = '*/local-presence/score/report';
  // Keeps the first download busy for 500 ms, so the second click of the double click arrives
  // while it is still running. A single request must result.
  cloud.control.addRule({ path, delayInMs: 500 });
  const download = page
    .getByText('client area codes')
    .getByRole('button', { name: 'Download file' });
  await download.dblclick();
  const file = await saved;
  expect(file.suggestedFilename()).toBe(`${readyName} - area codes.csv`);
  expect(await readDownload(file)).toContain('907');
  expect(cloud.control.requests(path)).toHaveLength(1);
});

const dispositionsPath = '/v4/autodialer/dispositions/agent';
/**
 * Returns a locator for all rows. It is evaluated at each use, so `rows.last()` refers to the new
 * row as soon as one has been added.
 */
const openDispositions = async (page: Page, cloud: Cloud): Promise<Locator> => {
  await openEditor(page, cloud, findByName(cloud, 'Heat pump rebate').campaignId);
  await openStep(page, 'Dialer settings');
  return page.locator('app-disposition');
};

test('a user creates a disposition and gives it its own retry rules', async ({ page, cloud }) => {
  const rows = await openDispositions(page, cloud);
  await page.getByRole('button', { name: 'Add agent disposition' }).click();
  // Refuses the first attempt only. The name must stay in the field, so that "Confirm" can send it
  // again without further typing.
  const refusal = { method: 'POST', answer: { status: 503 }, times: 1 };
  cloud.control.addRule({ path: dispositionsPath, ...refusal });
  // The typing below goes to whatever has the focus, so the new row's field must have it first.
  await expect(rows.last().getByRole('textbox')).toBeFocused();
  await page.keyboard.type('Wants a visit');
  await page.keyboard.press('Enter');
  await expect(toast(page)).toContainText('Something went wrong');
  await rows.last().getByRole('button', { name: 'Confirm' }).click();
  const created = rows.last();
  await expect(created.getByRole('textbox')).toHaveValue('Wants a visit');
  await expect(created.getByRole('switch')).toBeFocused();
  await expect(created).toBeInViewport({ ratio: 1 });
  await expect(created.getByRole('button', { name: 'Final' })).toBeVisible();
  await created.getByRole('switch').click();
  await created.getByRole('button', { name: 'Final' }).click();
  await page.getByRole('radio', { name: 'Retry' }).check();
  await page.getByRole('switch', { name: 'With custom rules' }).click();
  await page.getByRole('button', { name: 'Apply' }).click();
  await expect(created).toContainText('Retry period');
  await saveButton(page).click();
  await expect(rowOf(page, 'Heat pump rebate')).toBeVisible();
  const results = savesOf(cloud)[0]?.dialerSettings?.agentDispositionAssignments ?? [];
  // The test never enters a period, so 1800 seconds, or 30 minutes, is what the custom rules start
  // with. The new disposition is the last assignment.
  expect(results.at(-1)?.dispositionResult).toMatchObject({
    resultCode: 'RetryCustom',
    customRetryConfig: { retryPeriodSec: 1800 },
  });
});

test('renaming a disposition that campaigns use needs a confirmation', async ({ page, cloud }) => {
  const rows = await openDispositions(page, cloud);
  // Picks a disposition that is switched on for this campaign, because renaming needs a
  // confirmation only when campaigns use it.
  const used = rows
    .filter({ has: page.getByRole('switch', { name: 'Include', checked: true }) })
    .first();
  const name = used.getByRole('textbox', { name: 'Disposition name' });
  const former = await name.inputValue();
  const startRenaming = async () => {
    await used.hover();
    await used.getByRole('button', { name: 'Edit' }).click();
  };
  await startRenaming();
  await answerDialog(page, 'Cancel');
  // "Confirm" belongs to an open name field, so its absence shows that declining the dialog leaves
  // the name closed for editing.
  await expect(used.getByRole('button', { name: 'Confirm' })).toHaveCount(0);
  // Clicking the name also asks for confirmation. After a failed save, the field stays open.
  await name.click();
  await answerDialog(page, 'Yes, continue');
  await name.fill('Visit agreed');
  const refusal = { method: 'PUT', answer: { status: 503 }, times: 1 };
  cloud.control.addRule({ path: `${dispositionsPath}/*`, ...refusal });
  await page.keyboard.press('Enter');
  await expect(toast(page).last()).toContainText('Something went wrong');
  await used.getByRole('button', { name: 'Confirm' }).click();
  await expect(name).toHaveValue('Visit agreed');
  const names = () => cloud.scenario.dialer.agentDispositions.map(({ name }) => name);
  await expect.poll(names).toContain('Visit agreed');
  // The rename must change the existing disposition. If the old name were still there, a second
  // one would have been created.
  expect(names()).not.toContain(former);
});

test('locked settings of a started campaign explain why they are locked', async ({
  page,
  cloud,
}) => {
  await openEditor(page, cloud, findByName(cloud, 'Water heater recall').campaignId);
  await openStep(page, 'Dialer settings');
  const reason = page.getByText('unavailable for the already launched campaigns');
  for (const locked of [
    page.getByRole('radio', { name: 'Preview' }),
    page.getByLabel('Wrap-up time'),
    page.locator('app-disposition').first(),
  ]) {
    // `force` skips the check that the element itself receives the pointer, which may not hold for
    // a locked control.
    await locked.hover({ force: true });
    await expect(reason).toBeVisible();
    // Moves the pointer away, so that the explanation for one control can't satisfy the check for
    // the next.
    await page.mouse.move(0, 0);
    await expect(reason).toBeHidden();
  }
});

test('a failed preparation is reported only once', async ({ page, cloud }) => {
  const { campaignId } = findByName(cloud, readyName);
  await rowOf(page, readyName).getByRole('button', { name: 'Run' }).click();
  const change = { state: 'Incomplete' as const, backendErrors: [{ code: 'ImportFailed' }] };
  // Waits until the start has reached the cloud. A failure set earlier could be overwritten by the
  // start.
  await expect.poll(() => findByName(cloud, readyName).state).toBe('Preparing');
  cloud.control.changeCampaign({ id: campaignId, change });
  const failure = toast(page).filter({ hasText: `preparation for ${readyName}` });
  await expect(failure).toHaveCount(1);
  // A command for another campaign makes the page update its data while the failure is still
  // stored. It must not be reported a second time.
  await rowOf(page, 'Maintenance plan renewals').getByRole('button', { name: 'Pause' }).click();
  await expect(rowOf(page, 'Maintenance plan renewals')).toContainText('Paused');
  await expect(failure).toHaveCount(1);
});

test('in a low window, the user can choose a number for a campaign and answer a call', async ({
  page,
  cloud,
}) => {
  const [userGuid = ''] = cloud.scenario.users.keys();
  await page.setViewportSize({ width: 1093, height: 530 });
  await openEditor(page, cloud, findByName(cloud, readyName).campaignId);
  const number = page.getByRole('checkbox', { name: 'Service hotline' });
  await number.click();
  await expect(number).toBeChecked();
  const localPresence = page.locator('.local-presence').getByRole('switch');
  // Places the pointer over the numbers, because the wheel scrolls what lies under it. Scrolling
  // from there must still reach the switch below.
  await page.locator('.numbers').getByText('Business numbers').hover();
  await page.mouse.wheel(0, 500);
  await expect(localPresence).toBeInViewport({ ratio: 1 });

  // The call must not be placed before the page's line is ready to receive it.
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: '+15125558001', businessNumber: '+15125550100' });
  const answer = page.getByRole('button', { name: 'Answer', exact: true });
  // A ratio of 1 requires the whole button to be visible, in this low window and, below, in a
  // larger one.
  await expect(answer).toBeInViewport({ ratio: 1 });
  await page.setViewportSize({ width: 1280, height: 640 });
  await expect(answer).toBeInViewport({ ratio: 1 });
});

test("a call during editing keeps the user's changes", async ({ page, cloud }) => {
  const [userGuid = ''] = cloud.scenario.users.keys();
  await openEditor(page, cloud, findByName(cloud, readyName).campaignId);
  await enterName(page, 'Heat pumps');
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: '+15125558001', businessNumber: '+15125550100' });
  await press(page, 'Answer');
  await expect(page.locator('app-webphone').getByRole('button', { name: 'Hold' })).toBeVisible();
  // The editor stays open during the call. The name hasn't been saved yet, so a re-created editor
  // would show the old one.
  await expect(nameField(page)).toHaveValue('Heat pumps');
  await press(page, 'Hang up');
  await saveButton(page).click();
  await expect(rowOf(page, 'Heat pumps')).toBeVisible();
});
