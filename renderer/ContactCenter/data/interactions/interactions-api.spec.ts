/*
 * Checks which addresses the HTTP services request and how they read the answers, using Angular's
 * testing backend instead of a network. Each test calls a service from `setUp`, then answers the
 * pending requests by their full address. A missing, repeated or differently built request makes
 * `expectOne` throw, so many of the checks lie in the answering itself.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { of } from 'rxjs';
import { RequestsControlService } from '../access/requests-control.service';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import type { ContactApiModel } from './contacts-api.model';
import { ContactsApiService, HttpContactsApiService } from './contacts-api.service';
import { HttpInteractionsApiService, InteractionsApiService } from './interactions-api.service';

const endpoints = {
  getInteractionsUrl: 'https://api.test/interactions',
  getContactsCcUrl: 'https://api.test/contacts',
};

function setUp() {
  const configStateQuery = {
    // `of` emits synchronously, so a request is already pending when a test answers it right after
    // the call.
    getEndpoints: () => of(endpoints),
    getValue: () => ({ profile: { userGuid: 'me' } }),
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: ConfigStateQuery, useValue: configStateQuery },
      fake(CampaignsQuery, {}),
      fake(RequestsControlService, { hasRequestAccess: () => true }),
      { provide: InteractionsApiService, useClass: HttpInteractionsApiService },
      { provide: ContactsApiService, useClass: HttpContactsApiService },
    ],
  });
  const http = TestBed.inject(HttpTestingController);
  return {
    interactionsApi: TestBed.inject(InteractionsApiService),
    contactsApi: TestBed.inject(ContactsApiService),
    http,
    // Compares the address including its query, so the order of the parameters matters too.
    answer: (urlWithParams: string, contacts: ContactApiModel[]) =>
      http.expectOne({ url: urlWithParams }).flush({ data: { contacts } }),
  };
}

it('requests a tab only once while the answer is in flight', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { interactionsApi, answer } = setUp();
  const first = interactionsApi.getRecent(200, { latest: new Date(0) });
  // Has no time range, yet must join the first request, because the range is not part of the key.
  const second = interactionsApi.getRecent(200);
  answer(
    `${endpoints.getInteractionsUrl}?tab=Recent&pageSize=200&latest=1970-01-01T00:00:00.000Z`,
    [{ contactId: '1' }, {}],
  );
  // The contact without an id is dropped from the list but still counts towards `size`.
  expect(await first).toMatchObject({ interactions: [{ id: '1' }], size: 2 });
  expect(await second).toBe(await first);
  // Page number 0 is left out of the query, as the address below shows.
  void interactionsApi.getColleagues(200, 0);
  answer(`${endpoints.getInteractionsUrl}?tab=Colleagues&pageSize=200`, []);
});

it('requests several pages of a tab at the same time, but each page only once', () => {
  const { interactionsApi, answer } = setUp();
  // The second 2 must join the first, otherwise `expectOne` would find two requests for that page.
  for (const page of [2, 3, 2]) void interactionsApi.getColleagues(200, page);
  const address = `${endpoints.getInteractionsUrl}?tab=Colleagues&pageSize=200&pageNumber=`;
  answer(`${address}2`, []);
  answer(`${address}3`, []);
});

it('loads the changed clients up to the first page that is not full', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { interactionsApi, answer } = setUp();
  const changes = interactionsApi.getClientsDiff('2026-03-01');
  const pageUrl = `${endpoints.getContactsCcUrl}?updatedSince=2026-03-01&pageSize=1000&page=`;
  const unreadable = { contactId: '3', channels: [], actualInteraction: { requestType: 'fax' } };
  const first = [{ contactId: '1', state: 'deleted' }, unreadable, { contactId: '2' }];
  // 3 + 997 = 1000 contacts make the page exactly full, so a second page has to be requested.
  const rest = Array.from({ length: 997 }, (_, index) => ({ contactId: `more-${index}` }));
  answer(`${pageUrl}1`, [...first, ...rest] as ContactApiModel[]);
  // The second request is only sent once the first answer has been processed, so this retries
  // until it is pending.
  await vi.waitFor(() => answer(`${pageUrl}2`, []));
  const { updated, deleted } = await changes;
  // Of 1000 contacts, one is deleted and one is unreadable, which leaves 998. The first of these
  // is `2`.
  expect([updated.length, updated[0]?.id, deleted]).toEqual([998, '2', ['1']]);
});

it('encodes ids and numbers, so that they cannot change the address of a request', async () => {
  const { contactsApi, http } = setUp();
  // A bare plus sign in a query is commonly decoded as a space.
  void contactsApi.search({ phone: '+15550100000' });
  void contactsApi.deleteChannel('a/b', '../c');
  void contactsApi.addChannel('1', { channelId: 'NEW_CHANNEL', phone: '+1' });
  http.expectOne(`${endpoints.getContactsCcUrl}?phone=%2B15550100000`);
  http.expectOne(`${endpoints.getContactsCcUrl}/a%2Fb/channels/..%2Fc`);
  // The placeholder id `NEW_CHANNEL` must appear neither in the address nor in the body.
  const added = http.expectOne(`${endpoints.getContactsCcUrl}/1/channels/`);
  expect(added.request.body).toEqual({ phone: '+1' });
  // Percent-encoding leaves dots unchanged, and `..` as a path segment means the parent path, so
  // this id has to be refused.
  await expect(contactsApi.deleteContact('..')).rejects.toThrow('cannot be part of an address');
});
