/*
 * Tests the date range picker against a fixed clock and time zone, so expected periods can be
 * written as exact times with their offsets. The helpers find presets, days and time fields within
 * a given picker, which lets the last test use them for a picker in a menu too. Most tests select
 * or type something, then poll `applyPeriod` and compare the JSON that the page shows for the
 * applied period. They start with "Last 7 days", 5 to 11 November, as full days, with October on
 * the left and November on the right.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './workbench.ts';

// New York is at -04:00 for the October dates below and at -05:00 from 2 November on, so one
// period can have two offsets.
test.use({ timezoneId: 'America/New_York' });
// Ten days after the end of daylight saving time.
test.beforeEach(({ page }) => page.clock.install({ time: '2026-11-11T10:20:05-05:00' }));

const fullDay = (section: Locator) => section.getByRole('switch', { name: 'Full day' });
/**
 * The name matches any part of a label and ignores case. Buttons that aren't presets, such as
 * Apply, are found this way too.
 */
const preset = (section: Locator, name: string) => section.getByRole('button', { name });
const chosenPreset = (section: Locator) =>
  section.locator('.date-range-picker-list [aria-pressed="true"]');
/**
 * The exact name matters here: a plain "1" would also find 10 to 19, 21 and 31.
 */
const day = (section: Locator, month: 'left' | 'right', number: number) =>
  section
    .locator('app-date-picker-item')
    .nth(month === 'left' ? 0 : 1)
    .getByRole('button', { name: String(number), exact: true });
const part = (section: Locator, row: 'Start' | 'End', name: string) =>
  section.getByRole('group', { name: row }).getByRole('textbox', { name });

/** Applies and returns the period. Use `expect.poll`, because the page shows it with a delay. */
async function applyPeriod(section: Locator): Promise<unknown> {
  // Each try of a poll clicks Apply again before it reads the status, so Apply must stay enabled
  // while polling.
  await preset(section, 'Apply').click();
  return JSON.parse((await section.getByRole('status').textContent()) ?? '');
}

test('a preset selects full days, and a click on a day ends both', async ({ openSection }) => {
  const section = await openSection('periods');
  await expect(chosenPreset(section)).toHaveText('Last 7 days');
  await expect(fullDay(section)).toBeChecked();
  await expect(part(section, 'Start', 'Hour')).toBeDisabled();

  // The preset had switched "Full day" on, so replacing the preset with a single day switches it
  // off again and unlocks the time fields.
  await day(section, 'left', 20).click();
  await expect(chosenPreset(section)).toHaveCount(0);
  await expect(fullDay(section)).not.toBeChecked();
  await expect(part(section, 'Start', 'Hour')).toBeEnabled();

  // If the user has switched "Full day" on, a click on a day doesn't switch it off.
  await fullDay(section).click();
  await day(section, 'right', 9).click();
  await expect(fullDay(section)).toBeChecked();
  await expect
    .poll(() => applyPeriod(section))
    .toEqual({
      dates: ['2026-10-20T00:00:00.000-04:00', '2026-11-09T23:59:59.999-05:00'],
      fullDay: true,
      timezoneId: 'America/New_York',
      periodId: null,
    });

  await preset(section, 'Yesterday').click();
  await expect(chosenPreset(section)).toHaveText('Yesterday');
  // A preset stands for full days, so without "Full day" the period no longer counts as
  // "Yesterday".
  await fullDay(section).click();
  await expect(chosenPreset(section)).toHaveCount(0);
});

test('"Last 30 days" contains 30 days, even if one of them had 25 hours', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  // 13 to 31 October are 19 days, and 11 in November make 30. Going back 29 times 24 hours from
  // midnight on 11 November would end at 01:00 on 13 October, because 1 November had 25 hours.
  await preset(section, 'Last 30 days').click();
  await expect
    .poll(() => applyPeriod(section))
    .toMatchObject({
      dates: ['2026-10-13T00:00:00.000-04:00', '2026-11-11T23:59:59.999-05:00'],
      periodId: '30days',
    });
  // The 12th is one day before the start of the longest allowed period, which is enough to disable
  // Apply.
  await day(section, 'left', 12).click();
  await expect(preset(section, 'Apply')).toBeDisabled();
  await preset(section, 'Last 90 Days').hover({ force: true });
  await expect(page.getByRole('tooltip')).toHaveText(
    'To select a period beyond 30 days, choose a breakdown with a larger timeframe than the current one',
  );
  // This preset can be clicked, unlike "Last 90 Days", but its period is too long as well, so
  // Apply stays disabled.
  await preset(section, 'All time').click();
  await expect(preset(section, 'Apply')).toBeDisabled();
});

