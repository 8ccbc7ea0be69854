import type { Locator, Page } from '@playwright/test';
import { expect, test } from './workbench.ts';

test.use({ timezoneId: 'America/New_York' });
// Ten days after the clock went back.
test.beforeEach(({ page }) => page.clock.install({ time: '2026-11-11T10:20:05-05:00' }));

const fullDay = (section: Locator) => section.getByRole('switch', { name: 'Full day' });
const preset = (section: Locator, name: string) => section.getByRole('button', { name });
const chosenPreset = (section: Locator) =>
  section.locator('.date-range-picker-list [aria-pressed="true"]');
const day = (section: Locator, month: 'left' | 'right', number: number) =>
  section
    .locator('app-date-picker-item')
    .nth(month === 'left' ? 0 : 1)
    .getByRole('button', { name: String(number), exact: true });
const part = (section: Locator, row: 'Start' | 'End', name: string) =>
  section.getByRole('group', { name: row }).getByRole('textbox', { name });

/** To be polled: the page shows it in its next turn. */
async function applied(section: Locator): Promise<unknown> {
  await preset(section, 'Apply').click();
  return JSON.parse((await section.getByRole('status').textContent()) ?? '');
}

test('a preset brings full days, and an edit by hand ends both', async ({ openSection }) => {
  const section = await openSection('periods');
  await expect(chosenPreset(section)).toHaveText('Last 7 days');
  await expect(fullDay(section)).toBeChecked();
  await expect(part(section, 'Start', 'Hour')).toBeDisabled();

  await day(section, 'left', 20).click();
  await expect(chosenPreset(section)).toHaveCount(0);
  await expect(fullDay(section)).not.toBeChecked();
  await expect(part(section, 'Start', 'Hour')).toBeEnabled();

  // Without a preset, full days stay over an edit.
  await fullDay(section).click();
  await day(section, 'right', 9).click();
  await expect(fullDay(section)).toBeChecked();
  await expect
    .poll(() => applied(section))
    .toEqual({
      dates: ['2026-10-20T00:00:00.000-04:00', '2026-11-09T23:59:59.999-05:00'],
      fullDay: true,
      timezoneId: 'America/New_York',
      periodId: null,
    });

  await preset(section, 'Yesterday').click();
  await expect(chosenPreset(section)).toHaveText('Yesterday');
  await fullDay(section).click();
  await expect(chosenPreset(section)).toHaveCount(0);
});

test('thirty days are thirty also when one of them had 25 hours', async ({ page, openSection }) => {
  const section = await openSection('periods');
  await preset(section, 'Last 30 days').click();
  await expect
    .poll(() => applied(section))
    .toMatchObject({
      dates: ['2026-10-13T00:00:00.000-04:00', '2026-11-11T23:59:59.999-05:00'],
      periodId: '30days',
    });
  await day(section, 'left', 12).click();
  await expect(preset(section, 'Apply')).toBeDisabled();
  await preset(section, 'Last 90 Days').hover({ force: true });
  await expect(page.getByRole('tooltip')).toHaveText(
    'To select a period beyond 30 days, choose a breakdown with a larger timeframe than the current one',
  );
  await preset(section, 'All time').click();
  await expect(preset(section, 'Apply')).toBeDisabled();
});

async function chooseTimezone(page: Page, section: Locator, name: string): Promise<void> {
  await section.locator('[id-test="date-range-picker-timezone-trigger"]').click();
  await page.getByRole('menuitem', { name }).click();
}

test('a preset has the days of the zone, other dates keep what the clocks show', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  await preset(section, 'Today').click();
  await chooseTimezone(page, section, 'Asia/Tokyo');
  await expect(chosenPreset(section)).toHaveText('Today');
  // There it is past midnight.
  await expect(section.locator('[aria-current="date"]')).toHaveText('12');
  await expect
    .poll(() => applied(section))
    .toEqual({
      dates: ['2026-11-12T00:00:00.000+09:00', '2026-11-12T23:59:59.999+09:00'],
      fullDay: true,
      timezoneId: 'Asia/Tokyo',
      periodId: 'today',
    });
  await expect(day(section, 'right', 12)).toBeEnabled();

  await preset(section, 'Yesterday').click();
  await fullDay(section).click();
  await chooseTimezone(page, section, 'Australia/Sydney');
  await expect
    .poll(() => applied(section))
    .toMatchObject({
      dates: ['2026-11-11T00:00:00.000+11:00', '2026-11-11T23:59:59.999+11:00'],
      periodId: null,
    });
});

test('a single day is selected as a whole, unless it has times', async ({ openSection }) => {
  const section = await openSection('periods');
  await day(section, 'right', 7).click();
  await expect(fullDay(section)).not.toBeChecked();
  await day(section, 'right', 7).click();
  await expect(fullDay(section)).toBeChecked();
  await expect
    .poll(() => applied(section))
    .toMatchObject({
      dates: ['2026-11-07T00:00:00.000-05:00', '2026-11-07T23:59:59.999-05:00'],
      fullDay: true,
    });
});

test('a typed range goes on by itself and stays in order', async ({ page, openSection }) => {
  const section = await openSection('periods');
  await fullDay(section).click();
  await part(section, 'Start', 'Month').click();
  await page.keyboard.type('11102026');
  await expect(part(section, 'Start', 'Hour')).toBeFocused();
  await page.keyboard.type('0915');
  await expect(part(section, 'End', 'Month')).toBeFocused();
  await page.keyboard.type('11102026');
  await expect(part(section, 'End', 'Hour')).toBeFocused();
  await page.keyboard.type('0830');
  await expect(part(section, 'End', 'Minute')).not.toBeFocused();
  await section.getByRole('group', { name: 'End' }).getByRole('button', { name: 'AM' }).click();
  // The end cannot lie before the start, so the start gives way.
  await expect(part(section, 'Start', 'Hour')).toHaveValue('08');
  await expect(part(section, 'Start', 'Minute')).toHaveValue('30');

  await part(section, 'Start', 'Day').click();
  await page.keyboard.type('11');
  await page.keyboard.type('2026');
  await expect(part(section, 'End', 'Day')).toHaveValue('11');
  await expect
    .poll(() => applied(section))
    .toMatchObject({
      dates: [
        expect.stringContaining('2026-11-11T08:30:00'),
        expect.stringContaining('2026-11-11T08:30:00'),
      ],
      fullDay: false,
    });
});

