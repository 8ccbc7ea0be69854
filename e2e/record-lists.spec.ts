/*
 * Checks how users import, map, export and delete the record lists of a campaign and the
 * do-not-call list of the dialer. Each test starts logged in, builds small CSV files in memory or
 * on disk, and hands them over through a file chooser, a file input or a drop zone. The results
 * are compared both on the page and in `cloud.scenario`, the data of the simulated service. Tests
 * also change this data directly to play a colleague, and add rules to `cloud.control` that delay,
 * cut or alter requests. A rule must be in place before the step it should affect.
 */
import { utimes, writeFile } from 'node:fs/promises';
import { type Download, type FileChooser, type Locator, type Page } from '@playwright/test';
import { type Cloud } from '../dev/cloud/index.ts';
import { answerDialog, drop, readDownload, toast } from './controls.ts';
import { expect, test } from './page.ts';

type Dialer = Cloud['scenario']['dialer'];
/**
 * Takes the value type out of the map. If `recordLists` were no longer a map, the type would
 * become `never`, and code that uses its fields would stop compiling.
 */
type RecordList = Dialer['recordLists'] extends Map<string, infer List> ? List : never;

/**
 * Builds the in-memory form of a file that Playwright accepts in place of a path. Lines are joined
 * without a final line break.
 */
const toFile = (name: string, lines: string[]) => ({
  name,
  mimeType: 'text/csv',
  buffer: Buffer.from(lines.join('\n')),
});
/**
 * Counts upwards from `first`: `numbersFrom(5125550100, 3)` returns the strings 5125550100,
 * 5125550101 and 5125550102.
 */
const numbersFrom = (first: number, count: number): string[] =>
  Array.from({ length: count }, (_, index) => String(first + index));
/**
 * The headers equal the names of the page's own fields, so tests can confirm such a file without
 * mapping a column by hand.
 */
const peopleFile = (name: string, first: number, count: number) =>
  toFile(name, ['First Name,Phone 1', ...numbersFrom(first, count).map((phone) => `Ann,${phone}`)]);

/**
 * Throws instead of returning undefined, so a renamed campaign fails with its name and not later
 * with an unclear error.
 */
const findCampaign = ({ scenario }: Cloud, name: string) => {
  const campaigns = [...scenario.dialer.campaigns.values()];
  const campaign = campaigns.find(({ uniqueName }) => uniqueName === name);
  if (!campaign) throw new Error(`There is no campaign ${name}`);
  return campaign;
};
/**
 * Lists marked as deleted can still be in the map, so they are skipped. The result is undefined if
 * no other list has exactly this name.
 */
const findList = ({ scenario }: Cloud, name: string): RecordList | undefined =>
  [...scenario.dialer.recordLists.values()].find((list) => list.name === name && !list.isDeleted);

/** The only campaign that uses the list "Round Rock closings". */
const campaignName = 'New homeowners in Round Rock';
const listName = 'Round Rock closings';

/**
 * The address needs the campaign's id, which is looked up by name. The editor is then moved to the
 * step with the record lists.
 */
async function openLists(page: Page, cloud: Cloud, name = campaignName): Promise<void> {
  const { campaignId } = findCampaign(cloud, name);
  await page.goto(`${cloud.address}/ContactCenter/#/dialer/campaigns/${campaignId}`);
  await openStep(page, 'Record list');
}
const openStep = (page: Page, title: string): Promise<void> =>
  page.locator('app-campaign-editor-stepper').getByText(title, { exact: true }).click();

const listOf = (page: Page, name: string): Locator =>
  page.locator('app-record-lists').getByRole('radio', { name });

/**
 * The button is searched for within the row, but the menu item on the whole page, because the open
 * menu need not be inside the row.
 */
