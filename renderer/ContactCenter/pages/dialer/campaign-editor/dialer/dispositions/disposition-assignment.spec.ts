import { TestBed } from '@angular/core/testing';
import { page } from 'vitest/browser';
import { DispositionAssignmentComponent } from './disposition-assignment.component';

it('keeps what is chosen in the menu while the campaign is read again', async () => {
  const fixture = TestBed.createComponent(DispositionAssignmentComponent);
  fixture.componentRef.setInput('defaults', { retryPeriodSecs: 3600, maxAttempts: 3 });
  fixture.componentRef.setInput('assignment', { resultCode: 'Final' });
  await page.getByRole('button', { name: 'Final' }).click();
  const retry = page.getByRole('radio', { name: 'Retry' });
  await retry.click();
  fixture.componentRef.setInput('assignment', { resultCode: 'Final' });
  await fixture.whenStable();
  await expect.element(retry).toBeChecked();
  await expect.element(page.getByRole('button', { name: 'Apply' })).toBeEnabled();
});
