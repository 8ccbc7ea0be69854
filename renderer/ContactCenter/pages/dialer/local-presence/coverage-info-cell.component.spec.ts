/*
 * Tests the table cell that shows a coverage score and opens details with a downloadable report.
 * `show` renders the cell with faked services and returns them, so a test can click through the
 * real DOM and check which service was asked for the report. The cases cover a record list, a
 * saved campaign, and the two states in which there is nothing to open.
 */
import { TestBed } from '@angular/core/testing';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { fake } from '@core/testing/fake';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { userEvent } from 'vitest/browser';
import { CoverageInfoCellComponent } from './coverage-info-cell.component';
import type { CoverageView } from './local-presence.model';
import { LocalPresenceService } from './local-presence.service';

/**
 * The percentages are picked to test rounding to two decimals and needn't add up: 33.333 appears
 * as 33.33% and 99.999 as 100.00%. There is no `campaignId`, so the view stands for a record list.
 */
const view: CoverageView = {
  listId: 'list',
  campaignName: 'Spring',
  businessNumbers: ['+1512'],
  total: 10,
  coveredTotal: 5,
  coveredPercent: 33.333,
  uncoveredTotal: 5,
  uncoveredPercent: 99.999,
  loading: false,
  presenceEnabled: false,
};

/**
 * Waits for the fixture to settle before returning, so the input has been rendered by the time a
 * test reads the cell.
 */
async function show(coverage: CoverageView | null) {
  const downloadPresenceReport = vi.fn(async () => {});
  const reportLocalPresence = vi.fn(async () => {});
  const sendEvent = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      fake(AnalyticsService, { sendEvent }),
      fake(CampaignsService, { downloadPresenceReport }),
      fake(LocalPresenceService, { reportLocalPresence }),
    ],
  });
  const fixture = TestBed.createComponent(CoverageInfoCellComponent);
  fixture.componentRef.setInput('coverage', coverage);
  await fixture.whenStable();
  const cell: HTMLElement = fixture.nativeElement;
  return { cell, fixture, downloadPresenceReport, reportLocalPresence, sendEvent };
}
/**
 * Searches the whole document rather than the cell, so the button is found wherever the details
 * are rendered. Surrounding whitespace in the label is ignored, but the rest must match exactly.
 */
const findButton = (text: string) =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === text);

it('downloads the report of a record list, or the report of a saved campaign', async () => {
  const { cell, fixture, ...services } = await show(view);
  expect(cell.textContent).toContain('33.33%');
  await userEvent.click(cell.querySelector('button')!);
  expect(document.body.textContent).toContain('100.00%');
  await userEvent.click(findButton('Download file')!);
  expect(services.reportLocalPresence).toHaveBeenCalledWith('list', ['+1512'], 'Spring');

  // Only the added `campaignId` switches the download to the campaign report. The details stay
  // open across the change, so the button is clicked again without reopening them.
  fixture.componentRef.setInput('coverage', { ...view, campaignId: 'spring' });
  await fixture.whenStable();
  await userEvent.click(findButton('Download file')!);
  expect(services.downloadPresenceReport).toHaveBeenCalledWith('spring');
  // Two events for three clicks, so one of the clicks sends none.
  expect(services.sendEvent).toHaveBeenCalledTimes(2);
});

// A missing score shows 'N/A', while one still being calculated shows no text, even though its
// view already carries percentages.
it.each<[string, CoverageView | null, string]>([
  ['no score', null, 'N/A'],
  ['a score that is being calculated', { ...view, loading: true }, ''],
])('offers no details for %s', async (_, coverage, text) => {
  const { cell } = await show(coverage);
  expect(cell.textContent?.trim()).toBe(text);
  expect(cell.querySelector('button')).toBeNull();
});
