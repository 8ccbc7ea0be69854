import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import {
  createClient,
  setUpInteractions,
  toPage,
} from '@data/interactions/testing/interactions-test-bed';
import type { Interaction } from '@data/interactions/interaction.model';
import type { InteractionsApiService } from '@data/interactions/interactions-api.service';
import { MessageOutbox } from '@data/messages/message-outbox';
import { createCall, createParty } from '@webphone/calls/testing/create-call';
import type { WebphoneCall } from '@webphone/calls/webphone-call.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { BehaviorSubject, NEVER, of, Subject } from 'rxjs';
import { OpeningService } from '../opening/opening.service';
import { ContactsListTabsComponent } from './contacts-list-tabs.component';

const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000);
/**
 * Client 1 has the newer request, so the tests expect it to open as the first row of Recent and
 * Clients.
 */
const recent = [
  createClient('1', { lastRequestTime: minutesAgo(1) }),
  createClient('2', { lastRequestTime: minutesAgo(2) }),
];
const unanswered = createClient('3', { lastRequestTime: minutesAgo(3), unanswered: true });

/**
 * The given API methods are spread after the defaults and therefore replace them, while the rest
 * keep answering with one unanswered and two recent clients.
 */
async function setUp(api: Partial<InteractionsApiService> = {}) {
  const activeCall = new BehaviorSubject<WebphoneCall | undefined>(undefined);
  const sentTo$ = new Subject<string>();
  const useValues = [
    [ActivatedRoute, { queryParamMap: NEVER, fragment: NEVER }],
    [Router, {}],
    [AnalyticsService, { sendEvent: () => undefined }],
    [UserAccessControlService, { mayViewUsers: () => true }],
    [MessageOutbox, { sentTo$ }],
    [
      WebphoneCallQuery,
      {
        selectAll: () => NEVER,
        selectActive: () => activeCall,
        selectConnectedPhoneNumbers: () => of([]),
        getAll: () => [],
        getActive: () => undefined,
      },
    ],
  ] as const;
  TestBed.configureTestingModule({
    providers: [OpeningService, ...useValues.map(([provide, useValue]) => ({ provide, useValue }))],
  });
  const { query, store } = setUpInteractions({
    api: {
      getUnanswered: async () => toPage([unanswered]),
      getRecent: async () => toPage(recent),
      ...api,
    },
  });
  const { nativeElement } = TestBed.createComponent(ContactsListTabsComponent);
  // The virtual scroll viewport renders only the rows that fit its height, so the list needs a
  // fixed one.
  nativeElement.style.height = '400px';
  const expectOpen = (id: string | null) => expect.poll(() => query.getActiveId()).toBe(id);
  await expectOpen('3');
  return {
    query,
    opening: TestBed.inject(OpeningService),
    expectOpen,
    sentTo$,
    pickTab: (id: string) => nativeElement.querySelector(`[role=tab]#${id}`).click(),
    add: (interaction: Interaction) => store.add(interaction),
    scrollTo: (top: number) =>
      nativeElement.querySelector('cdk-virtual-scroll-viewport').scrollTo({ top }),
    /** Starts a call between the agent and the number. */
    call: (number: string) =>
      activeCall.next(createCall({ callid: number, startedParty: createParty(number) })),
  };
}

it('opens the first row when the user selects a tab, and otherwise keeps the open conversation', async () => {
  const { query, opening, expectOpen, pickTab } = await setUp();
  opening.switchInternalCalls('Recent');
  await expect.poll(() => query.getAll().length).toBe(3);
  // Client 3 is already open, so a poll would pass at once. The pause gives an unwanted switch to
  // another row time to happen.
  await new Promise((resolve) => setTimeout(resolve, 500));
  await expectOpen('3');
  pickTab('Clients');
  await expectOpen('1');
});

it('opens the called client when their entry is added, unless the agent has opened another one', async () => {
  const { opening, expectOpen, pickTab, add, call } = await setUp();
  pickTab('Recent');
  await expectOpen('1');
  const [late, later] = [createClient('8'), createClient('9')];
  // The call starts before its client is in the store, so the client can only be opened once the
  // entry is added.
  call(late.channels?.[0]?.phone ?? '');
  add(late);
  await expectOpen('8');

  call(later.channels?.[0]?.phone ?? '');
  // The agent's own choice falls between the call and the new entry, so client 9 must not replace
  // client 2.
  opening.open('2');
  add(later);
  await new Promise((resolve) => setTimeout(resolve, 500));
  await expectOpen('2');
});

it('switches from Unanswered to Recent after a message to the open client, but not to another one', async () => {
  const { query, sentTo$, expectOpen } = await setUp();
  // Client 3 is open, so a message to client 1 leaves the tab alone. Both tab checks run without
  // polling and so expect the switch to be synchronous.
  sentTo$.next('1');
  expect(query.getActiveTab()).toBe('Unanswered');
  sentTo$.next('3');
  expect(query.getActiveTab()).toBe('Recent');
  await expectOpen('3');
});

it('loads callers who are not saved when the user scrolls past the loaded pages', async () => {
  const clients = Array.from({ length: 60 }, (_, index) =>
    createClient(`${index + 100}`, { lastRequestTime: minutesAgo(index + 3) }),
  );
  // The first page ends with a client from 22 minutes ago. The caller's request is 40 minutes old
  // and belongs further down, on the page that is returned when `latest` is given.
  const page = [...recent, ...clients.slice(0, 20)];
  const caller = createClient('8', { isAutomatic: true, lastRequestTime: minutesAgo(40) });
  const { query, expectOpen, pickTab, scrollTo } = await setUp({
    getClients: async () => toPage(clients),
    getRecent: async (_, { latest } = {}) => toPage(latest ? [caller] : page),
  });
  pickTab('Clients');
  // The 60 saved clients and unanswered client 3 make 61; the recent ones are not loaded yet.
  await expect.poll(() => query.getAll().length).toBe(61);
  pickTab('Recent');
  await expectOpen('1');
  await new Promise((resolve) => setTimeout(resolve, 500));
  // Without this check, the test would also pass if the caller were loaded before any scrolling.
  expect(query.hasEntity('8')).toBe(false);
  scrollTo(1000);
  await expect.poll(() => query.hasEntity('8')).toBe(true);
});