async function chooseTimezone(page: Page, section: Locator, name: string): Promise<void> {
  // The trigger belongs to the given picker, but its menu opens in an overlay, so the menu items
  // are looked up on the whole page.
  await section.locator('[id-test="date-range-picker-timezone-trigger"]').click();
  await page.getByRole('menuitem', { name }).click();
}

test('after a change of time zone, a preset is recalculated, and other periods keep their dates', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  await preset(section, 'Today').click();
  // 10:20 in New York is 15:20 UTC, which is 00:20 on 12 November in Tokyo.
  await chooseTimezone(page, section, 'Asia/Tokyo');
  await expect(chosenPreset(section)).toHaveText('Today');
  // It is already the next day in Tokyo.
  await expect(section.locator('[aria-current="date"]')).toHaveText('12');
  await expect
    .poll(() => applyPeriod(section))
    .toEqual({
      dates: ['2026-11-12T00:00:00.000+09:00', '2026-11-12T23:59:59.999+09:00'],
      fullDay: true,
      timezoneId: 'Asia/Tokyo',
      periodId: 'today',
    });
  // The last day that can be selected follows the time zone too: the 12th is still in the future
  // in New York.
  await expect(day(section, 'right', 12)).toBeEnabled();

  await preset(section, 'Yesterday').click();
  // Yesterday is the 11th in Tokyo. Switching "Full day" off removes the preset, so the change to
  // Sydney keeps the date and the clock times and replaces only the offset, +09:00 by +11:00.
  await fullDay(section).click();
  await chooseTimezone(page, section, 'Australia/Sydney');
  await expect
    .poll(() => applyPeriod(section))
    .toMatchObject({
      dates: ['2026-11-11T00:00:00.000+11:00', '2026-11-11T23:59:59.999+11:00'],
      periodId: null,
    });
});

test('selecting the same day twice switches "Full day" on', async ({ openSection }) => {
  const section = await openSection('periods');
  // The first click starts a period that isn't a full day yet. The second makes the 7th both its
  // first and its last day, which selects the day from midnight to midnight.
  await day(section, 'right', 7).click();
  await expect(fullDay(section)).not.toBeChecked();
  await day(section, 'right', 7).click();
  await expect(fullDay(section)).toBeChecked();
  await expect
    .poll(() => applyPeriod(section))
    .toMatchObject({
      dates: ['2026-11-07T00:00:00.000-05:00', '2026-11-07T23:59:59.999-05:00'],
      fullDay: true,
    });
});

test('typing a period moves the focus through all fields, and keeps the start before the end', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  // The time fields are disabled while "Full day" is on, so it has to go off before anything is
  // typed.
  await fullDay(section).click();
  await part(section, 'Start', 'Month').click();
  // The digits fill month 11, day 10 and year 2026. A field passes the focus on when it is full,
  // so no Tab is needed.
  await page.keyboard.type('11102026');
  await expect(part(section, 'Start', 'Hour')).toBeFocused();
  await page.keyboard.type('0915');
  await expect(part(section, 'End', 'Month')).toBeFocused();
  await page.keyboard.type('11102026');
  await expect(part(section, 'End', 'Hour')).toBeFocused();
  await page.keyboard.type('0830');
  await expect(part(section, 'End', 'Minute')).not.toBeFocused();
  // AM makes the end 08:30 in the morning, which is before the typed start of 09:15.
  await section.getByRole('group', { name: 'End' }).getByRole('button', { name: 'AM' }).click();
  // The new end is earlier than the start, so the start moves to the same time.
  await expect(part(section, 'Start', 'Hour')).toHaveValue('08');
  await expect(part(section, 'Start', 'Minute')).toHaveValue('30');

  await part(section, 'Start', 'Day').click();
  // A start on the 11th at 08:30 would be later than the end on the 10th, so this time the end
  // moves. Both are then 08:30 on the 11th.
  await page.keyboard.type('11');
  await page.keyboard.type('2026');
  await expect(part(section, 'End', 'Day')).toHaveValue('11');
  await expect
    .poll(() => applyPeriod(section))
    .toMatchObject({
      dates: [
        expect.stringContaining('2026-11-11T08:30:00'),
        expect.stringContaining('2026-11-11T08:30:00'),
      ],
      fullDay: false,
    });
});