async function useMenu(page: Page, name: string, action: string): Promise<void> {
  const row = page.locator('app-record-lists .row').filter({ hasText: name });
  await row.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('menuitem', { name: action }).click();
}
/** Runs an action that opens a file chooser, and returns the file chooser. */
async function openChooser(page: Page, act: () => Promise<void>): Promise<FileChooser> {
  // The wait is listed first, so it has started before `act` runs. If it began after the click,
  // the event could already have passed.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), act()]);
  return chooser;
}
async function startDownload(page: Page, act: () => Promise<void>): Promise<Download> {
  // The order matters here for the same reason as in `openChooser`: a quick download could start
  // before anyone waits for it.
  const [download] = await Promise.all([page.waitForEvent('download'), act()]);
  return download;
}
const confirmUpload = (page: Page): Promise<void> =>
  page.getByRole('button', { name: 'Confirm upload' }).click();

// Uses the default role. The tests request the same `page` fixture and so continue in the
// logged-in browser.
test.beforeEach(async ({ logIn }) => {
  await logIn();
});

test('a user maps the columns of a new list, gets the rejected rows, and saves the list with the campaign', async ({
  page,
  cloud,
}) => {
  await openLists(page, cloud);
  await page.locator('app-record-lists').getByText('New record list').click();
  const chooser = await openChooser(page, () =>
    page.getByRole('button', { name: 'Upload', exact: true }).click(),
  );
  // Ann's row is valid. Bob's number has two digits, so his row is the one that must be rejected.
  // Apart from "First Name", the headers don't match a field.
  await chooser.setFiles(
    toFile('spring.csv', [
      'First Name,Mobile,Street,Remark',
      'Ann,2125550100,Main Street,Likes tea',
      'Bob,12,Elm Street,No phone',
    ]),
  );
  const column = (name: string) => page.getByRole('group', { name });
  // The upload stays locked until a column has been chosen as the phone number.
  await expect(page.getByRole('button', { name: 'Confirm upload' })).toBeDisabled();
  await column('Mobile').getByRole('button').first().click();
  // The column "First Name" has already been matched to this field, so a second column can't take
  // it.
  await expect(page.getByRole('menuitem', { name: 'First Name' })).toBeDisabled();
  await page.getByRole('menuitem', { name: 'Phone 1', exact: true }).click();
  // With this switch on, the unmapped columns "Street" and "Remark" end up in the notes of the
  // record, in the order of the file.
  await page.getByRole('switch', { name: 'Notes' }).click();
  await confirmUpload(page);

  const rejected = await startDownload(page, () =>
    toast(page, 'Failed to import 1 of 2 contacts')
      .getByRole('button', { name: 'Download' })
      .click(),
  );
  expect(rejected.suggestedFilename()).toBe('record_list_error.csv');
  // "Elm Street" occurs only in Bob's row, so it identifies the rejected record.
  expect(await readDownload(rejected)).toContain('Elm Street');
  // The array must match completely: one record, without Bob. The ten digits 2125550100 are stored
  // with the country code as +12125550100.
  expect(findList(cloud, 'spring')?.rows).toMatchObject([
    { firstName: 'Ann', phones: ['+12125550100'], notes: ['Main Street', 'Likes tea'] },
  ]);

  await expect(listOf(page, 'spring')).toBeChecked();
  await expect(listOf(page, 'spring')).toBeInViewport();
  // The total is 1 and not 2, because the rejected row doesn't count.
  await expect(page.locator('app-record-list-info')).toContainText('0 of 1');
  await toast(page, 'Some client`s numbers')
    .getByRole('button', { name: 'Manage numbers' })
    .click();
  await expect(page.locator('app-campaign-editor-step-general')).toBeVisible();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.locator('app-campaigns')).toBeVisible();
  // The new list is attached to the campaign by saving, so this is checked after the editor has
  // closed. The single imported number is not covered by a local number, hence 0 and 1.
  expect(findCampaign(cloud, campaignName)).toMatchObject({
    recordLists: [findList(cloud, 'spring')?.id],
    localPresenceCoverage: { coveredTotal: 0, uncoveredTotal: 1 },
  });
});

