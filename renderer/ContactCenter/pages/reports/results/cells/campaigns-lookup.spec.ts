/*
 * Tests what a campaign cell shows when requests fail, together with the lookup behind it. `setUp`
 * replaces the API services and the config query with fakes, so it must run before `createCell`.
 * Cells created in the same test share one lookup, which lets a second cell show the effect of an
 * earlier failure.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { CampaignsApiService } from '@data/campaigns/campaigns-api.service';
import { DispositionsApiService } from '@data/dispositions/dispositions-api.service';
import { CampaignCellComponent } from './campaign-cell.component';

@Component({
  imports: [CampaignCellComponent],
  template: `<app-campaign-cell [campaign]="campaign" />`,
})
class TestRowComponent {
  /**
   * The faked lists don't contain this id, so the name can only come from the report.
   */
  protected readonly campaign = { id: 'sale', name: 'Spring sale' };
}

const createCell = (): HTMLElement => TestBed.createComponent(TestRowComponent).nativeElement;

function setUp(api: Partial<CampaignsApiService>): void {
  vi.spyOn(console, 'error').mockReturnValue();
  // These empty answers are defaults. The `api` argument is spread after them, so a test passes
  // only the methods that it wants to change.
  const loadNothing = {
    getAll: async () => [],
    getArchived: async () => [],
    getDispositionsByMode: async () => [],
    getDefaultAssignments: async () => ({}),
  };
  TestBed.configureTestingModule({
    providers: [
      fake(CampaignsApiService, { ...loadNothing, ...api }),
      fake(DispositionsApiService, { getAll: async () => [] }),
      fake(ConfigStateQuery, {}),
    ],
  });
}

it('requests a campaign again after a failure, and calls it deleted only if the backend says so', async () => {
  // The first call is rejected. Later calls succeed but find no campaign, which is how the backend
  // says that it was deleted.
  const getByIds = vi
    .fn<CampaignsApiService['getByIds']>(async () => ({ general: [], archived: [] }))
    .mockRejectedValueOnce(new Error('connection lost'));
  setUp({ getByIds });
  const cellDuringOutage = createCell();
  // The skeleton has no text, so waiting for the name also waits until the failed request has been
  // handled.
  await expect.poll(() => cellDuringOutage.textContent.trim()).toBe('Spring sale');
  expect(cellDuringOutage.querySelector('app-deleted-icon')).toBeNull();

  // The first cell doesn't retry by itself, so a new one is needed to cause the second request.
  const cellAfterRefresh = createCell();
  await expect.poll(() => cellAfterRefresh.querySelector('app-deleted-icon')).not.toBeNull();
  expect(getByIds).toHaveBeenCalledTimes(2);
});

it("shows only the report's name while the list of campaigns can't be loaded", async () => {
  setUp({
    getAll: async () => {
      throw new Error('service unavailable');
    },
  });
  const cell = createCell();
  await expect.poll(() => cell.textContent.trim()).toBe('Spring sale');
  // Checked after the name has appeared, because a cell that is still loading has no icon either.
  expect(cell.querySelector('app-deleted-icon')).toBeNull();
});
