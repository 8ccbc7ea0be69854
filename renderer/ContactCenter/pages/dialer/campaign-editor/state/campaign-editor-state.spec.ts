/*
 * Runs the editor's real store, query, service, initializer and normalizer together against fake
 * API services. `open` sets up the providers and returns the query and service that the tests use.
 * The tests cover the initial load, the adjustment of dispositions after a mode change, and the
 * difference between a failed load and a deleted campaign.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import type { Campaign } from '@data/campaigns/campaign.model';
import { CampaignsApiService } from '@data/campaigns/campaigns-api.service';
import { DispositionsApiService } from '@data/dispositions/dispositions-api.service';
import { firstValueFrom } from 'rxjs';
import { CampaignEditorDispositionsNormalizer } from './campaign-editor-dispositions-normalizer';
import { CampaignEditorInitializer } from './campaign-editor-initializer';
import { CampaignEditorQuery } from './campaign-editor.query';
import { CampaignEditorService } from './campaign-editor.service';
import { CampaignEditorStore } from './campaign-editor.store';

const campaign = {
  id: 'a',
  name: 'Spring',
  mode: 'Preview',
  state: 'Ready',
  agents: ['ann'],
  recordLists: [],
  generalSettings: {},
  dialerSettings: { dispositionAssignments: { 13: { resultCode: 'Retry' } } },
} as unknown as Campaign;

/**
 * Entries in `api` override the defaults. `getOne` returns the name 'Summer' while `getAll`
 * returns 'Spring', so the name shows which response reached the editor. 'Preview' supports only
 * disposition 13; the other modes also support 24.
 */
function open(api: Partial<CampaignsApiService> = {}) {
  const campaigns: Partial<CampaignsApiService> = {
    getAll: async () => [campaign],
    getArchived: async () => [],
    getDispositionsByMode: async (mode) => (mode === 'Preview' ? ['13'] : ['13', '24']),
    getDefaultAssignments: async () => ({ 24: 'Retry' }),
    getOne: async () => ({ ...campaign, name: 'Summer' }),
    ...api,
  };
  const dispositions = [13, 24].map((id) => ({
    id: String(id),
    name: String(id),
    type: 'System' as const,
    configurable: true,
  }));
  TestBed.configureTestingModule({
    providers: [
      CampaignEditorStore,
      CampaignEditorInitializer,
      CampaignEditorQuery,
      CampaignEditorService,
      CampaignEditorDispositionsNormalizer,
      {
        provide: ActivatedRoute,
        useValue: { snapshot: { paramMap: convertToParamMap({ id: 'a' }) } },
      },
      fake(CampaignsApiService, campaigns),
      fake(DispositionsApiService, { getAll: async () => dispositions }),
      fake(ConfigStateQuery, {}),
    ],
  });
  // Nothing else injects the normalizer, so without this line its constructor wouldn't run and the
  // assignments would never be adjusted.
  TestBed.inject(CampaignEditorDispositionsNormalizer);
  return {
    query: TestBed.inject(CampaignEditorQuery),
    service: TestBed.inject(CampaignEditorService),
  };
}

it('provides the campaign as the backend has it now, once everything is loaded', async () => {
  // Stays pending until the test resolves it, to hold back one part of the loading.
  const dispositions = Promise.withResolvers<['13']>();
  const { query } = open({ getDispositionsByMode: () => dispositions.promise });
  const names: string[] = [];
  query.selectUpdate(({ name }) => name).subscribe((name) => names.push(name));
  // Gives the other fake requests time to finish, so that an emission that came too early would be
  // in `names`.
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(names).toEqual([]);
  dispositions.resolve(['13']);
  // The exact list also proves that the outdated name 'Spring' was never emitted.
  await vi.waitFor(() => expect(names).toEqual(['Summer']));
  expect(await firstValueFrom(query.selectChangedFlag())).toBe(false);
});

it('gives each dialing mode its system dispositions', async () => {
  const { query, service } = open();
  const selectAssignments = () =>
    firstValueFrom(
      query.selectUpdate(({ dialerSettings }) => dialerSettings.dispositionAssignments),
    );
  // Waits until the campaign is available, so that the mode is changed in a loaded campaign.
  await selectAssignments();
  service.setMode('Predictive');
  // 13 keeps its stored result, and 24 is added with 'Retry' from the default assignments.
  expect(await selectAssignments()).toEqual({
    13: { resultCode: 'Retry' },
    24: { resultCode: 'Retry' },
  });
  service.setMode('Preview');
  expect(await selectAssignments()).toEqual({ 13: { resultCode: 'Retry' } });
  // The mode and assignments have the stored values again, so the campaign counts as unchanged
  // despite the edits in between.
  expect(await firstValueFrom(query.selectChangedFlag())).toBe(false);
});

it('distinguishes a deleted campaign from one that could not be loaded', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getOne = vi.fn<CampaignsApiService['getOne']>(async () => {
    throw new HttpErrorResponse({ status: 404 });
  });
  // Applies to the first call only; later calls get the 404 from above. Status 0 means that no
  // HTTP response was received.
  getOne.mockRejectedValueOnce(new HttpErrorResponse({ status: 0 }));
  const { query } = open({ getOne });
  // After the failed load, no campaign id has been stored, so it remains unknown whether the
  // campaign exists. The error is in the store instead.
  expect(await firstValueFrom(query.selectExists())).toBeNull();
  expect(query.getValue()).toMatchObject({ loading: false, error: { status: 0 } });
  await query.reload();
  // A 404 is an answer rather than a failure: the load succeeds without a campaign, and the
  // earlier error is cleared.
  expect(await firstValueFrom(query.selectExists())).toBe(false);
  expect(query.getValue().error).toBeNull();
});