test('the records of a file are added to a list or replace it, as the user has chosen', async ({
  page,
  cloud,
}) => {
  await openLists(page, cloud);
  const before = findList(cloud, listName)?.rows.length ?? 0;
  // The chooser opens after the dialog has been answered, so the whole sequence of menu, dialog
  // and answer belongs into the action.
  const adding = await openChooser(page, async () => {
    await useMenu(page, listName, 'Add more');
    await expect(page.getByRole('dialog')).toContainText('running and paused campaigns');
    await answerDialog(page, 'Continue');
  });
  await adding.setFiles(peopleFile('more.csv', 5125550100, 3));
  await confirmUpload(page);
  await expect(toast(page, 'CSV file uploaded successfully')).toBeVisible();
  expect(findList(cloud, listName)?.rows).toHaveLength(before + 3);

  // Returns the chooser without using it, so the test can either abandon it or give it a file.
  const replace = () =>
    openChooser(page, async () => {
      await useMenu(page, listName, 'Replace');
      await answerDialog(page, 'Continue');
    });
  // The user closes the file chooser without choosing a file.
  await replace();
  // The abandoned "Replace" must have no effect on the next file. The dropped records are
  // therefore added to the list.
  await drop(page.locator('app-file-drop-zone'), peopleFile('dropped.csv', 5125550200, 2));
  await confirmUpload(page);
  // The list had grown by 3 and now grows by 2, which gives `before + 5`. The toast of the first
  // upload may still be visible, so the stored rows are polled instead.
  await expect.poll(() => findList(cloud, listName)?.rows).toHaveLength(before + 5);

  const replacing = await replace();
  // One record more than the limit, the smallest file that triggers the question.
  await replacing.setFiles(peopleFile('long.csv', 5120000000, 50_001));
  await confirmUpload(page);
  await expect(page.getByRole('dialog')).toContainText('Only the first 50,000');
  await answerDialog(page, 'Yes, continue');
  // Exactly 50,000 rows also prove that the list was replaced. Had the file been added, the
  // earlier rows would still count.
  await expect.poll(() => findList(cloud, listName)?.rows).toHaveLength(50_000);
});

test('a file is added to the list that was selected when it was opened, whatever a colleague changes', async ({
  page,
  cloud,
}) => {
  await openLists(page, cloud);
  const before = findList(cloud, listName)?.rows.length ?? 0;
  const adding = await openChooser(page, () =>
    page.getByRole('button', { name: 'Add more', exact: true }).click(),
  );
  await adding.setFiles(peopleFile('more.csv', 5125550100, 3));
  // Waits until the file has been read and its columns matched, so the changes that follow happen
  // between the selection and the upload.
  await expect(page.getByRole('button', { name: 'Confirm upload' })).toBeEnabled();

  const { campaignId } = findCampaign(cloud, campaignName);
  // The colleague gives the campaign a different list. From now on, the campaign's data and the
  // target of the opened file disagree.
  const recordLists = [findList(cloud, 'Plans ending soon')?.id ?? ''];
  cloud.control.changeCampaign({ id: campaignId, change: { recordLists } });
  // Deleting a list reloads the campaigns.
  const reload = page.waitForResponse('**/v4/autodialer/campaigns*');
  // The promise for the response must exist before this deletion starts, or a fast reload could be
  // missed.
  await useMenu(page, 'Heaters of 2019', 'Delete');
  await answerDialog(page, 'Continue');
  // After this the page has received the changed campaign. Without the wait, the upload might run
  // with the old data and the test would pass for the wrong reason.
  await reload;
  await expect(toast(page, 'deleted successfully')).toBeVisible();
  await confirmUpload(page);
  await expect(toast(page, 'CSV file uploaded successfully')).toBeVisible();
  expect(findList(cloud, listName)?.rows).toHaveLength(before + 3);
});

