/*
 * Tests campaign and disposition cells together in one row, once with working requests and once
 * with failing ones. `createRow` sets up the fakes, renders the row and returns a function that
 * reads the current text of its cells. The tests call this function repeatedly until the texts
 * match. The expected texts follow the order of the template: first the campaigns, then the
 * dispositions.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import type { Campaign } from '@data/campaigns/campaign.model';
import { CampaignsApiService } from '@data/campaigns/campaigns-api.service';
import { type Disposition, noCallOutcomeId } from '@data/dispositions/disposition.model';
import { DispositionsApiService } from '@data/dispositions/dispositions-api.service';
import { EMPTY_GUID } from '@data/interactions/request.model';
import { CampaignCellComponent } from './campaign-cell.component';
import { DispositionCellComponent } from './disposition-cell.component';

@Component({
  selector: 'app-test-row',
  imports: [CampaignCellComponent, DispositionCellComponent],
  template: `
    @for (campaign of campaigns; track campaign.id) {
      <app-campaign-cell [wide]="false" [campaign]="campaign" />
    }
    <app-disposition-cell dispositionId="sold" />
    <app-disposition-cell dispositionId="deleted since" />
    <app-disposition-cell [dispositionId]="noCallOutcomeId" />
  `,
})
class TestRowComponent {
  protected readonly noCallOutcomeId = noCallOutcomeId;
  /**
   * The ids say where a campaign can be found: in the main list, in the archive, or only by a
   * request for single ids. The expected texts depend on this order.
   */
  readonly campaigns = [
    { id: 'listed' },
    { id: 'archived' },
    { id: 'found', name: 'Former name' },
    { id: 'gone', name: 'Ducts "before & after"' },
    { id: 'nameless' },
    { id: EMPTY_GUID, name: '' },
  ];
}

/**
 * Has only some of the fields of a campaign, hence the cast through `unknown`.
 */
const createCampaign = (id: string) =>
  ({
    id,
    name: `The ${id} one`,
    state: 'Ready',
    mode: 'Preview',
    agents: [],
    dialerSettings: {},
  }) as unknown as Campaign;

/**
 * Dispositions are passed as a function, so that a test can also let the request fail.
 */
function createRow(
  api: Partial<CampaignsApiService>,
  getDispositions: () => Promise<Disposition[]>,
) {
  vi.spyOn(console, 'error').mockReturnValue();
  const providers = [
    fake(CampaignsApiService, {
      getAll: async () => [createCampaign('listed')],
      getArchived: async () => [{ id: 'archived', name: 'The archived one', mode: 'Preview' }],
      getDispositionsByMode: async () => [],
      getDefaultAssignments: async () => ({}),
      ...api,
    }),
    fake(DispositionsApiService, { getAll: getDispositions }),
    fake(ConfigStateQuery, {}),
  ];
  TestBed.configureTestingModule({ providers });
  const element: HTMLElement = TestBed.createComponent(TestRowComponent).nativeElement;
  // Returns a reader instead of the texts, because the cells change as answers arrive. A skeleton
  // is read as 'loading', so that a pending cell isn't confused with an empty one.
  return () =>
    [...element.children].map((cell) =>
      cell.querySelector('.skeleton-animation__light') ? 'loading' : cell.textContent.trim(),
    );
}

it('loads all missing campaigns with one request, and uses the report’s names for deleted ones', async () => {
  // Only 'found' is returned. The cells conclude from the successful answer that 'gone' and
  // 'nameless' were deleted.
  const getByIds = vi.fn(async () => ({ general: [createCampaign('found')], archived: [] }));
  const readCells = createRow({ getByIds }, async () => [
    { id: 'sold', name: 'Sold', type: 'Agent' },
  ]);
  // The stored name wins over the one in the report, so 'found' reads “The found one” and not
  // “Former name”. For 'gone' the report's name is all that is left, and its quotes and ampersand
  // must appear unchanged.
  await vi.waitFor(() =>
    expect(readCells()).toEqual([
      'The listed one',
      'The archived one',
      'The found one',
      'Ducts "before & after"',
      'Unknown campaign',
      '―',
      'Sold',
      '―',
      'No call outcome selected',
    ]),
  );
  // The outer array lists the calls, the next one the arguments, and the inner one the ids.
  // 'listed' and 'archived' are missing because the store has them, and `EMPTY_GUID` because it is
  // never looked up.
  expect(getByIds.mock.calls).toEqual([[['found', 'gone', 'nameless']]]);
});

it('uses the names in the report when campaigns and dispositions can’t be loaded', async () => {
  // Serves both the campaigns and the dispositions, so that both lists fail in the same test.
  const refuse = async () => {
    throw new Error('no access');
  };
  const readCells = createRow({ getAll: refuse }, refuse);
  // The archive still loads, so 'archived' keeps its name. 'listed' has no name in the report and
  // becomes “Unknown campaign”, while 'found' falls back to “Former name”. Of the dispositions,
  // 'sold' is now a dash, but the text for `noCallOutcomeId` doesn't depend on the list.
  await vi.waitFor(() =>
    expect(readCells()).toEqual([
      'Unknown campaign',
      'The archived one',
      'Former name',
      'Ducts "before & after"',
      'Unknown campaign',
      '―',
      '―',
      '―',
      'No call outcome selected',
    ]),
  );
});
