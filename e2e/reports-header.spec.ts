/*
 * Browser tests for the header above the report tables: filters, columns, breakdowns, periods,
 * search, thresholds and export. Most tests log in, open a report, operate one control and then
 * check the control's text together with the table or the entry count. Expected counts aren't
 * hard-coded: `findEntries` computes them from the scenario of the simulated cloud that also
 * answers the page. The short locator functions at the top are evaluated anew at each use, so they
 * stay valid after a reload or a change of report.
 */
import { type Locator, type Page } from '@playwright/test';
import { type Cloud } from '../dev/cloud/index.ts';
import { mayRead, rightsOf } from '../dev/cloud/scenario/rights.ts';
import { type User } from './cloud.ts';
import { expect, test } from './page.ts';
import {
  breakDown,
  choosePeriod,
  editFilter,
  entryCount,
  openReport,
  type ReportName,
  results,
  showAllColumns,
  toggleOptions,
} from './reports.ts';

/**
 * Finds whichever dialog is open, so a popup has to be closed before a test works with the next
 * one.
 */
const popup = (page: Page): Locator => page.getByRole('dialog');
const control = (page: Page, name: string): Locator => page.locator(`app-report-header ${name}`);
const columns = (page: Page): Locator => page.getByRole('columnheader');

/**
 * The `en-CA` locale writes dates as year-month-day with leading zeros, for example 2025-03-09.
 * Such strings sort in date order, so they can be compared with `>=` and `===`.
 */
const showDay = (date: Date, timeZone = 'America/Chicago'): string =>
  date.toLocaleDateString('en-CA', { timeZone });

/** Returns the completed calls or the messages of the last seven days that the user may see. */
function findEntries({ scenario }: Cloud, user: User, kind: 'call' | 'message') {
  // Six days back plus today makes seven calendar days: on 10 March the first day is 4 March.
  // Comparing days instead of instants includes entries from the early hours of that first day.
  const start = showDay(new Date(Date.now() - 6 * 24 * 3_600_000));
  const rights = rightsOf(scenario, user);
  // The state condition applies only to calls; messages pass it unchanged. The rights come last
  // and depend on the user, so the same journal can give different counts for different users.
  return scenario.journal
    .all()
    .filter((entry) => entry.kind === kind && showDay(entry.at) >= start)
    .filter((entry) => entry.kind !== 'call' || entry.state === 'completed')
    .filter((entry) => mayRead(rights, user, entry));
}

test('several filters apply together, and the button shows their number and resets them', async ({
  page,
  cloud,
  logIn,
}) => {
  // The login has to finish first because its result, the user, decides which messages count.
  const messages = findEntries(cloud, await logIn(), 'message');
  await openReport(page, 'Message log');
  await expect(entryCount(page, messages.length)).toBeVisible();
  // Without `exact`, the name would also match longer names that contain it, such as "Reset
  // filters".
  await page.getByRole('button', { name: 'Filters', exact: true }).click();
  await toggleOptions(page, 'Direction', 'Outbound');
  const sent = messages.filter(({ origin }) => origin === 'outbound');
  await expect(entryCount(page, sent.length)).toBeVisible();
  await toggleOptions(page, 'Type', 'MMS');
  // The check of `kind` is for the type system: `attachments` can be read only once the entry is
  // known to be a message. An empty list has length 0 and drops the entry.
  const withFiles = sent.filter((entry) => entry.kind === 'message' && entry.attachments.length);
  await expect(entryCount(page, withFiles.length)).toBeVisible();
  await page.getByRole('button', { name: 'Collapse filters' }).click();
  // The number counts the filters in use, here Direction and Type, and not the entries found.
  await expect(page.getByRole('button', { name: '2 Filters' })).toBeVisible();
  await page.getByRole('button', { name: 'Reset filters' }).click();
  await expect(entryCount(page, messages.length)).toBeVisible();
});

test('every column of every report can be shown', async ({ page, logIn }) => {
  await logIn();
  // Each breakdown adds a column to the selected columns.
  const reports: [ReportName, breakdowns: number][] = [
    ['Call log', 0],
    ['Message log', 0],
    ['Campaigns', 0],
    ['Dispositions', 0],
    ['Call volume', 1],
    ['Team productivity', 1],
  ];
  for (const [report, breakdowns] of reports) {
    // A named step per report shows in the test results which report failed.
    await test.step(report, async () => {
      await openReport(page, report);
      const chosen = await showAllColumns(page);
      // The expected number comes from what `showAllColumns` selected, so a new column needs no
      // change here. With one breakdown and 20 selected columns, the table must have 21 headers.
      await expect(results(page, report).getByRole('columnheader')).toHaveCount(
        chosen + breakdowns,
      );
      await expect(page.getByRole('alert')).toHaveCount(0);
    });
  }
});