test('an import can be cancelled, and continues while the user is in another step', async ({
  page,
  cloud,
}) => {
  await openLists(page, cloud);
  const before = findList(cloud, listName)?.rows.length ?? 0;
  // Files are set on the input directly, which needs no chooser and uses the list that is selected
  // at that moment.
  const input = page.locator('app-record-list-upload input[type=file]');
  const progress = page.getByText('Importing records');

  // The delay of two minutes keeps the import from ending by itself, so the progress can disappear
  // only through "Cancel". The rule is used up after one request and doesn't slow down the next
  // import.
  cloud.control.addRule({ path: '*/data', delayInMs: 120_000, times: 1 });
  await input.setInputFiles(peopleFile('a.csv', 5125550100, 2));
  await confirmUpload(page);
  await expect(progress).toBeVisible();
  await page.locator('app-panel-loader').getByRole('button', { name: 'Cancel' }).click();
  await expect(progress).toBeHidden();

  // The returned rule is kept, so that the test can end the delay at a chosen moment.
  const slow = cloud.control.addRule({ path: '*/data', delayInMs: 60_000 });
  await page.locator('app-record-lists').getByText('New record list').click();
  await openStep(page, 'Agent list');
  await openStep(page, 'Record list');
  // The choice of a new list must survive the change of steps, although nothing has been uploaded
  // yet.
  await expect(listOf(page, 'New record list')).toBeChecked();
  await input.setInputFiles(peopleFile('b.csv', 5125550100, 2));
  await confirmUpload(page);
  // The campaign can't be saved while the import is running, because its list isn't complete.
  await expect(page.getByRole('button', { name: 'Save', exact: true })).toBeDisabled();
  await openStep(page, 'Agent list');
  await openStep(page, 'Record list');
  await expect(progress).toBeVisible();
  // The test leaves the step again before the delay ends, so the import has to finish while its
  // panel is not shown.
  await openStep(page, 'Agent list');
  cloud.control.removeRules([slow]);
  await expect(toast(page, 'CSV file uploaded successfully')).toBeVisible();
  await openStep(page, 'Record list');
  // The list takes its name from the file b.csv and is selected when the user returns.
  await expect(listOf(page, 'b ')).toBeChecked();

  await input.setInputFiles(peopleFile('c.csv', 5125550200, 1));
  await confirmUpload(page);
  // The list "b" is now selected, so c.csv adds its single record there: 2 + 1 = 3. No list "c"
  // may appear.
  await expect.poll(() => findList(cloud, 'b')?.rows).toHaveLength(3);
  expect(findList(cloud, 'c')).toBeUndefined();
  // The list that was selected during the cancelled import of a.csv must not have grown.
  expect(findList(cloud, listName)?.rows.length).toBe(before);
});

test('the column mapping of a file is kept in other steps and after a failed import', async ({
  page,
  cloud,
}) => {
  await openLists(page, cloud);
  const before = findList(cloud, listName)?.rows.length ?? 0;
  const replacing = await openChooser(page, async () => {
    await useMenu(page, listName, 'Replace');
    await answerDialog(page, 'Continue');
  });
  // The header "Name" fits neither the first nor the last name clearly, so the user chooses the
  // field.
  await replacing.setFiles(toFile('people.csv', ['Name,Phone', 'Ann,5125550100']));
  const column = page.getByRole('group', { name: 'Name' });
  await column.getByRole('button').first().click();
  await page.getByRole('menuitem', { name: 'Last Name' }).click();
  const save = page.getByRole('button', { name: 'Save', exact: true });
  await openStep(page, 'Agent list');
  await expect(save).toBeDisabled();
  // A disabled button may not react to the mouse, so the pointer goes to its parent element to
  // make the hint appear.
  await save.locator('..').hover();
  await expect(page.getByText('Confirm or cancel the upload')).toBeVisible();

  await openStep(page, 'Record list');
  await expect(column).toContainText('Last Name');
  // The connection breaks during the import. The mapping must stay on the page, so that the user
  // can try again without choosing the file anew.
  const cut = cloud.control.addRule({ path: '*/data', disconnect: true });
  await confirmUpload(page);
  await expect(toast(page, "couldn't confirm the upload")).toBeVisible();
  await expect(column).toContainText('Last Name');
  // "Replace" must not have removed the old records before the new ones arrived.
  expect(findList(cloud, listName)?.rows).toHaveLength(before);

  cloud.control.removeRules([cut]);
  await confirmUpload(page);
  await expect(toast(page, 'CSV file uploaded successfully')).toBeVisible();
  // A single record remains, so the second attempt still replaced the list instead of adding to
  // it. "Ann" is the last name, because the column "Name" was mapped to this field.
  expect(findList(cloud, listName)?.rows).toMatchObject([{ lastName: 'Ann' }]);
  await expect(save).toBeEnabled();
});

