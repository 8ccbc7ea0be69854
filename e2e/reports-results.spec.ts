/*
 * These tests work with the result tables: opening a client from a row, expanding rows, sorting,
 * scrolling, and filling in names that load later. The data comes from the simulated cloud's
 * scenario, which some tests also change to see whether the page follows. Many checks poll,
 * because tables redraw when a new answer arrives and a single reading could catch the old state.
 * One test runs in the desktop client and uses its own `test` function for that.
 */
import type { Locator, Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { toCampaignPart } from '../dev/cloud/scenario/calls.ts';
import { test as desktopTest } from './application.ts';
import { expect, test } from './page.ts';
import { addPastCall, showAllColumns } from './reports.ts';

const results = (page: Page, report: string): Locator => page.getByRole('table', { name: report });
/**
 * Matches any row that contains the text, including rows nested under another one, so callers may
 * need `first`.
 */
const row = (page: Page, text: string): Locator => page.getByRole('row').filter({ hasText: text });
const open = async (page: Page, cloud: Cloud, id: string): Promise<void> => {
  await page.goto(`${cloud.address}/ContactCenter/#/reports/${id}`);
};

/** Whether the column is in the visible part of the table. */
const showsColumn = (page: Page, name: string): Promise<boolean> =>
  page.getByRole('columnheader', { name, exact: true }).evaluate((head) => {
    // Both edges are compared, so a header that is only partly visible doesn't count.
    const { left, right } = head.getBoundingClientRect();
    const view = head.closest('.viewport')?.getBoundingClientRect();
    // The extra pixel absorbs fractions in the layout: with a view that ends at 1000, a header
    // ending at 1000.6 still counts as visible. Without a surrounding viewport the answer is
    // false.
    return !!view && left >= view.left && right <= view.right + 1;
  });

test("a row opens its client, and shows the client's new name after a change", async ({
  page,
  cloud,
  context,
  logIn,
}) => {
  await logIn();
  await open(page, cloud, 'callLog');
  await page.getByRole('searchbox').fill('Ravenscroft');
  const client = results(page, 'Call log').getByRole('button', { name: 'Octavia Ravenscroft' });
  await client.first().click();
  // The wait starts before the click and is awaited after it. Started later, it could miss a page
  // that opens quickly.
  const opened = context.waitForEvent('page');
  await page.getByRole('button', { name: 'Open contact' }).click();

  const workplace = await opened;
  const card = workplace.locator('app-contact-info');
  await expect(card).toContainText('Octavia Ravenscroft');
  await card.getByRole('button', { name: 'Edit', exact: true }).first().click();
  await card.getByRole('textbox', { name: 'Last name' }).fill('Kingfisher');
  await card.getByRole('button', { name: 'Save' }).first().click();
  await expect(card).toContainText('Octavia Kingfisher');
  // The report has stayed open in the first page all along. It has to show the new name without a
  // reload or a click on "Refresh".
  await workplace.close();
  await expect(row(page, 'Octavia Kingfisher').first()).toBeVisible();
  // The search text is still the old name, but no row may keep showing it.
  await expect(row(page, 'Octavia Ravenscroft')).toHaveCount(0);
});

desktopTest(
  'the desktop client opens a contact in the browser',
  async ({ cloud, startApplication }) => {
    const application = await startApplication();
    const main = await application.logIn();
    await main.getByRole('navigation').getByRole('link', { name: 'Reports' }).click();
    await main.getByRole('searchbox').fill('Ravenscroft');
    await main.getByRole('button', { name: 'Octavia Ravenscroft' }).first().click();
    await main.getByRole('button', { name: 'Open contact' }).click();
    // The identifier is read from the scenario because the expected address contains it.
    const { id } = cloud.scenario.contacts
      .all()
      .find(({ lastName }) => lastName === 'Ravenscroft')!;
    // The application records the addresses that it hands to the browser. Comparing with a list of
    // one also fails if the contact is opened twice.
    await expect
      .poll(async () => (await application.desktop.read()).openedAddresses)
      .toEqual([expect.stringContaining(`/agent?interactionTab=Clients&interactionId=${id}`)]);
  },
);

test("an employee's row expands into weeks, and the next page keeps the horizontal scroll position", async ({
  page,
  cloud,
  logIn,
}) => {
  const { firstName, lastName } = await logIn();
  // Kept for the end of the test, where the disappearance of this name shows that the next page
  // has loaded.
  const name = `${firstName} ${lastName}`;
  await open(page, cloud, 'call-volume');
  await expect(results(page, 'Call volume')).toBeVisible();
  const popup = page.getByRole('dialog');
  await page.getByRole('button', { name: 'Breakdown' }).click();
  // The popup offers the same options for more than one breakdown. The last "Week" belongs to the
  // inner one, so employees stay the outer rows.
  await popup.getByRole('radio', { name: 'Week', exact: true }).last().check();
  await popup.getByRole('button', { name: 'Apply' }).click();
  await page.getByRole('button', { name: 'Columns', exact: true }).click();
  await popup.getByText('Inbound dynamic', { exact: true }).click();
  await popup.getByRole('button', { name: 'Apply' }).click();
  // Only presence is required here, since the new column may lie outside the visible part of the
  // table.
  await expect(page.getByRole('columnheader', { name: 'Inb. dynamic' })).toBeAttached();

  // Matches rows that begin with a date and a dash, such as "Mar 3, 2025 – ", so employees' rows
  // aren't counted as weeks.
  const weeks = page.getByRole('row', { name: /^\w+ \d+, \d{4} – / });
  const details = page.getByRole('button', { name: 'Details by week' }).first();
  // Row 0 contains the headers, so index 1 is the first employee.
  const employee = page.getByRole('row').nth(1);
  // The response with the new column collapses all rows, so the row may have to be expanded again.
  await expect(async () => {
    // The button toggles, so a click while weeks are shown would collapse them. Checking the count
    // first makes it harmless to repeat this block.
    if ((await weeks.count()) === 0) await details.click();
    await expect(weeks.first()).toBeVisible({ timeout: 1000 });
  }).toPass();
  // A comparison of periods needs a period: the employee's own row has none and shows "N/A", while
  // its weeks have values.
  await expect(employee).toContainText('N/A');
  await expect(weeks.first()).not.toContainText('N/A');
  await details.click();
  await expect(weeks).toHaveCount(0);

  await page.getByRole('columnheader', { name: 'Inb. dynamic' }).scrollIntoViewIfNeeded();
  await expect.poll(() => showsColumn(page, 'Inb. dynamic')).toBe(true);
  // "Inbound" must have left the view. Otherwise the table wouldn't really be scrolled, and the
  // last check would prove nothing.
  await expect.poll(() => showsColumn(page, 'Inbound')).toBe(false);
  await page.getByRole('button', { name: 'Next' }).click();
  // The old rows have to be gone first, or the scroll position would be measured before the next
  // page replaces them.
  await expect(page.getByText(name)).toHaveCount(0);
  await expect.poll(() => showsColumn(page, 'Inb. dynamic')).toBe(true);
});

test('the menu sorts campaigns by name, status and date', async ({ page, cloud, logIn }) => {
  await logIn();
  await open(page, cloud, 'campaigns');
  const head = page.getByRole('columnheader', { name: 'Campaign', exact: true });
  const names = page.locator('app-campaign-item .name');
  // Sorts through the header's menu and returns the campaign names in their new order. It returns
  // only after the answer has arrived and the header shows the new direction, so callers never
  // read the previous order.
  const sortBy = async (way: string, order: string): Promise<string[]> => {
    await head.getByRole('button').click();
    await page.getByRole('menuitemradio', { name: way }).click();
    await page.getByRole('menuitemradio', { name: order }).click();
    // Started before "Apply" is clicked, because the answer could otherwise arrive before anything
    // waits for it.
    const answered = page.waitForResponse(/\/campaigns\/report/);
    await page.getByRole('menuitem', { name: 'Apply' }).click();
    await answered;
    // The attribute uses the menu's words in lower case: "Ascending" becomes "ascending".
    await expect(head).toHaveAttribute('aria-sort', order.toLowerCase());
    await expect(names.first()).toBeVisible();
    return names.allInnerTexts();
  };
  const byName = await sortBy('Name', 'Ascending');
  expect(byName).toEqual(byName.toSorted());
  expect(await sortBy('Name', 'Descending')).not.toEqual(byName);
  const states = async () => page.locator('app-campaign-item small').allInnerTexts();
  await sortBy('Current status', 'Ascending');
  // Keeps the part before the first dot: "Running • Created …" becomes "Running".
  const groups = (await states()).map((text) => text.split(' • ')[0]);
  // Counts the places where a new group begins and compares this with the number of different
  // states. Running, Running, Paused has 2 beginnings and 2 states, so it passes; Running, Paused,
  // Running has 3 beginnings and fails. The order of the states among themselves isn't checked.
  expect(groups.filter((state, place) => state !== groups[place - 1]).length).toBe(
    new Set(groups).size,
  );
  await sortBy('Date created', 'Descending');
  // The date follows the word "Created " in the same text. Parsed into numbers, the dates can be
  // compared by time instead of by spelling.
  const dates = (await states()).map((text) => Date.parse(text.split('Created ')[1] ?? ''));
  expect(dates).toEqual(dates.toSorted((a, b) => b - a));
});

test('a campaign that a colleague has paused is shown as paused after "Refresh"', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await open(page, cloud, 'campaigns');
  const campaign = page.locator('app-campaign-item', { hasText: 'Spring AC tune-up' });
  await expect(campaign).toContainText('Running');
  // `flatMap` filters and converts in one pass: an empty array adds nothing, so only the
  // identifier of the matching campaign remains.
  const [id] = [...cloud.scenario.dialer.campaigns.values()].flatMap(
    ({ campaignId, uniqueName }) => (uniqueName === 'Spring AC tune-up' ? campaignId : []),
  );
  // Changes the campaign in the cloud, not through the page, as a colleague's action would.
  cloud.control.changeCampaign({ id: id ?? '', change: { state: 'Paused' } });
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect(campaign).toContainText('Paused');
});

