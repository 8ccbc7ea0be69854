/*
 * Checks the HTTP campaigns service against a fake backend, from the URLs it requests to the
 * values it returns. Each test starts a call without awaiting it, answers the pending request
 * through the testing controller, and only then awaits the result. Awaiting first would hang,
 * since nothing else answers the request.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { of } from 'rxjs';
import type { CampaignApiRecord } from './campaign.model';
import { HttpCampaignsApiService } from './campaigns-api.service';

const base = 'https://api/autodialer/campaigns';
/**
 * The cast allows a record with just the fields that the tests compare. `createdBy` arrives as an
 * object and is expected back as the plain string 'ann'.
 */
const record = { campaignId: 'a', createdBy: { userGuid: 'ann' } } as CampaignApiRecord;

function setUp() {
  // Both streams emit at once, so the requests are already pending when `expectOne` runs.
  const configStateQuery = {
    getEndpoints: () => of({ getCampaignsApiUrl: 'https://api/autodialer' }),
    selectUserTimezone: () => of('UTC'),
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      HttpCampaignsApiService,
      fake(ConfigStateQuery, configStateQuery),
    ],
  });
  return {
    api: TestBed.inject(HttpCampaignsApiService),
    http: TestBed.inject(HttpTestingController),
  };
}

it('finds existing and deleted campaigns by id, and logs the ids that are missing', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const { api, http } = setUp();
  const search = api.getByIds(['a', 'b', 'c']);
  http.expectOne(`${base}/query`).flush({ items: [record] });
  http.expectOne(`${base}/deleted/query`).flush({ items: [{ id: 'b', dialingMode: 'Preview' }] });
  expect(await search).toMatchObject({
    general: [{ id: 'a', createdBy: 'ann' }],
    archived: [{ id: 'b', mode: 'Preview' }],
  });
  // 'a' is found among the existing campaigns and 'b' among the deleted ones, which leaves 'c' as
  // the last argument of the warning.
  expect(warn.mock.calls[0]?.at(-1)).toBe('c');
});

it('a forced request ignores the cached campaign', async () => {
  const { api, http } = setUp();
  const one = `${base}/a?CalcLocalPresenceScore=true`;
  void api.getOne('a');
  // Shares the request of the call above. A second request would make `expectOne` fail, because it
  // accepts exactly one match.
  void api.getOne('a');
  http.expectOne(one).flush({ ...record, state: 'Ready' });
  const reading = api.getOne('a', { force: true });
  http.expectOne(one).flush({ ...record, state: 'Preparing' });
  expect((await reading).state).toBe('Preparing');
});

it('accepts default results both as codes and as objects', async () => {
  const { api, http } = setUp();
  const assignments = api.getDefaultAssignments();
  http
    .expectOne(`${base}/defaults/disposition-results`)
    .flush({ 7: 'Final', 13: { resultCode: 'Retry' } });
  // Result 7 is a plain code and stays as it is, while 13 is unwrapped from its object.
  expect(await assignments).toEqual({ 7: 'Final', 13: 'Retry' });
});