test('in a low window, the user can scroll to "Confirm upload"', async ({ page, cloud }) => {
  await page.setViewportSize({ width: 1280, height: 530 });
  await openLists(page, cloud);
  const chooser = await openChooser(page, () =>
    page.getByRole('button', { name: 'Add more', exact: true }).click(),
  );
  await chooser.setFiles(peopleFile('more.csv', 5125550100, 3));
  // The wheel acts on the element under the mouse. Hovering over the heading makes the panel with
  // the mapping scroll.
  await page.getByRole('heading', { name: 'Mapping records' }).hover();
  await page.mouse.wheel(0, 500);
  await expect(page.getByRole('button', { name: 'Confirm upload' })).toBeInViewport({ ratio: 1 });
});

test('a file that was edited after its selection must be selected again', async ({
  page,
  cloud,
}, testInfo) => {
  await openLists(page, cloud);
  // A file on disk is needed here, because one that is passed as a buffer can't be edited after
  // its selection. The output path belongs to this test alone.
  const path = testInfo.outputPath('people.csv');
  await writeFile(path, 'Phone 1\n5125550100');
  const input = page.locator('app-record-list-upload input[type=file]');
  await input.setInputFiles(path);
  await expect(page.getByRole('button', { name: 'Confirm upload' })).toBeEnabled();
  await writeFile(path, 'First Name,Phone 1\nAnn,5125550100');
  // Browsers detect the edit by the modification time, which they compare in whole seconds.
  const later = new Date(Date.now() + 5000);
  // The second write may fall into the same second as the first. Moving the time five seconds
  // ahead makes the difference certain.
  await utimes(path, later, later);
  await confirmUpload(page);
  await expect(toast(page, 'choose it again')).toBeVisible();

  await input.setInputFiles(path);
  // The column "First Name" exists only in the edited file, so its appearance shows that the new
  // content has been read.
  await expect(page.getByRole('group', { name: 'First Name' })).toBeVisible();
  await confirmUpload(page);
  await expect(toast(page, 'CSV file uploaded successfully')).toBeVisible();
});

