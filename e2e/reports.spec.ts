/*
 * These tests check the content of the reports against other sources: the client's history, the
 * journal of the simulated cloud and the exported files. Typically a test causes or looks up an
 * entry, reads the table with `readRows`, which gives rows keyed by column title, and compares
 * them. Since filters, columns and searches each cause new requests, the tests poll until the rows
 * match instead of reading them once. Others cover late answers, the search modes, and columns
 * that appear for new statuses and dispositions.
 */
import { randomUUID } from 'node:crypto';
import { type Page } from '@playwright/test';
import { findTwoClients, openClient } from './clients.ts';
import { expect, test } from './page.ts';
import {
  countEntries,
  entryCount,
  openReport,
  readRows,
  type ReportName,
  results,
  showAllColumns,
  toggleOptions,
} from './reports.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

const businessNumber = '+15125550100';
/**
 * Limited to the search bar, because other parts of the page, such as filter popups, can have
 * search fields too.
 */
const search = (page: Page) => page.locator('app-report-search-bar').getByRole('searchbox');
/**
 * Selects which kind of data the search looks in. The field must have the focus afterwards, so
 * that the user can type at once.
 */
const searchFor = async (page: Page, kind: string) => {
  await page.locator('app-report-search-bar').getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('menuitemradio', { name: kind }).click();
  await expect(search(page)).toBeFocused();
};

/** The text that the history shows for each result in the call log. */
const outcomes: Record<string, RegExp> = {
  'Connected call': /(Accepted|Connected) call/,
  'Dropped call': /Dropped call/,
  'Didn’t connect': /Didn’t connect|Dropped call/,
};

test('a call and a message appear in the logs with the same data as in the history', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  const { guid: userGuid, firstName } = await logIn();
  // The line has to be ready before the call is placed, as the call is to be answered in this
  // page.
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: client.phone, businessNumber });
  await press(page, 'Answer');
  // Lets the call last at least three seconds, so there is a duration to compare.
  await expect(card(page)).toContainText('00:03');
  await press(page, 'Hang up');
  // The dial pad returns once the call is over. Only then is its duration final.
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  const items = page.locator('app-communication-item');
  const duration = items.filter({ hasText: 'Accepted' }).last().locator('.duration').first();
  await expect(duration).toBeVisible();
  // Kept as the displayed text, since the log's total is compared with it as text and not as a
  // number.
  const seconds = await duration.innerText();

  await openReport(page, 'Call log');
  // The newest entry is expected in the first row. While the table is empty, this gives undefined,
  // which fails the comparison and makes the poll try again.
  const readFirst = async (report: ReportName) => (await readRows(page, report))[0];
  await expect
    .poll(() => readFirst('Call log'))
    .toMatchObject({
      Direction: 'Inbound',
      Result: 'Connected call',
      Contact: expect.stringContaining(client.name),
      'Call owner': expect.stringContaining(firstName),
      Total: expect.stringContaining(seconds),
    });
  await openReport(page, 'Message log');
  // Waits until the log has loaded before the message is sent. Otherwise the first load could
  // already contain it, and "Refresh" wouldn't be tested.
  await expect.poll(() => readFirst('Message log')).toHaveProperty('Message');
  const text = 'Thank you for the call';
  cloud.control.receiveMessage({ from: client.phone, to: businessNumber, text });
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect
    .poll(() => readFirst('Message log'))
    .toMatchObject({ Contact: expect.stringContaining(client.name), Message: text });
});