test("only one employee's sessions are expanded at a time", async ({ page, cloud, logIn }) => {
  await logIn();
  await open(page, cloud, 'team-productivity');
  const toggles = page.getByRole('button', { name: 'Details by session' });
  const sessions = page.locator('app-employee-session-cell');
  await toggles.nth(1).click();
  await expect(sessions.first()).toBeVisible();
  await expect(toggles.nth(1)).toHaveAttribute('aria-expanded', 'true');
  // Opening the first employee must close the second. The count below covers the whole table, not
  // just these two rows.
  await toggles.first().click();
  await expect(toggles.first()).toHaveAttribute('aria-expanded', 'true');
  await expect(
    page.getByRole('button', { name: 'Details by session', expanded: true }),
  ).toHaveCount(1);

  // The newly expanded row must stay in view although the sessions above it collapse.
  const next = page.getByRole('row').filter({ has: toggles, hasText: 'Wesley Birch' });
  // The wheel acts on whatever lies under the pointer, so the pointer has to be over the table
  // first.
  await sessions.first().hover();
  await page.mouse.wheel(0, 400);
  await next.getByRole('button', { expanded: false }).click();
  await expect(next.getByRole('button', { expanded: true })).toBeInViewport();
  // The sessions shown are now those of the new employee, so the earlier ones have collapsed.
  await expect(sessions.first()).toContainText('Wesley Birch');
});