test('after a lost response, an import shows the added records and asks before importing again', async ({
  page,
  cloud,
}) => {
  await openLists(page, cloud);
  const before = findList(cloud, listName)?.rows.length ?? 0;
  const input = page.locator('app-record-list-upload input[type=file]');
  // The service carries out the import but answers with an error, so the page can't tell whether
  // the records were added. The rule applies to one request, and a repeated import would succeed.
  const answerIsLost = { path: '*/data', isCarriedOut: true, answer: { status: 504 }, times: 1 };
  const dialog = page.getByRole('dialog');
  const records = page.locator('app-record-list-info td.figure').first();

  cloud.control.addRule(answerIsLost);
  await input.setInputFiles(peopleFile('more.csv', 5125550100, 3));
  await confirmUpload(page);
  await expect(toast(page, "couldn't confirm the upload")).toBeVisible();
  // Despite the error, the page must load the list again and show the three records that did
  // arrive.
  await expect(records).toHaveText(`${before + 3}`);
  await confirmUpload(page);
  // The page compares the sizes before and after the failed attempt and asks first, since a second
  // import would add the same records twice.
  await expect(dialog).toContainText(`grew from ${before} to ${before + 3}`);
  await answerDialog(page, 'Cancel');
  // After "Cancel" the list has grown by 3, not by 6.
  expect(findList(cloud, listName)?.rows).toHaveLength(before + 3);

  await page.locator('app-record-lists').getByText('New record list').click();
  // The same loss for a new list, but now the answer is held back for two minutes, so that the
  // user can cancel while the page is waiting.
  cloud.control.addRule({ ...answerIsLost, delayInMs: 120_000 });
  const file = peopleFile('spring.csv', 5125550100, 2);
  await input.setInputFiles(file);
  await confirmUpload(page);
  // The stored lists are polled because the page doesn't know the new list yet. Cancelling earlier
  // could stop the import before the list exists.
  await expect.poll(() => findList(cloud, 'spring')).toBeDefined();
  await page.locator('app-panel-loader').getByRole('button', { name: 'Cancel' }).click();
  await expect(listOf(page, 'spring')).toBeVisible();
  await input.setInputFiles(file);
  await confirmUpload(page);
  // Choosing the same file again would create a second list, so the question names the list that
  // the cancelled import has left behind.
  await expect(dialog).toContainText('the new list “spring” contains 2 records');
  await answerDialog(page, 'Cancel');
  // Declining the import selects the existing list.
  await expect(listOf(page, 'spring')).toBeChecked();
});

test('adding too many numbers to the do-not-call list reports how many were added', async ({
  page,
  cloud,
}) => {
  const { doNotCallLists } = cloud.scenario.dialer;
  const [list] = doNotCallLists.values();
  const [row] = list?.rows ?? [];
  if (!list || !row) throw new Error('There is no do-not-call list');
  // Must happen before the page is opened, so that it loads the large list. The entries all refer
  // to the same row, which is enough for counting. With 99,990 of them, 10 places remain up to the
  // limit of 100,000.
  doNotCallLists.set(list.id, { ...list, rows: Array.from({ length: 99_990 }, () => row) });
  await page.goto(`${cloud.address}/ContactCenter/#/dialer`);
  const block = page.locator('app-tdnc');
  await expect(block).toContainText('99990 Numbers');
  const chooser = await openChooser(page, async () => {
    await block.getByRole('button', { name: 'More actions' }).click();
    await page.getByRole('menuitem', { name: 'Add more' }).click();
  });
  // The comma at the end gives each line an empty second column, like the header "Phone,".
  const numbers = numbersFrom(5125550100, 100).map((phone) => `${phone},`);
  await chooser.setFiles(toFile('a.csv', ['Phone,', ...numbers]));
  await expect(page.getByRole('dialog')).toContainText('Only the records that');
  await answerDialog(page, 'Yes, continue');
  // Of the 100 numbers in the file, 10 fit into the list and 90 are skipped.
  await expect(toast(page, 'Records imported: 10. The rest were skipped')).toBeVisible();
  await expect(block).toContainText('100000 Numbers');
});

test('a user exports a record list and deletes the selected one', async ({ page, cloud }) => {
  await openLists(page, cloud);
  // The exported list is not the selected one: the menu acts on its own row.
  const exported = await startDownload(page, () =>
    useMenu(page, 'Invoices overdue', 'Export to CSV'),
  );
  expect(exported.suggestedFilename()).toBe('Invoices overdue.csv');
  expect(await readDownload(exported)).toContain('First Name');

  await useMenu(page, listName, 'Delete');
  await answerDialog(page, 'Continue');
  await expect(toast(page, 'Record list deleted successfully')).toBeVisible();
  // With the selected list gone, the selection moves to the entry for a new list and not to
  // another existing list.
  await expect(listOf(page, 'New record list')).toBeChecked();
  await expect(listOf(page, listName)).toHaveCount(0);
});