test("both logs show the same data for each entry as the client's history", async ({
  page,
  cloud,
  logIn,
}) => {
  const client = cloud.scenario.contacts.all().find(({ lastName }) => lastName === 'Ravenscroft');
  if (!client) throw new Error('The client with the unusual calls is gone');
  const phone = client.channels[0]?.phone ?? '';
  await page.setViewportSize({ width: 1900, height: 2000 });
  await logIn();
  // Returns all rows of one log for this client, with every column. The count is checked before
  // the rows are read, so an unfiltered or incomplete table isn't taken for the result.
  const readAll = async (report: ReportName) => {
    await openReport(page, report);
    await expect(results(page, report)).toBeVisible();
    await search(page).fill(phone);
    await showAllColumns(page);
    const kind = report === 'Call log' ? 'call' : 'message';
    await expect(entryCount(page, countEntries(cloud, phone, kind))).toBeVisible();
    // The rows can still come from the answer before the columns were added. Once each of them has
    // a trace ID, the newer answer has been drawn.
    const hasTraceIds = async () =>
      (await readRows(page, report)).every((row) => !!row['Trace ID']);
    await expect.poll(hasTraceIds).toBe(true); // A later response contains the new columns.
    return readRows(page, report);
  };
  const calls = await readAll('Call log');
  const messages = await readAll('Message log');

  await openClient(page, { id: client.id, phone, name: '' });
  for (const row of [...calls, ...messages]) {
    // The last part of the trace ID is the identifier of the entry in the history: "a:b:c" gives
    // "c".
    const guid = row['Trace ID']?.split(':').at(-1);
    const item = page.locator(`app-communication-item[id="${guid}"]`);
    // The two logs name their time column differently; a row has one or the other.
    const start = row['Call start time'] ?? row['Timestamp'];
    // The log shows the date and seconds, the history only hours and minutes. "Mar 9, 2025,
    // 3:04:05 PM" becomes "3:04 PM".
    await expect(item.locator('time')).toHaveText(start?.replace(/.*, (.*):\d\d /, '$1 ') ?? '');
    const notes = await item.getByRole('textbox', { name: 'Note' }).all();
    const texts = await Promise.all(notes.map((note) => note.inputValue()));
    // An entry can have several notes or none. The texts are joined with commas, and line breaks
    // and repeated spaces become single spaces, as in the table. If nothing remains, the log shows
    // a dash.
    expect(texts.join().replace(/\s+/g, ' ').trim() || '―').toBe(row['Note']);
    // A message is compared by its text, a call by the wording for its result. A result that isn't
    // listed in `outcomes` gives "no result", so the check fails instead of passing unnoticed.
    await expect(item).toContainText(
      row['Message'] ?? outcomes[row['Result'] ?? ''] ?? 'no result',
    );
    // Only for connected calls is the total compared with the history.
    if (row['Result'] === 'Connected call') await expect(item).toContainText(row['Total'] ?? '');
  }
});

test("a late response doesn't undo a newer filter", async ({ page, cloud, logIn }) => {
  await logIn();
  await openReport(page, 'Call log');
  await expect(results(page, 'Call log')).toBeVisible();
  await page.getByRole('button', { name: 'Expand filters' }).click();
  // Delays just the next two requests, for the entries and for their number. The requests of the
  // second filter change are then answered normally and overtake them.
  const late = cloud.control.addRule({ path: '*/requestlog', times: 2, delayInMs: 60_000 });
  await toggleOptions(page, 'Direction', 'Internal');
  await expect(results(page, 'Call log')).toHaveCount(0);
  // Toggles both options: "Internal" is switched off again and "Regular outbound" on.
  await toggleOptions(page, 'Direction', 'Internal', 'Regular outbound');
  // Reduces the rows to their different directions, so the result is "Outbound" only if no row has
  // another one.
  const listDirections = async () =>
    [...new Set((await readRows(page, 'Call log')).map(({ Direction }) => Direction))].join();
  await expect.poll(listDirections).toBe('Outbound');
  await page.getByRole('button', { name: 'Next' }).click();
  // Releases the old answers while page 2 of the newer filter is open. They must change neither
  // the page number nor the rows.
  cloud.control.removeRules([late]);
  const place = page.getByRole('spinbutton', { name: 'Jump to page' });
  await expect(place).toHaveValue('2');
  await expect.poll(listDirections).toBe('Outbound');
  await toggleOptions(page, 'Direction', 'Inbound', 'Regular outbound');
  await expect.poll(listDirections).toBe('Inbound');
  // A new filter gives a different list, so the pages start again at 1.
  await expect(place).toHaveValue('1');
});

test('a search finds calls by client, note and trace ID, even if the column is hidden', async ({
  page,
  cloud,
  logIn,
}) => {
  // The number belongs to the client searched for by name below, so both searches must find the
  // same number of calls.
  const count = countEntries(cloud, '+17375558020', 'call');
  await page.setViewportSize({ width: 1900, height: 1080 });
  await logIn();
  await openReport(page, 'Call log');
  await expect(results(page, 'Call log')).toBeVisible();
  await search(page).fill('Ravenscroft');
  await expect(entryCount(page, count)).toBeVisible();
  // A misspelled name empties the table in between. Without this, the count of the previous search
  // would already satisfy the check after the next one.
  await search(page).fill('Ravenscraft');
  await expect(page.getByText('No matching entries')).toBeVisible();
  await search(page).press('ControlOrMeta+a');
  // Typed with spaces and without the country code, although the journal has the number as
  // +17375558020. The search has to find it all the same.
  await search(page).pressSequentially('737 555 8020');
  await expect(entryCount(page, count)).toBeVisible();
  const readTraceId = async () => (await readRows(page, 'Call log'))[0]?.['Trace ID'] ?? '';
  await expect.poll(readTraceId).not.toBe(''); // The number of entries may appear before the rows.
  const traceId = await readTraceId();

  await searchFor(page, 'Trace ID');
  await search(page).fill(traceId);
  await expect(entryCount(page, 1)).toBeVisible();
  await expect(results(page, 'Call log')).toContainText(traceId);

  // The column is shown by default, so toggling it hides it.
  await toggleOptions(page, 'Columns', 'Note');
  await expect(page.getByRole('columnheader', { name: 'Note' })).toHaveCount(0);
  await searchFor(page, 'Note');
  await search(page).fill('that call the caretaker');
  await expect(entryCount(page, 1)).toBeVisible();
  // Searching in the notes brings the hidden column back, so the user can see why a row was found.
  await expect(page.getByRole('columnheader', { name: 'Note' })).toBeVisible();
  await expect(results(page, 'Call log')).toContainText('that call the caretaker');
});