test('names of people, numbers, workgroups and campaigns appear as soon as they are loaded', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const { addRule, removeRules } = cloud.control;
  // People are late while the other lists fail. The two cases look different on the page: a
  // placeholder for names that are still loading, and substitutes for those that couldn't be
  // loaded.
  const late = addRule({ path: '/v4/users*', delayInMs: 60_000 });
  const lists = ['/v4/numbers*', '/v4/workgroups*', '/v4/autodialer/campaigns*'];
  const failing = lists.map((path) => addRule({ path, answer: { status: 503 } }));
  const { dialer, workgroups } = cloud.scenario;
  const [campaign] = dialer.campaigns.values();
  const [workgroup] = workgroups;
  if (!campaign || !workgroup) throw new Error('The company has no campaigns or workgroups');
  // Creates a call from a minute ago that refers to a known workgroup and campaign, so the names
  // expected at the end are certain. Its identifier is used to find the row.
  const { guid } = addPastCall(cloud, {
    at: new Date(Date.now() - 60_000),
    workgroupGuid: workgroup.guid,
    campaign: toCampaignPart(campaign.campaignId),
  });
  await open(page, cloud, 'call-volume');
  // The page may have loaded the lists after the login, before the rules existed. The reload makes
  // it request them under the rules.
  await page.reload();
  await expect(results(page, 'Call volume')).toBeVisible();
  await expect(page.locator('app-employee .skeleton').first()).toBeVisible();
  removeRules([late]);
  // Picks the user who comes first by last name and isn't deleted, as that employee is expected on
  // the first page of the table.
  const [first] = [...cloud.scenario.users.values()]
    .filter(({ isDeleted }) => !isDeleted)
    .toSorted((a, b) => (a.lastName < b.lastName ? -1 : 1));
  await expect(results(page, 'Call volume')).toContainText(
    `${first?.firstName} ${first?.lastName}`,
  );
  await open(page, cloud, 'callLog');
  await expect(results(page, 'Call log')).toBeVisible();
  // The row is found by the call's identifier, which is part of the trace ID, so that column has
  // to be shown.
  await showAllColumns(page);
  const call = row(page, guid);
  // Without the lists, the number is empty, the campaign has a substitute and the workgroup's name
  // is missing. The call itself must still be shown.
  await expect(call.locator('app-business-number')).toBeEmpty();
  await expect(call).toContainText('Unknown campaign');
  await expect(call).not.toContainText(workgroup.name);
  removeRules(failing);
  for (const text of ['+1 512 555 0100', campaign.uniqueName, workgroup.name]) {
    // The generous timeout allows for the page's own repeated attempts. Nothing is reloaded or
    // clicked after the rules are removed.
    await expect(call).toContainText(text, { timeout: 90_000 });
  }
});
