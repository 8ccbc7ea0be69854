/*
 * Checks in a browser that a failed save brings the editor back with the typed text. A subject
 * replaces the query's loading state, so the test itself decides when saving begins and ends.
 */
import { TestBed } from '@angular/core/testing';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { fake } from '@core/testing/fake';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { BehaviorSubject } from 'rxjs';
import { page, userEvent } from 'vitest/browser';
import { RequestNoteComponent } from './request-note.component';

it('reopens the editor with the text if the note could not be saved', async () => {
  const isLoading$ = new BehaviorSubject(false);
  TestBed.configureTestingModule({
    providers: [
      fake(CommunicationsQuery, { selectNoteLoading: () => isLoading$ }),
      fake(AnalyticsService, {}),
    ],
  });
  const fixture = TestBed.createComponent(RequestNoteComponent);
  fixture.componentRef.setInput('requestGuid', 'call');
  fixture.componentRef.setInput('edit', true);
  const note = page.getByRole('textbox', { name: 'Note' });
  await note.fill('Call back');
  // Simulates a save in progress. The `text` input is never updated, so the end of loading looks
  // like a failure.
  fixture.componentInstance.save.subscribe(() => isLoading$.next(true));
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('button', { name: 'Cancel' })).toBeDisabled();
  isLoading$.next(false);
  // 'Call back' has 9 characters, out of the 900 allowed.
  await expect.element(page.getByText('9/900')).toBeVisible();
  await expect.element(note).toHaveValue('Call back');
});