test('a refused export shows an error, and a finished file can be downloaded on every page', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openReport(page, 'Call volume');
  await expect(results(page, 'Call volume')).toBeVisible();
  const exportIt = () => page.getByRole('button', { name: 'CSV' }).click();
  const rule = cloud.control.addRule({ path: '*/csv', answer: { status: 429 } });
  await exportIt();
  await expect(page.getByText('Too many requests while exporting report.')).toBeVisible();
  cloud.control.removeRules([rule]);

  await exportIt();
  // Leaves the reports right after the export has started. The finished file must be offered on
  // this page too.
  await page.getByRole('button', { name: 'Workspace' }).click();
  await page.getByRole('menuitem', { name: 'Agent' }).click();
  const fetchFile = async () => {
    // The wait for the download starts before the click that causes it, so that a fast download
    // isn't missed.
    const download = page.waitForEvent('download');
    await page.getByRole('button', { name: 'Download' }).click();
    return (await download).suggestedFilename();
  };
  expect(await fetchFile()).toBe('Call volume.csv');
  await openReport(page, 'Message log');
  await expect(results(page, 'Message log')).toBeVisible();
  await exportIt();
  // Exactly one notice may be shown: the one for the first file must not remain next to the new
  // one.
  await expect(page.getByText('Your report is ready!')).toHaveCount(1);
  expect(await fetchFile()).toBe('Message log.csv');
});

test('new statuses and dispositions get columns at once', async ({ page, cloud, logIn }) => {
  await logIn();
  await openReport(page, 'Team productivity');
  await expect(results(page, 'Team productivity')).toBeVisible();
  const { statuses, events } = cloud.scenario;
  const lunch = statuses.catalog.find(({ name }) => name === 'Lunch');
  if (!lunch) throw new Error('Nobody has lunch');
  // A copy keeps the other properties of a valid status, while a new identifier makes it a
  // separate one. The colon in the name is part of the test: the column's title appears without
  // it.
  const siesta = { ...lunch, id: randomUUID(), name: 'Siesta: long', orderIndex: 90 };
  // Changes the existing object, so that the cloud, which shares it, sees the new catalog. The
  // event afterwards announces the change; without it, the open page wouldn't be told.
  Object.assign(statuses, { updatedAt: new Date(), catalog: [...statuses.catalog, siesta] });
  events.emit('statusCatalog');
  await expect(page.getByRole('columnheader', { name: 'Siesta long' })).toBeVisible();

  await openReport(page, 'Dispositions');
  await expect(results(page, 'Dispositions')).toBeVisible();
  const outcome = page.getByRole('columnheader', { name: 'Wants a visit' });
  await expect(outcome).toHaveCount(0);
  const campaign = [...cloud.scenario.dialer.campaigns.values()].find(
    ({ state }) => state === 'Ready',
  );
  // Setting only the hash moves within the running application. The page isn't loaded again, so
  // the reports have to learn about the new disposition while running.
  await page.evaluate((id) => (location.hash = `#/dialer/campaigns/${id}`), campaign?.campaignId);
  await page.getByRole('button', { name: 'Dialer settings', exact: true }).click();
  await page.getByRole('button', { name: 'Add agent disposition' }).click();
  const field = page.locator('app-disposition').last().getByRole('textbox');
  await expect(field).toBeFocused(); // The field of the new row.
  await field.fill('Wants a visit');
  await field.press('Enter');
  // Waits until the cloud has stored the disposition, before the test returns to the report that
  // needs it.
  await expect
    .poll(() => cloud.scenario.dialer.agentDispositions.at(-1)?.name)
    .toBe('Wants a visit');
  await openReport(page, 'Dispositions');
  // The new column may lie outside the visible part of a wide table, so its presence is enough.
  await expect(outcome).toBeAttached();
});