test('a period that includes today ends at the current time of the time zone', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  await preset(section, 'Today').click();
  // Without "Full day", a period that includes today can't last until midnight, so its end becomes
  // the current time.
  await fullDay(section).click();
  await expect(part(section, 'End', 'Hour')).toHaveValue('10');
  // The installed clock keeps running from 10:20:05, so the minute can change to 21 during the
  // test.
  await expect(part(section, 'End', 'Minute')).toHaveValue(/2[01]/);
  // The end follows the current time instead of keeping its hour: 10:20 in New York is 07:20 in
  // Los Angeles, and the way back gives 10 again.
  await chooseTimezone(page, section, 'America/Los Angeles');
  await expect(part(section, 'End', 'Hour')).toHaveValue('07');
  await chooseTimezone(page, section, 'America/New York');
  await expect(part(section, 'End', 'Hour')).toHaveValue('10');
});

test('a period that ended now lasts until midnight after the user has typed an earlier last day', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  const endHour = part(section, 'End', 'Hour');
  await fullDay(section).click();
  await expect(endHour).toHaveValue('10');
  await part(section, 'End', 'Month').click();
  await page.keyboard.type('1110');
  // The month and the day have passed the focus on to the year, which is already right, so Tab
  // skips it. The end is now on a past day and moves from the current time to 23:59.
  await page.keyboard.press('Tab');
  await expect(endHour).toBeFocused();
  await expect(part(section, 'End', 'Minute')).toHaveValue('59');
  // Passing through the hour without typing doesn't count as a typed time, so the end keeps its
  // last millisecond.
  await page.keyboard.press('Tab');
  await expect
    .poll(() => applyPeriod(section))
    .toMatchObject({ dates: [expect.anything(), '2026-11-10T23:59:59.999-05:00'] });
});

test('two clicks on days select whole days, although the first period ended at the current time', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  const endHour = part(section, 'End', 'Hour');
  await day(section, 'left', 15).click();
  // After one click the period ends now, at 10. The second click sets a past last day, and the
  // hour 11 then stands for 11:59 PM.
  await expect(endHour).toHaveValue('10');
  await day(section, 'left', 20).click();
  await expect(endHour).toHaveValue('11');
  await expect
    .poll(() => applyPeriod(section))
    .toMatchObject({
      dates: ['2026-10-15T00:00:00.000-04:00', '2026-10-20T23:59:59.999-04:00'],
    });

  await day(section, 'right', 11).click();
  await expect(endHour).toHaveValue('10');
  // In Tokyo it is already the 12th, so the 11th is a whole day.
  await chooseTimezone(page, section, 'Asia/Tokyo');
  await expect(endHour).toHaveValue('11');

  // A typed time is kept when the user selects another day.
  await endHour.click();
  // The end was 11:59 PM, and typing changes only the digits, so 05:00 means 5 PM. That is why
  // 17:00 is expected on the 4th and not the end of the day.
  await page.keyboard.type('0500');
  await day(section, 'right', 4).click();
  await expect
    .poll(() => applyPeriod(section))
    .toMatchObject({ dates: [expect.anything(), '2026-11-04T17:00:00.999+09:00'] });
});

test('a typed time is kept, even if a day is clicked before the next render', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  await day(section, 'left', 15).click();
  await day(section, 'left', 20).click();
  await expect(part(section, 'End', 'Hour')).toHaveValue('11');
  await part(section, 'End', 'Hour').click();
  await page.keyboard.type('05');
  // The handle lets one `evaluate` call reach both the minute field and the day button. Separate
  // Playwright actions would leave the page time to render between them.
  const minute = await part(section, 'End', 'Minute').elementHandle();
  await day(section, 'right', 4).evaluate((dayButton: HTMLElement, minuteField) => {
    // Setting `value` from a script fires no event, so the `input` event has to be sent by hand.
    // The day is clicked in the same run of the script, when the picker has had no chance to
    // render the 30 yet.
    Object.assign(minuteField ?? {}, { value: '30' });
    minuteField?.dispatchEvent(new InputEvent('input', { bubbles: true }));
    dayButton.click();
  }, minute);
  await expect
    .poll(() => applyPeriod(section))
    .toMatchObject({ dates: [expect.anything(), '2026-11-04T17:30:00.999-05:00'] });
});

