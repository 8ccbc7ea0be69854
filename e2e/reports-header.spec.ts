import { readFile } from 'node:fs/promises';
import { type Locator, type Page } from '@playwright/test';
import { type Cloud } from '../dev/cloud/index.ts';
import { expect, test } from './page.ts';

type Entry = ReturnType<Cloud['scenario']['journal']['all']>[number];
type Call = Extract<Entry, { kind: 'call' }>;
type Message = Extract<Entry, { kind: 'message' }>;

const header = (page: Page): Locator => page.locator('app-report-header');
const popup = (page: Page): Locator => page.locator('.cdk-overlay-container [role="dialog"]');
const button = (parent: Page | Locator, name: string): Locator =>
  parent.getByRole('button', { name, exact: true });
const rows = (page: Page): Locator => page.locator('app-results-table tbody tr[aria-rowindex]');
const toast = (page: Page, text?: string): Locator =>
  page.locator('app-toast-notification', { hasText: text });
const columnHeaders = (page: Page): Locator =>
  page.locator('app-results-table').getByRole('columnheader');

const openReport = async (page: Page, cloud: Cloud, id: string): Promise<void> => {
  await page.goto(`${cloud.address}/ContactCenter/#/reports/${id}`);
  await expect(rows(page).first()).toBeVisible();
};
const apply = (page: Page): Promise<void> => button(popup(page), 'Apply').click();
const choosePeriod = async (page: Page, name: string): Promise<void> => {
  await header(page).locator('app-date-filter').getByRole('button').first().click();
  await button(popup(page), name).click();
  await apply(page);
};
const chooseFilter = async (page: Page, chip: string, ...options: string[]): Promise<void> => {
  await button(header(page), chip).click();
  for (const name of options) {
    await popup(page)
      .getByRole(chip === 'Media' ? 'switch' : 'checkbox', { name })
      .first()
      .click();
  }
  await apply(page);
};
/** Waits for the number of entries below the table. */
const expectEntries = async (page: Page, count: number): Promise<void> => {
  const text = count ? `${count.toLocaleString('en-US')} entries` : '0 entries';
  await expect(page.locator('app-report-paginator')).toContainText(text);
};

test.beforeEach(async ({ logIn }) => {
  await logIn();
});

const showDay = (date: Date, timeZone = 'America/Chicago'): string =>
  date.toLocaleDateString('en-CA', { timeZone });

/** The entries of the last days in the time zone of the company. */
function findEntries<Kind extends Entry['kind']>(cloud: Cloud, kind: Kind, days = 30) {
  const start = showDay(new Date(Date.now() - (days - 1) * 24 * 60 * 60 * 1000));
  return cloud.scenario.journal
    .all()
    .filter((entry): entry is Extract<Entry, { kind: Kind }> => entry.kind === kind)
    .filter(({ at }) => showDay(at) >= start);
}

test('each filter of the call log leaves the calls that it names', async ({ page, cloud }) => {
  await openReport(page, cloud, 'callLog');
  await choosePeriod(page, 'Last 30 days');
  await button(header(page), 'Filters').click();
  const { users, workgroups, numbers, dialer } = cloud.scenario;
  const find = <Item>(items: Iterable<Item>, isWanted: (item: Item) => boolean): Item => {
    const found = [...items].find(isWanted);
    if (!found) throw new Error('The company lacks what the test looks for');
    return found;
  };
  const calls = findEntries(cloud, 'call').filter(({ state }) => state === 'completed');
  const employee = find(users.values(), ({ firstName }) => firstName === 'Marcus');
  const workgroup = find(workgroups, ({ name }) => name === 'Sales');
  const number = find(numbers.values(), ({ label }) => label === 'Dallas branch');
  const campaign = find(dialer.campaigns.values(), ({ id }) =>
    calls.some((call) => call.campaign?.id === id),
  );

  const filters: [chip: string, option: string, isLeft: (call: Call) => boolean][] = [
    ['Direction', 'Internal', ({ origin }) => origin === 'internal'],
    ['Direction', 'Campaign outbound', ({ origin }) => origin === 'outcamp'],
    [
      'Result',
      'Didn’t connect',
      ({ outcome }) => outcome !== null && ['missed', 'noAnswer', 'voiceMail'].includes(outcome),
    ],
    ['Media', 'Show recorded calls', ({ recording, voicemail }) => !!(recording ?? voicemail)],
    ['Business number', number.label, (call) => call.businessNumber === number.number],
    [
      'Employee',
      `${employee.firstName} ${employee.lastName}`,
      ({ agents, rung }) => [...agents, ...rung].some(({ guid }) => guid === employee.guid),
    ],
    ['Workgroup', workgroup.name, ({ workgroupGuid }) => workgroupGuid === workgroup.guid],
    ['Workgroup', 'Direct calls', ({ workgroupGuid }) => workgroupGuid === null],
    ['Campaign', campaign.uniqueName, (call) => call.campaign?.id === campaign.id],
  ];
  await expectEntries(page, calls.length);
  for (const [chip, option, isLeft] of filters) {
    await test.step(`${chip}: ${option}`, async () => {
      await chooseFilter(page, chip, option);
      const left = calls.filter(isLeft).length;
      expect(left).toBeGreaterThan(0);
      await expectEntries(page, left);
      await button(header(page), 'Reset filters').click();
      await expectEntries(page, calls.length);
    });
  }

  // Filters add up, and the chip counts them.
  await chooseFilter(page, 'Direction', 'Inbound', 'Internal');
  await chooseFilter(page, 'Result', 'Dropped');
  const both = calls.filter(
    ({ origin, outcome }) => ['incoming', 'internal'].includes(origin) && outcome === 'dropped',
  );
  await expectEntries(page, both.length);
  await expect(button(header(page), '2 Filters')).toBeVisible();
});

