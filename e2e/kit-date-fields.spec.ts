/*
 * Tests the date and time fields of the workbench by typing into their separate parts and
 * comparing the value that the sample shows beside them. Each test opens the same section and
 * picks a sample by its test id: with a value, empty or bounded. Keys go to whatever has the
 * focus, so a single typed string also tests how the field moves from part to part. Values out of
 * range are expected to be corrected, not refused.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from './workbench.ts';

const part = (sample: Locator, name: string) => sample.getByRole('textbox', { name });
/**
 * Shows the field's current value as text, and "null" when there is none.
 */
const value = (sample: Locator) => sample.getByRole('status');

test('typing a date moves the focus to the next part, and keeps the time and the offset', async ({
  page,
  openSection,
}) => {
  const section = await openSection('date-fields');
  const sample = section.getByTestId('date');
  await part(sample, 'Month').click();
  await page.keyboard.type('02');
  await expect(part(sample, 'Day')).toBeFocused();
  // The day takes the first two digits and the year the other four: 29 and 2024. No key is pressed
  // in between.
  await page.keyboard.type('292024');
  await expect(value(sample)).toHaveText('2024-02-29T08:15:00.000+02:00');
  await expect(part(sample, 'Year')).not.toBeFocused();

  // Only the year is typed, but the day changes too because 2023 has no February 29.
  await part(sample, 'Year').click();
  await page.keyboard.type('2023');
  await expect(value(sample)).toHaveText('2023-02-28T08:15:00.000+02:00');
  await expect(part(sample, 'Day')).toHaveValue('28');

  await part(sample, 'Month').click();
  // There is no month 13, so the part changes to 12.
  await page.keyboard.type('13');
  await expect(part(sample, 'Month')).toHaveValue('12');
  // Two digits have already moved the focus on to the day. The arrow keys may only move it back,
  // and must leave the date at December 28.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('ArrowLeft');
  await expect(value(sample)).toHaveText('2023-12-28T08:15:00.000+02:00');
  await sample.getByRole('button', { name: 'Clear' }).click();
  await expect(value(sample)).toHaveText('null');
  await expect(part(sample, 'Month')).toHaveValue('');
});

test('typing replaces the content of a part that was reached with an arrow key', async ({
  page,
  openSection,
}) => {
  const section = await openSection('date-fields');
  const sample = section.getByTestId('date');
  await part(sample, 'Day').click();
  await page.keyboard.press('ArrowLeft');
  // The old digits must be replaced, not extended, although no click has selected them. Two digits
  // then move the focus on as usual.
  await page.keyboard.type('03');
  await expect(part(sample, 'Month')).toHaveValue('03');
  await expect(part(sample, 'Day')).toBeFocused();
});

test('the user can also type the separators of a date or time', async ({ page, openSection }) => {
  const section = await openSection('date-fields');
  const date = section.getByTestId('date');
  // A separator ends a part early, so "1/" becomes 01. After two digits, as in "12/", the focus
  // has already moved, and the separator must not skip the day as well.
  for (const [text, day] of [
    ['1/1/2027', '2027-01-01'],
    ['12/31/2026', '2026-12-31'],
    ['2-03-2027', '2027-02-03'],
    ['10.4.2027', '2027-10-04'],
  ] as const) {
    await part(date, 'Month').click();
    await page.keyboard.type(text);
    await expect(value(date)).toHaveText(`${day}T08:15:00.000+02:00`);
  }
  const time = section.getByTestId('bounded time');
  await part(time, 'Hour').click();
  // The colon ends the hour after one digit, so this gives 09:30 and not hour 93.
  await page.keyboard.type('9:30');
  await expect(value(time)).toHaveText('09:30:00');
});

test('an empty field gets a value only when the date is complete, with the current time in UTC', async ({
  page,
  openSection,
}) => {
  const section = await openSection('date-fields');
  const sample = section.getByTestId('empty date');
  await part(sample, 'Month').click();
  await page.keyboard.type('5');
  // One digit doesn't move the focus by itself here. Leaving the part fills it up to "05".
  await page.keyboard.press('Tab');
  await expect(part(sample, 'Month')).toHaveValue('05');
  await page.keyboard.type('10');
  await expect(value(sample)).toHaveText('null');
  await page.keyboard.type('2024');
  // The time isn't known in advance, so only its form is checked.
  await expect(value(sample)).toHaveText(/^2024-05-10T\d\d:\d\d:\d\d\.\d{3}Z$/);
});

test('a date outside the bounds is changed to the nearest bound, even if that is already the value', async ({
  page,
  openSection,
}) => {
  const section = await openSection('date-fields');
  const sample = section.getByTestId('bounded date');
  // May 1 is past the last allowed day, March 20. In the second round the value is already March
  // 20 and doesn't change, but the typed "05" must still be turned back into "03".
  for (let attempt = 0; attempt < 2; attempt += 1) {
    await part(sample, 'Month').click();
    await page.keyboard.type('05012026');
    await expect(value(sample)).toHaveText('2026-03-20T10:00:00.000Z');
    await expect(part(sample, 'Month')).toHaveValue('03');
  }
});

test('the calendar opens without a selected day, and only "Apply" changes the date', async ({
  page,
  openSection,
}) => {
  const section = await openSection('date-fields');
  const sample = section.getByTestId('date');
  const open = sample.getByRole('button', { name: 'Select date' });
  const apply = page.getByRole('button', { name: 'Apply' });
  await open.click();
  await expect(apply).toBeDisabled();
  await page.getByRole('button', { name: '10', exact: true }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(apply).toHaveCount(0);

  await open.press('Enter');
  // The day picked before "Cancel" must be forgotten, so there is nothing to apply yet.
  await expect(apply).toBeDisabled();
  // Only the day that Tab would reach has this tabindex. The arrow keys move on from there.
  await page.locator('[tabindex="0"].date-picker-item').focus();
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  // The test doesn't know which day the arrow key reaches, so it reads the selected one. The
  // calendar shows "3" where the field shows "03", hence the padding.
  const day = await page.locator('.item-active').textContent();
  await apply.press('Enter');
  await expect(part(sample, 'Day')).toHaveValue((day ?? '').trim().padStart(2, '0'));
});

test('a typed time is complete only with "AM" or "PM"', async ({ page, openSection }) => {
  const section = await openSection('date-fields');
  const empty = section.getByTestId('empty time');
  await part(empty, 'Hour').click();
  await page.keyboard.type('0930');
  await expect(value(empty)).toHaveText('null');
  await empty.getByRole('button', { name: 'PM' }).click();
  await expect(value(empty)).toHaveText('21:30:00');
  await part(empty, 'Hour').click();
  // Hour 15 is accepted and shown as 03 with "PM", while 75 minutes are reduced to 59. The result
  // is 15:59.
  await page.keyboard.type('1575');
  await expect(value(empty)).toHaveText('15:59:00');
  await expect(part(empty, 'Hour')).toHaveValue('03');

  const bounded = section.getByTestId('bounded time');
  await part(bounded, 'Minute').click();
  await page.keyboard.type('45');
  await expect(value(bounded)).toHaveText('10:45:00');
  // "PM" would turn 10:45 into 22:45, which is past the bound. The value becomes 11:30, so "AM"
  // has to be shown as pressed again.
  await bounded.getByRole('button', { name: 'PM' }).click();
  await expect(value(bounded)).toHaveText('11:30:00');
  await expect(bounded.getByRole('button', { name: 'AM' })).toHaveAttribute('aria-pressed', 'true');
});