test('a user extends, exports, deletes, creates and replaces the do-not-call list', async ({
  page,
  cloud,
}) => {
  // Reads the stored data at each call, so the same function serves before and after the changes.
  // The result is undefined when no list is left.
  const numbers = () =>
    [...cloud.scenario.dialer.doNotCallLists.values()].find(({ isDeleted }) => !isDeleted)?.rows;
  const before = numbers()?.length ?? 0;
  const block = page.locator('app-tdnc');
  const file = (name: string, first: number, count: number) =>
    toFile(name, ['Phone,', ...numbersFrom(first, count).map((phone) => `${phone},`)]);
  // Serves as the action for `openChooser` and `startDownload`, which start to wait before the
  // menu is opened.
  const use = async (action: string) => {
    await block.getByRole('button', { name: 'More actions' }).click();
    await page.getByRole('menuitem', { name: action }).click();
  };
  await page.goto(`${cloud.address}/ContactCenter/#/dialer`);

  await (await openChooser(page, () => use('Add more'))).setFiles(file('a.csv', 5125550100, 3));
  await expect(block).toContainText(`${before + 3}`);
  const exported = await startDownload(page, () => use('Export to CSV'));
  expect(exported.suggestedFilename()).toBe('tdnc.csv');
  // This is the last of the three numbers just added, so the export must contain the new records
  // too.
  expect(await readDownload(exported)).toContain('5125550102');

  await use('Delete all');
  await answerDialog(page, 'Confirm');
  await expect(block).toContainText('There is no DNC list yet');
  // Without a list there is no menu entry to add numbers. A file dropped here creates the list.
  await drop(block.locator('app-file-drop-zone'), file('b.csv', 5125550100, 2));
  await expect(block).toContainText('2 Numbers');
  await (await openChooser(page, () => use('Replace'))).setFiles(file('c.csv', 5125550200, 1));
  await expect(block).toContainText('1 Numbers');
  // The two numbers of b.csv are gone. The remaining one is stored with its country code.
  expect(numbers()).toMatchObject([{ phones: ['+15125550200'] }]);
});

test('the page shows when a colleague has deleted or created the do-not-call list', async ({
  page,
  cloud,
}) => {
  const { doNotCallLists } = cloud.scenario.dialer;
  // The list is kept in a variable, because the test removes it from the map and puts it back
  // several times.
  const [list] = doNotCallLists.values();
  if (!list) throw new Error('There is no do-not-call list');
  const block = page.locator('app-tdnc');
  const file = toFile('a.csv', ['Phone,', '5125550100,']);
  const use = async (action: string) => {
    await block.getByRole('button', { name: 'More actions' }).click();
    await page.getByRole('menuitem', { name: action }).click();
  };
  const empty = block.getByText('There is no DNC list yet');
  await page.goto(`${cloud.address}/ContactCenter/#/dialer`);

  const adding = await openChooser(page, () => use('Add more'));
  // The colleague deletes the list after the chooser has opened. No event is sent, so the page
  // learns about it from the failed upload.
  doNotCallLists.clear();
  await adding.setFiles(file);
  await expect(toast(page, 'because this list no longer exists')).toBeVisible();
  await expect(empty).toBeVisible();

  // The page still shows the empty state while a list exists again. The dropped file must not
  // overwrite it, which the unchanged number count confirms.
  doNotCallLists.set(list.id, list);
  await drop(block.locator('app-file-drop-zone'), file);
  await expect(toast(page, 'because a colleague just created a list')).toBeVisible();
  await expect(block).toContainText(`${list.rows.length} Numbers`);

  await use('Delete all');
  // The list disappears while the confirmation is open. The user's goal has been reached anyway,
  // so the page reports success and no error.
  doNotCallLists.clear();
  await answerDialog(page, 'Confirm');
  await expect(toast(page, 'was successfully deleted')).toBeVisible();
  await expect(empty).toBeVisible();

  await page.goto(`${cloud.address}/ContactCenter/#/agent`);
  // Waits until the block has been removed. After the return it has to be built again, and must
  // then show the restored list.
  await expect(block).toHaveCount(0);
  doNotCallLists.set(list.id, list);
  await page.goBack();
  await expect(block).toContainText(`${list.rows.length} Numbers`);
});