test('the filters of the message log', async ({ page, cloud }) => {
  await openReport(page, cloud, 'messageLog');
  await choosePeriod(page, 'Last 30 days');
  await button(header(page), 'Filters').click();
  const messages = findEntries(cloud, 'message');
  const filters: [chip: string, option: string, isLeft: (message: Message) => boolean][] = [
    ['Type', 'MMS', ({ attachments }) => attachments.length > 0],
    ['Direction', 'Outbound', ({ origin }) => origin === 'outbound'],
  ];
  await expectEntries(page, messages.length);
  for (const [chip, option, isLeft] of filters) {
    await chooseFilter(page, chip, option);
    await expectEntries(page, messages.filter(isLeft).length);
    await button(header(page), 'Reset filters').click();
    await expectEntries(page, messages.length);
  }
});

test('every column of every report can be shown', async ({ page, cloud }) => {
  const reports = ['callLog', 'messageLog', 'campaigns', 'dispositions', 'call-volume'];
  for (const id of [...reports, 'team-productivity']) {
    await test.step(id, async () => {
      await openReport(page, cloud, id);
      await button(header(page), 'Columns').click();
      const choices = popup(page).getByRole('checkbox');
      for (const choice of await choices.all()) {
        if (!(await choice.isChecked()) && (await choice.isEnabled())) await choice.click();
      }
      const chosen = Number(await popup(page).locator('app-count-badge').textContent());
      if (await button(popup(page), 'Apply').isEnabled()) await apply(page);
      else await button(popup(page), 'Cancel').click();
      const isGrouped = ['call-volume', 'team-productivity'].includes(id);
      await expect(columnHeaders(page)).toHaveCount(chosen + Number(isGrouped));
      await expect(rows(page).first()).toBeVisible();
      await expect(toast(page)).toHaveCount(0);
    });
  }
});

test('columns keep their order over a restart, and return to the default one', async ({
  page,
  cloud,
}) => {
  await openReport(page, cloud, 'callLog');
  const defaults = await columnHeaders(page).allTextContents();
  await button(header(page), 'Columns').click();
  await popup(page).getByRole('searchbox').fill('ringing');
  await expect(popup(page)).toContainText('No results found');
  await popup(page).getByRole('searchbox').fill(' TALK');
  await popup(page).getByRole('checkbox', { name: 'Talk' }).click();
  const column = (name: string) => popup(page).locator('.column', { hasText: name });
  await column('Direction').getByRole('button', { name: 'Hide' }).click();
  // The drag begins after some pixels.
  await column('Talk').locator('app-icon-reorder').hover();
  await page.mouse.down();
  const place = await column('Result').boundingBox();
  if (!place) throw new Error('The list has no place');
  await page.mouse.move(place.x + 20, place.y + 60, { steps: 10 });
  await page.mouse.move(place.x + 20, place.y + 4, { steps: 10 });
  await page.mouse.up();
  await expect(column('').nth(1)).toHaveText('Talk');
  await apply(page);

  const firstColumns = [/Call start time/, /Talk/, /Result/, /Contact/];
  const expectColumns = async () => {
    for (const [index, name] of firstColumns.entries()) {
      await expect(columnHeaders(page).nth(index)).toHaveText(name);
    }
  };
  await expectColumns();
  await page.reload();
  await expectColumns();
  await button(header(page).locator('app-columns-filter'), 'Reset').click();
  await expect(columnHeaders(page)).toHaveText(defaults);
});