test('columns can be moved, keep their order after a reload, and can be reset', async ({
  page,
  logIn,
}) => {
  await logIn();
  await openReport(page, 'Call log');
  await expect(results(page, 'Call log')).toBeVisible();
  // Read before anything is changed, because the last line compares the reset table with this
  // list. The table must be visible by then, as `allTextContents` doesn't wait.
  const defaults = await columns(page).allTextContents();
  await editFilter(page, 'Columns', async (popup) => {
    await popup.getByRole('searchbox').fill('ringing');
    await expect(popup).toContainText('No results found');
    // The space in front and the capitals are deliberate input: the search must still find "Talk".
    await popup.getByRole('searchbox').fill(' TALK');
    await popup.getByRole('checkbox', { name: 'Talk' }).click();
    const column = (name: string) => popup.locator('.column', { hasText: name });
    // Direction is hidden so that the later check of the order also shows that a removed column
    // stays away after the reload.
    await column('Direction').getByRole('button', { name: 'Hide' }).click();
    await column('Talk').locator('app-icon-reorder').hover();
    await page.mouse.down();
    // The position is read only after the mouse button is down, directly before the drag needs it.
    // `boundingBox` gives null for an element that isn't visible.
    const place = await column('Result').boundingBox();
    if (!place) throw new Error('The list has no place');
    // The pointer first goes below the top of "Result" and then up to 4 pixels from its top edge,
    // so "Talk" is dropped before it. `steps` sends intermediate mouse events; one jump would give
    // the list only a single movement to react to.
    await page.mouse.move(place.x + 20, place.y + 60, { steps: 10 });
    await page.mouse.move(place.x + 20, place.y + 4, { steps: 10 });
    await page.mouse.up();
    await expect(column('').nth(1)).toHaveText('Talk');
  });

  // Checks the first four headers by position, and runs both before and after the reload.
  const expectOrder = async () => {
    for (const [index, name] of ['Call start time', 'Talk', 'Result', 'Contact'].entries()) {
      await expect(columns(page).nth(index)).toContainText(name);
    }
  };
  await expectOrder();
  await page.reload();
  await expectOrder();
  await control(page, 'app-columns-filter').getByRole('button', { name: 'Reset' }).click();
  // With an array, `toHaveText` compares the number and the order of the headers too, so a column
  // left over from the edit would fail here.
  await expect(columns(page)).toHaveText(defaults);
});

test('a breakdown limits the possible periods, and a period the possible breakdowns', async ({
  page,
  logIn,
}) => {
  await logIn();
  await openReport(page, 'Call volume');
  await breakDown(page, 'Hour');
  await control(page, 'app-date-filter button').first().click();
  await expect(popup(page).getByRole('button', { name: 'Last 90 Days' })).toBeDisabled();
  // Closes the popup without applying anything, so that the next step can open another one.
  await page.keyboard.press('Escape');
  // Replaces the breakdown by hour, which had disabled the 90 days. Only then can that period be
  // chosen, and the reverse restriction be checked.
  await breakDown(page, 'Employee', 'Day');
  await choosePeriod(page, 'Last 90 Days');
  const chip = control(page, 'app-breakdown-filter button').first();
  await expect(chip).toHaveText('Employee, Day');
  await chip.click();
  const hour = popup(page).getByRole('radio', { name: 'Hour', exact: true }).first();
  await expect(hour).toBeDisabled();
  // `force` skips Playwright's check that the element itself receives the pointer, which a
  // disabled option may not do. The tooltip has to explain why it can't be chosen.
  await hour.hover({ force: true });
  await expect(page.getByRole('tooltip')).toContainText('period');
  await popup(page).getByRole('button', { name: 'Swap breakdowns' }).click();
  await popup(page).getByRole('button', { name: 'Apply' }).click();
  await expect(chip).toHaveText('Day, Employee');

  // Columns that compare periods need a breakdown by time, so they disappear without one.
  await toggleOptions(page, 'Columns', 'Inbound dynamic');
  // This locator is evaluated again at each check, so it first finds one header and, after the
  // reset, none.
  const dynamic = columns(page).filter({ hasText: 'dyn' });
  await expect(dynamic).toHaveCount(1);
  await control(page, 'app-breakdown-filter').getByRole('button', { name: 'Reset' }).click();
  await expect(chip).toHaveText('Breakdown');
  await expect(dynamic).toHaveCount(0);
});

test('opening another report clears the search', async ({ page, cloud, logIn }) => {
  const user = await logIn();
  const messages = findEntries(cloud, user, 'message');
  const calls = findEntries(cloud, user, 'call');
  await openReport(page, 'Call log');
  // One locator serves both reports, as it looks for the search field of whatever page is shown.
  const field = page.getByRole('searchbox');
  await field.fill('Ravenscroft');
  await expect(results(page, 'Call log').getByRole('row', { name: 'Ravenscroft' })).not.toHaveCount(
    0,
  );
  await openReport(page, 'Message log');
  await expect(field).toHaveValue('');
  // An empty field alone wouldn't prove that the search is gone. The full count shows that the
  // entries are no longer limited by it either.
  await expect(entryCount(page, messages.length)).toBeVisible();
  await openReport(page, 'Call log');
  await expect(field).toHaveValue('');
  await expect(entryCount(page, calls.length)).toBeVisible();
});