test('both calendars always show consecutive months', async ({ openSection }) => {
  const section = await openSection('periods');
  const months = section.locator('[id-test="date-picker-header-date"]');
  await expect(months).toHaveText([/October 2026/, /November 2026/]);
  // November is the current month and already on the right, so the calendars can't go further.
  await expect(section.getByRole('button', { name: 'Next month' })).toBeDisabled();
  await section.getByRole('button', { name: 'Previous month' }).click();
  await expect(months).toHaveText([/September 2026/, /October 2026/]);

  await months.first().press('Enter');
  await expect(months.last()).toBeDisabled();
  // November on the left would put December 2026, a future month, on the right.
  await expect(section.getByRole('button', { name: 'Nov' })).toBeDisabled();
  await section.getByRole('button', { name: 'Previous year' }).click();
  const december = section.getByRole('button', { name: 'Dec' });
  await expect(december).toBeEnabled(); // December 2026 is disabled and can't take the focus.
  // December 2025 on the left puts January of the next year on the right. The focus must return to
  // the header that opened the list of months.
  await december.press('Enter');
  await expect(months).toHaveText([/December 2025/, /January 2026/]);
  await expect(months.first()).toBeFocused();
});

test('the arrow keys move into the next month, but not past today', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  await day(section, 'left', 31).focus();
  await page.keyboard.press('ArrowRight');
  await expect(day(section, 'right', 1)).toBeFocused();
  await page.keyboard.press('ArrowDown');
  // The first press goes from the 1st to the 8th. The second would reach the 15th, which is after
  // today, so the focus stays.
  await page.keyboard.press('ArrowDown');
  await expect(day(section, 'right', 8)).toBeFocused(); // Today is the 11th.
  await day(section, 'left', 1).focus();
  // A week before 1 October is 24 September, so the left calendar has to go back a month to show
  // it.
  await page.keyboard.press('ArrowUp');
  await expect(day(section, 'left', 24)).toBeFocused();
  await expect(section).toContainText('September 2026');
});

test('a click selects no day if the month changes before the mouse button is released', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  const months = section.locator('[id-test="date-picker-header-date"]');
  await expect(part(section, 'Start', 'Day')).toHaveValue('05');
  await day(section, 'left', 7).hover();
  await page.mouse.down();
  // The event is sent directly, because the real mouse button is still held down on the 7th.
  await section.getByRole('button', { name: 'Previous month' }).dispatchEvent('click');
  await expect(months).toHaveText([/September 2026/, /October 2026/]);
  // The button is released where it was pressed, but another month is there now. No day may be
  // selected, so the preset and its start on the 5th must remain.
  await page.mouse.up();
  await expect(chosenPreset(section)).toHaveText('Last 7 days');
  await expect(part(section, 'Start', 'Day')).toHaveValue('05');
});

test("the months don't change while the user selects a period", async ({ openSection }) => {
  const section = await openSection('date-pickers');
  const months = section.locator('[id-test="date-picker-header-date"]');
  await day(section, 'left', 10).click();
  // Waiting for the fields first makes sure that each click has taken effect before the months are
  // compared.
  await expect(part(section, 'Start', 'Day')).toHaveValue('10');
  await day(section, 'left', 20).click();
  await expect(part(section, 'End', 'Day')).toHaveValue('20');
  await expect(months).toHaveText([/October 2026/, /November 2026/]);
});

test('a date picker in a menu opens with the applied period, and stays open when the time zone changes', async ({
  page,
  openSection,
}) => {
  const section = await openSection('periods');
  // The left calendar now shows September, so the two days below are 7 and 21 September.
  await section.getByRole('button', { name: 'Previous month' }).click();
  await day(section, 'left', 7).click();
  await day(section, 'left', 21).click();
  // Only the click on Apply matters here, so the returned period is ignored.
  await applyPeriod(section);

  await section.getByRole('button', { name: 'In a menu' }).click();
  // The section has a date range picker of its own, so the search is limited to the overlay.
  const picker = page.locator('.cdk-overlay-container app-date-range-picker');
  await expect(part(picker, 'Start', 'Day')).toHaveValue('07');
  await expect(part(picker, 'End', 'Day')).toHaveValue('21');
  // The picker opens with the month of the applied end on the right, which here is September.
  await expect(day(picker, 'right', 21)).toHaveAttribute('aria-pressed', 'true');
  // The list of time zones is a menu opened from within a menu, and a choice there must close only
  // the inner one.
  await chooseTimezone(page, picker, 'Europe/Vienna');
  await expect(picker).toContainText('Europe/Vienna');
  await expect(part(picker, 'End', 'Day')).toHaveValue('21');
  await picker.getByRole('button', { name: 'Cancel' }).click();
  await expect(picker).toHaveCount(0);
});