test('breakdowns, and the periods that they allow', async ({ page, cloud }) => {
  await openReport(page, cloud, 'call-volume');
  const chip = header(page).locator('app-breakdown-filter').getByRole('button').first();
  const radio = (rank: 'Primary' | 'Secondary', name: string) =>
    popup(page)
      .getByRole('radiogroup', { name: `${rank} breakdown` })
      .getByRole('radio', { name, exact: true });
  const choose = async (primary: string, secondary = 'None') => {
    await chip.click();
    await radio('Primary', primary).check();
    await radio('Secondary', secondary).check();
    await apply(page);
    await expect(chip).toHaveText(secondary === 'None' ? primary : `${primary}, ${secondary}`);
  };
  const pairs = [
    ['Business number', 'Employee'],
    ['Campaign', 'Day'],
    ['Workgroup', 'Month'],
    ['Quarter', 'Week'],
    ['Month', 'Day of week'],
    ['Week', 'Hour'],
    ['Day of week', 'Hour of day'],
    ['Day', 'Workgroup'],
    ['Hour of day', 'Campaign'],
    ['Hour', 'Business number'],
  ] as const;
  for (const [primary, secondary] of pairs) {
    await test.step(`${primary}, ${secondary}`, async () => {
      await choose(primary, secondary);
      await expect(columnHeaders(page).first()).toHaveText(new RegExp(`^\\s*${primary}`));
      await expect(rows(page).first()).toBeVisible();
      await expect(toast(page)).toHaveCount(0);
    });
  }

  // Hours go with thirty days at most, and the other way round.
  const period = header(page).locator('app-date-filter').getByRole('button').first();
  await period.click();
  await expect(button(popup(page), 'Last 90 Days')).toBeDisabled();
  await button(popup(page), 'Last 30 days').click();
  await apply(page);
  await choose('Employee', 'Day');
  await choosePeriod(page, 'Last 90 Days');
  await chip.click();
  await expect(radio('Primary', 'Hour')).toBeDisabled();
  await expect(radio('Secondary', 'Hour')).toBeDisabled();
  await button(popup(page), 'Swap breakdowns').click();
  await expect(radio('Primary', 'Day')).toBeChecked();
  await expect(radio('Secondary', 'Employee')).toBeChecked();
  await button(popup(page), 'Cancel').click();

  // Figures that compare periods go with the last breakdown by time.
  await button(header(page), 'Columns').click();
  await popup(page).getByRole('checkbox', { name: 'Inbound dynamic' }).check();
  await apply(page);
  await expect(columnHeaders(page).filter({ hasText: 'dynamic' })).toHaveCount(1);
  await button(header(page).locator('app-breakdown-filter'), 'Reset').click();
  await expect(chip).toHaveText('Breakdown');
  await expect(columnHeaders(page).filter({ hasText: 'dynamic' })).toHaveCount(0);
});

test('a search by name, number, note and trace id, also in a hidden column', async ({
  page,
  cloud,
}) => {
  const calls = findEntries(cloud, 'call').filter(({ state }) => state === 'completed');
  const noted = calls.find(({ comment }) => comment && comment.length > 12);
  const client = cloud.scenario.contacts
    .all()
    .find(
      ({ channels, lastName, isAutomatic, isDeleted }) =>
        lastName.length > 5 &&
        !isAutomatic &&
        !isDeleted &&
        calls.some(({ clientNumber }) => channels.some(({ phone }) => phone === clientNumber)),
    );
  if (!noted?.comment || !client) throw new Error('Nobody has left a note, or called');
  const name = `${client.firstName} ${client.lastName}`;
  const phones = client.channels.flatMap(({ phone }) => phone ?? []);
  await openReport(page, cloud, 'callLog');
  await choosePeriod(page, 'Last 30 days');
  const field = header(page).getByRole('searchbox');
  const chooseKind = async (name: string) => {
    await button(header(page), 'Settings').click();
    await page.getByRole('menuitemradio', { name }).click();
    await expect(field).toBeFocused();
  };

  const countFrom = (number: string) =>
    calls.filter(({ clientNumber }) => clientNumber.includes(number)).length;
  const [number = ''] = phones;
  await field.fill(number.slice(2));
  await expectEntries(page, countFrom(number.slice(2)));
  // Nobody is found, and the text is corrected without a pause.
  await field.fill('zzzz');
  await expect(page.getByText('No matching entries')).toBeVisible();
  await field.press('Control+a');
  await page.keyboard.press('Backspace');
  await page.keyboard.type(name, { delay: 60 });
  await expect(field).toHaveValue(name);
  const namesakes = cloud.scenario.contacts
    .all()
    .filter((contact) => `${contact.firstName} ${contact.lastName}`.includes(name))
    .flatMap(({ channels }) => channels.map(({ phone }) => phone));
  const isTheirs = ({ clientNumber }: Call) => namesakes.includes(clientNumber);
  await expectEntries(page, calls.filter(isTheirs).length);

  await button(header(page), 'Columns').click();
  await popup(page).getByRole('checkbox', { name: 'Note' }).uncheck();
  await popup(page).getByRole('checkbox', { name: 'Trace ID' }).uncheck();
  await apply(page);
  await expect(columnHeaders(page).filter({ hasText: 'Note' })).toHaveCount(0);
  const text = noted.comment.slice(0, 12);
  await chooseKind('Note');
  await expect(columnHeaders(page).filter({ hasText: 'Note' })).toHaveCount(1);
  await field.fill(text);
  const isNoted = ({ comment }: Call) => comment?.toLowerCase().includes(text.toLowerCase());
  await expectEntries(page, calls.filter(isNoted).length);
  await chooseKind('Trace ID');
  await field.fill(`7:${noted.guid}`);
  await expectEntries(page, 1);

  // Each log has its own search.
  await page.getByRole('tab', { name: 'Message log' }).click();
  await expect(field).toHaveValue('');
  await expectEntries(page, findEntries(cloud, 'message', 7).length);
});

