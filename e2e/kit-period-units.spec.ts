/*
 * Edits a number and its unit, and compares two places after each step: the field, which shows
 * what the user sees, and the status, which shows the value that reached the form. The two can
 * differ for a moment while a number is being corrected. Each test starts from a newly opened
 * section, where the period is 45 minutes.
 */
import { expect, test } from './workbench.ts';

test('changing the unit of a period limits its number', async ({ page, openSection }) => {
  const section = await openSection('period-units');
  const choice = section.getByTestId('choice');
  const [field, value] = [choice.getByRole('spinbutton'), choice.getByRole('status')];
  await choice.getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Hours' }).click();
  // 45 is too many for hours, so the change of unit lowers it to 23 in the form and in the field.
  await expect(value).toHaveText('23 hours');
  await expect(field).toHaveValue('23');

  // Leaving the field drops the fraction, so 2.5 becomes 2. An empty field, tried next, gets the
  // last number back.
  await field.fill('2.5');
  await field.blur();
  await expect(field).toHaveValue('2');
  await expect(value).toHaveText('2 hours');

  await field.fill('');
  await field.blur();
  await expect(field).toHaveValue('2');
  await expect(value).toHaveText('2 hours');
});

test('Escape restores the number that the field and the form had before the edit', async ({
  page,
  openSection,
}) => {
  const choice = (await openSection('period-units')).getByTestId('choice');
  const [field, value] = [choice.getByRole('spinbutton'), choice.getByRole('status')];
  await field.fill('15');
  await expect(value).toHaveText('15 minutes');
  await page.mouse.wheel(0, 100);
  await expect(field).toHaveValue('15');
  await field.press('Escape');
  await expect(field).toHaveValue('45');
  await expect(value).toHaveText('45 minutes');
  // Leaving the field after Escape must not send the discarded 15 to the form again.
  await field.blur();
  await expect(value).toHaveText('45 minutes');

  const unit = choice.getByRole('button');
  await unit.click();
  await page.getByRole('menuitem', { name: 'Seconds' }).click();
  await expect(value).toHaveText('45 seconds');
  await field.fill('20');
  await expect(value).toHaveText('20 seconds');
  // The key press moves the focus from the field to the unit button. Escape there still undoes the
  // whole edit, both the 20 and the change to seconds.
  await unit.press('Escape');
  await expect(field).toHaveValue('45');
  await expect(value).toHaveText('45 minutes');
});

test('a number above the limit reaches the form only after it was corrected', async ({
  page,
  openSection,
}) => {
  const section = await openSection('period-units');
  const seconds = section.getByTestId('seconds');
  const field = seconds.getByRole('spinbutton');
  await expect(seconds.getByRole('button')).toBeDisabled();
  await field.fill('3500');
  await expect(seconds.getByRole('status')).toHaveText('3500');
  await expect(page.getByRole('tooltip')).toHaveText('Up to an hour');
  await expect(field).toHaveAttribute('aria-invalid', 'false');
  await field.press('End');
  // One more digit turns 3500 into 35000, above the limit of 3600. The form keeps 3500 until the
  // field is corrected, and then gets 3600 without ever showing 35000.
  await field.pressSequentially('0');
  await expect(seconds.getByRole('status')).toHaveText('3500');
  await expect(field).toHaveValue('3600');
  await expect(seconds.getByRole('status')).toHaveText('3600');
  await field.blur();
  await expect(field).toHaveAttribute('aria-invalid', 'true');
});