test('switching off the national check needs a confirmation, and locks the switch for a while', async ({
  page,
  cloud,
}) => {
  await page.goto(`${cloud.address}/ContactCenter/#/dialer`);
  const scrubber = page.getByRole('switch', { name: 'National DNC list scrubber' });
  await scrubber.click();
  await answerDialog(page, 'Cancel');
  // A declined question leaves the switch on, although it has been clicked.
  await expect(scrubber).toBeChecked();
  // Shortens the lock to four seconds, so that the test can wait for its end. It must be set
  // before the change is confirmed.
  cloud.control.addRule({
    path: '*/fdnc-check/enabled',
    change: { updatePeriodInSeconds: 4 },
  });
  await scrubber.click();
  await answerDialog(page, 'Yes, continue');
  await expect(toast(page, 'National DNC list scrubber disabled')).toBeVisible();
  await expect(scrubber).not.toBeChecked();
  await expect(scrubber).toBeDisabled();
  // The text leaves the last digit open, so it matches whichever second the countdown shows below
  // ten.
  await expect(page.locator('app-fdnc-settings').getByRole('timer')).toContainText('00:0');
  // Nothing is clicked here. The assertion repeats until the lock has run out.
  await expect(scrubber).toBeEnabled();
});

test("without a connection, the user's input is kept and each failure is reported once", async ({
  page,
  cloud,
}) => {
  // Returns the rule, so a single connection can be restored while others stay cut.
  const cut = (path: string) => cloud.control.addRule({ path, disconnect: true });
  // Closes the message and waits for its removal. A message left over from one failure would
  // otherwise be counted with the next.
  const expectOneFailure = async (text = 'Something went wrong') => {
    const failure = toast(page, text);
    await expect(failure).toHaveCount(1);
    await failure.getByRole('button', { name: 'Close' }).click();
    await expect(failure).toHaveCount(0);
  };
  // Cut before the editor opens, so that the first loading of the lists fails.
  const lists = cut('/v4/record-lists');
  await openLists(page, cloud);
  await expect(page.getByText('Cannot load data.')).toBeVisible();
  // Neither part may appear without data, since an empty selection of lists would look like a real
  // answer.
  await expect(page.locator('app-record-list-upload, app-record-lists')).toHaveCount(0);
  cloud.control.removeRules([lists]);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(listOf(page, listName)).toBeChecked();

  const input = page.locator('app-record-list-upload input[type=file]');
  await input.setInputFiles(peopleFile('people.csv', 5125550100, 2));
  const mapping = page.locator('app-record-list-mapping-screen');
  await expect(mapping).toContainText('people.csv');
  // This rule stays active until the end. The second file can't be matched, and the page must
  // return to the first one with its mapping.
  cut('*/mapping/resolve');
  await input.setInputFiles(peopleFile('other.csv', 5125550100, 2));
  await expectOneFailure();
  await expect(mapping).toContainText('people.csv');
  cut('*/data');
  await confirmUpload(page);
  // The text differs from the other failures, because after a cut connection it is unknown whether
  // the service has received the records.
  await expectOneFailure('may still be importing');
  // The rules from the previous steps still apply, and the export is expected to fail as well,
  // with one message and without changing the selection.
  await useMenu(page, listName, 'Export to CSV');
  await expectOneFailure();
  await expect(listOf(page, listName)).toBeChecked();
});
