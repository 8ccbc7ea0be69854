/*
 * Runs the disposition menu in a real browser page to check how its form reacts to new inputs and
 * to an emptied field. Both tests set the inputs through the component reference, open the menu by
 * its button and then act as a user would.
 */
import { TestBed } from '@angular/core/testing';
import { page, userEvent } from 'vitest/browser';
import { DispositionAssignmentComponent } from './disposition-assignment.component';

it('keeps the user’s choice in the menu when the campaign is reloaded', async () => {
  const fixture = TestBed.createComponent(DispositionAssignmentComponent);
  fixture.componentRef.setInput('defaults', { retryPeriodSecs: 3600, maxAttempts: 3 });
  fixture.componentRef.setInput('assignment', { resultCode: 'Final' });
  await page.getByRole('button', { name: 'Final' }).click();
  const retry = page.getByRole('radio', { name: 'Retry' });
  await retry.click();
  // This is a new object with the same content, as after a reload. The form is reset only if the
  // values differ, so the unsaved "Retry" has to survive.
  fixture.componentRef.setInput('assignment', { resultCode: 'Final' });
  await fixture.whenStable();
  await expect.element(retry).toBeChecked();
  await expect.element(page.getByRole('button', { name: 'Apply' })).toBeEnabled();
});

it('uses the campaign’s number of attempts when the user empties the field', async () => {
  const fixture = TestBed.createComponent(DispositionAssignmentComponent);
  fixture.componentRef.setInput('defaults', { retryPeriodSecs: 3600, maxAttempts: 5 });
  // Without this input, normalizing would set the attempts to null instead of filling them in.
  fixture.componentRef.setInput('canSetMaxAttempts', true);
  const customRetryConfig = { retryPeriodSec: 60, maxAttemptsPerRecord: 8 };
  const assignment = { resultCode: 'RetryCustom', customRetryConfig };
  fixture.componentRef.setInput('assignment', assignment);
  await page.getByRole('button', { name: 'Retry' }).click();
  const attempts = page.getByRole('spinbutton', { name: 'Attempts per number' });
  await expect.element(attempts).toHaveValue(8);
  await attempts.clear();
  // The field may stay empty while the user is editing, so that a new number can be typed.
  await expect.element(attempts).toHaveValue(null);
  // Leaving the field triggers the normalizing, which replaces the empty value with the campaign's
  // 5 and not with the stored 8.
  await userEvent.tab();
  await expect.element(attempts).toHaveValue(5);
});