test('a log can be limited to one day, also in another time zone', async ({
  page,
  cloud,
  logIn,
}) => {
  const calls = findEntries(cloud, await logIn(), 'call');
  await openReport(page, 'Call log');
  const chip = control(page, 'app-date-filter button').first();
  const yesterday = new Date(Date.now() - 24 * 3_600_000);
  // The same instant can belong to different days: 8 p.m. on 9 March in Chicago is already 10
  // March in Sydney. Both the expected label and the expected count are therefore computed in the
  // given zone.
  const expectDay = async (timeZone: string) => {
    const options = { month: 'short', day: 'numeric', year: 'numeric', timeZone } as const;
    await expect(chip).toHaveText(yesterday.toLocaleDateString('en-US', options));
    const day = showDay(yesterday, timeZone);
    const count = calls.filter(({ at }) => showDay(at, timeZone) === day).length;
    await expect(entryCount(page, count)).toBeVisible();
  };

  // The first click sets the end of the period. The second click selects only that day.
  await chip.click();
  // Cuts the day out of the date: "2025-03-09" gives "09", and `Number` turns it into 9, the form
  // without a leading zero that the attribute below needs.
  const day = Number(showDay(yesterday).slice(8));
  // The calendar may contain the same day number more than once. Leaving out disabled days and
  // taking the last match selects the most recent one.
  await popup(page).locator(`[id-test="date-picker-day-${day}"]:not(:disabled)`).last().dblclick();
  await expect(popup(page).getByRole('switch', { name: 'Full day' })).toBeChecked();
  await popup(page).getByRole('button', { name: 'Apply' }).click();
  await expectDay('America/Chicago');

  await chip.click();
  await popup(page).getByRole('button', { name: 'Yesterday' }).click();
  await popup(page).locator('[id-test="date-range-picker-timezone-trigger"]').click();
  await page.getByRole('menuitem', { name: 'Sydney' }).click();
  await popup(page).getByRole('button', { name: 'Apply' }).click();
  await expectDay('Australia/Sydney');
  // The reset must restore the default period and also the time zone, since `calls` was counted by
  // days in Chicago.
  await control(page, 'app-date-filter').getByRole('button', { name: 'Reset' }).click();
  await expect(entryCount(page, calls.length)).toBeVisible();
});

test('a threshold above its limit is reduced to the limit, both by "Apply" and by Enter', async ({
  page,
  logIn,
}) => {
  await logIn();
  await openReport(page, 'Call volume');
  const chip = control(page, 'app-service-level-filter button').first();
  const apply = popup(page).getByRole('button', { name: 'Apply' });
  // Opens the popup and replaces the whole value. "Apply" must be disabled at first because
  // nothing has changed yet; selecting the old text keeps the new digits from being added to it.
  const type = async (text: string) => {
    await chip.click();
    await expect(apply).toBeDisabled();
    await popup(page).getByRole('spinbutton').press('ControlOrMeta+a');
    await page.keyboard.type(text);
  };
  await type('300');
  await apply.click();
  await expect(chip).toHaveText('120 sec');
  // 45 is within the limit and stays as typed. It also moves the label away from "120 sec", so the
  // next check for 120 can't be met by the old text.
  await type('45');
  await page.keyboard.press('Enter');
  await expect(chip).toHaveText('45 sec');
  await type('500');
  await page.keyboard.press('Enter');
  await expect(chip).toHaveText('120 sec');
  // The value doesn't change, but the popup must still close.
  await type('121');
  await apply.click();
  await expect(popup(page)).toHaveCount(0);
  await expect(chip).toHaveText('120 sec');
});

test('search and export are disabled in a log without entries', async ({ page, cloud, logIn }) => {
  // The rule changes only these parts of the answer: the list becomes empty and the total 0. It is
  // added before the login, so the first load of the log is already affected.
  const change = { data: { calllog: { items: [], totalCount: 0 } } };
  const rule = cloud.control.addRule({ path: '*/requestlog', change });
  await logIn();
  await openReport(page, 'Call log');
  await expect(page.getByText('No results found')).toBeVisible();
  await expect(page.getByRole('searchbox')).toBeDisabled();
  await expect(page.getByRole('button', { name: 'CSV' })).toBeDisabled();
  cloud.control.removeRules([rule]);
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect(results(page, 'Call log')).toBeVisible();
  const field = page.getByRole('searchbox');
  await expect(field).toBeEnabled();

  // A search without results must not disable the field, even while the whole log is reloading.
  await field.fill('Ravenscraft');
  await expect(page.getByText('No matching entries')).toBeVisible();
  // Two seconds of delay keep the log loading while the following keys are typed.
  cloud.control.addRule({ path: '*/requestlog', delayInMs: 2000 });
  await field.press('ControlOrMeta+a');
  await field.press('Delete');
  await expect(page.getByText('No matching entries')).toBeHidden();
  // These keys go to whatever has the focus. If the field were disabled during loading, it would
  // lose them, whereas `fill` would wait until it is enabled and hide the problem.
  await page.keyboard.type('Ravenscroft');
  await expect(field).toHaveValue('Ravenscroft');
});