test('a single day, in another time zone and after a restart', async ({ page, cloud }) => {
  await openReport(page, cloud, 'callLog');
  const calls = findEntries(cloud, 'call').filter(({ state }) => state === 'completed');
  const chip = header(page).locator('app-date-filter').getByRole('button').first();
  const expectDay = async (date: Date, timeZone?: string) => {
    const options = { month: 'short', day: 'numeric', year: 'numeric', timeZone } as const;
    await expect(chip).toHaveText(date.toLocaleDateString('en-US', options));
    const day = showDay(date, timeZone);
    await expectEntries(page, calls.filter(({ at }) => showDay(at, timeZone) === day).length);
  };
  const yesterday = new Date(Date.now() - 24 * 60 * 60 * 1000);

  // The first click ends the period on that day, the second one leaves only the day.
  await chip.click();
  const day = popup(page).locator(
    '[id-test="date-picker-day-' + Number(showDay(yesterday).slice(8)) + '"]',
  );
  await day.last().click();
  await day.last().click();
  await expect(popup(page).getByRole('switch', { name: 'Full day' })).toBeChecked();
  await apply(page);
  await expectDay(yesterday, 'America/Chicago');
  await page.reload();
  await expectDay(yesterday, 'America/Chicago');

  await chip.click();
  await button(popup(page), 'Yesterday').click();
  await popup(page).locator('[id-test="date-range-picker-timezone-trigger"]').click();
  await page.getByRole('menuitem', { name: 'Sydney' }).click();
  await apply(page);
  await expectDay(yesterday, 'Australia/Sydney');
  await expect(rows(page).first()).toBeVisible();
  await button(header(page).locator('app-date-filter'), 'Reset').click();
  await expectEntries(page, findEntries(cloud, 'call', 7).length);
});

test('an export that is refused, one that is fetched elsewhere, and the next', async ({
  page,
  cloud,
}) => {
  await openReport(page, cloud, 'callLog');
  const csv = header(page).locator('app-report-export-panel').getByRole('button');
  const download = async () => {
    const saved = page.waitForEvent('download');
    await button(toast(page), 'Download').click();
    const file = await saved;
    const lines = (await readFile(await file.path(), 'utf8')).trim().split('\n');
    return { name: file.suggestedFilename(), lines };
  };
  const path = '*/requestlog';
  const answer = { status: 429, body: { errors: [{ message: 'Too many requests' }] } };
  const rule = cloud.control.addRule({ path, answer });
  await csv.click();
  await expect(toast(page, 'Too many requests while exporting report.')).toBeVisible();
  cloud.control.removeRules([rule]);
  await button(toast(page), 'Close').click();

  const delay = cloud.control.addRule({ path, delayInMs: 60_000, times: 1 });
  await csv.click();
  await expect(toast(page, 'File being prepared.')).toBeVisible();
  await page.goto(`${cloud.address}/ContactCenter/#/agent`);
  await expect(header(page)).toHaveCount(0);
  cloud.control.removeRules([delay]);
  await expect(toast(page, 'Your report is ready!')).toBeVisible();
  await openReport(page, cloud, 'call-volume');
  const log = await download();
  expect(log.name).toBe('Call log.csv');
  expect(log.lines.length).toBeGreaterThan(100);

  await csv.click();
  await expect(toast(page, 'Your report is ready!')).toBeVisible();
  const volume = await download();
  expect(volume.name).toBe('Call volume.csv');
  expect(volume.lines.length).toBeGreaterThan(10);
  await expect(toast(page)).toHaveCount(0);
});