test('an end of today stops at the present minute of the zone', async ({ page, openSection }) => {
  const section = await openSection('periods');
  await preset(section, 'Today').click();
  await fullDay(section).click();
  await expect(part(section, 'End', 'Hour')).toHaveValue('10');
  await expect(part(section, 'End', 'Minute')).toHaveValue(/2[01]/);
  await chooseTimezone(page, section, 'America/Los Angeles');
  await expect(part(section, 'End', 'Hour')).toHaveValue('07');
  await chooseTimezone(page, section, 'America/New York');
  await expect(part(section, 'End', 'Hour')).toHaveValue('10');
});

test('days chosen with two clicks are whole, though today stopped at the present minute', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  const endHour = part(section, 'End', 'Hour');
  await day(section, 'left', 15).click();
  await expect(endHour).toHaveValue('10');
  await day(section, 'left', 20).click();
  await expect(endHour).toHaveValue('11');
  await expect
    .poll(() => applied(section))
    .toMatchObject({
      dates: ['2026-10-15T00:00:00.000-04:00', '2026-10-20T23:59:59.999-04:00'],
    });

  await day(section, 'right', 11).click();
  await expect(endHour).toHaveValue('10');
  // In Tokyo it is the 12th already.
  await chooseTimezone(page, section, 'Asia/Tokyo');
  await expect(endHour).toHaveValue('11');

  // A time that was typed goes along.
  await endHour.click();
  await page.keyboard.type('0500');
  await day(section, 'right', 4).click();
  await expect
    .poll(() => applied(section))
    .toMatchObject({ dates: [expect.anything(), '2026-11-04T17:00:00.999+09:00'] });
});

test('the calendars turn together and keep room for one another', async ({ openSection }) => {
  const section = await openSection('periods');
  const months = section.locator('[id-test="date-picker-header-date"]');
  await expect(months).toHaveText([/October 2026/, /November 2026/]);
  await expect(section.getByRole('button', { name: 'Next month' })).toBeDisabled();
  await section.getByRole('button', { name: 'Previous month' }).click();
  await expect(months).toHaveText([/September 2026/, /October 2026/]);

  await months.first().press('Enter');
  await expect(months.last()).toBeDisabled();
  await expect(section.getByRole('button', { name: 'Nov' })).toBeDisabled();
  await section.getByRole('button', { name: 'Previous year' }).click();
  await section.getByRole('button', { name: 'Dec' }).press('Enter');
  await expect(months).toHaveText([/December 2025/, /January 2026/]);
  await expect(months.first()).toBeFocused();
});

test('the arrow keys go on into the next month, and stop at the last day allowed', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  await day(section, 'left', 31).focus();
  await page.keyboard.press('ArrowRight');
  await expect(day(section, 'right', 1)).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  await expect(day(section, 'right', 8)).toBeFocused(); // today is the 11th
  await day(section, 'left', 1).focus();
  await page.keyboard.press('ArrowUp');
  await expect(day(section, 'left', 24)).toBeFocused();
  await expect(section).toContainText('September 2026');
});

test('a click picks no day that comes under the pointer while the month turns', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  const months = section.locator('[id-test="date-picker-header-date"]');
  await expect(part(section, 'Start', 'Day')).toHaveValue('05');
  await day(section, 'left', 7).hover();
  await page.mouse.down();
  await section.getByRole('button', { name: 'Previous month' }).dispatchEvent('click');
  await expect(months).toHaveText([/September 2026/, /October 2026/]);
  await page.mouse.up();
  await expect(chosenPreset(section)).toHaveText('Last 7 days');
  await expect(part(section, 'Start', 'Day')).toHaveValue('05');
});

test('the days stay where they are while a range is picked', async ({ openSection }) => {
  const section = await openSection('date-pickers');
  const months = section.locator('[id-test="date-picker-header-date"]');
  await day(section, 'left', 10).click();
  await expect(part(section, 'Start', 'Day')).toHaveValue('10');
  await day(section, 'left', 20).click();
  await expect(part(section, 'End', 'Day')).toHaveValue('20');
  await expect(months).toHaveText([/October 2026/, /November 2026/]);
});

test('in a menu, the picker opens on what was applied and outlives the choice of a zone', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  await section.getByRole('button', { name: 'Previous month' }).click();
  await day(section, 'left', 7).click();
  await day(section, 'left', 21).click();
  await applied(section);

  await section.getByRole('button', { name: 'In a menu' }).click();
  const picker = page.locator('.cdk-overlay-container app-date-range-picker');
  await expect(part(picker, 'Start', 'Day')).toHaveValue('07');
  await expect(part(picker, 'End', 'Day')).toHaveValue('21');
  await expect(day(picker, 'right', 21)).toHaveAttribute('aria-pressed', 'true');
  await chooseTimezone(page, picker, 'Europe/Vienna');
  await expect(picker).toContainText('Europe/Vienna');
  await expect(part(picker, 'End', 'Day')).toHaveValue('21');
  await picker.getByRole('button', { name: 'Cancel' }).click();
  await expect(picker).toHaveCount(0);
});
