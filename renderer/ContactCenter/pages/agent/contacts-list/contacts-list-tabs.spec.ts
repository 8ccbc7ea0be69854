import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { WorkplaceLinksService } from '@data/communications/workplace-links.service';
import { createClient, setUpInteractions, toPage } from '@data/interactions/interactions-test-bed';
import type { Interaction } from '@data/interactions/interaction.model';
import type { WebphoneCall } from '@webphone/calls/webphone-call.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { BehaviorSubject, NEVER, of, Subject } from 'rxjs';
import { ContactsListTabsComponent } from './contacts-list-tabs.component';

const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000);
const recent = [
  createClient('1', { lastRequestTime: minutesAgo(1) }),
  createClient('2', { lastRequestTime: minutesAgo(2) }),
];
const unanswered = createClient('3', { lastRequestTime: minutesAgo(3), unanswered: true });

async function setUp() {
  const calls = new BehaviorSubject<readonly Partial<WebphoneCall>[]>([]);
  const isOpening$ = new BehaviorSubject(false);
  const lastCommunication$ = new Subject();
  const useValues = [
    [ActivatedRoute, { queryParamMap: NEVER, fragment: NEVER }],
    [Router, {}],
    [AnalyticsService, { sendEvent: () => undefined }],
    [UserAccessControlService, { mayViewUsers: () => true }],
    [WorkplaceLinksService, { isOpening$, openedId$: NEVER }],
    [WebphoneCallQuery, { selectAll: () => calls, selectConnectedPhoneNumbers: () => of([]) }],
    [
      CommunicationsQuery,
      {
        selectLoading: () => of(false),
        select: () => of({}),
        selectLastCommunication$: () => lastCommunication$,
      },
    ],
  ] as const;
  TestBed.configureTestingModule({
    providers: useValues.map(([provide, useValue]) => ({ provide, useValue })),
  });
  const { query, service, store } = setUpInteractions({
    api: {
      getUnanswered: async () => toPage([unanswered]),
      getRecent: async () => toPage(recent),
    },
  });
  const { nativeElement } = TestBed.createComponent(ContactsListTabsComponent);
  const expectOpen = (id: string | null) => expect.poll(() => query.getActiveId()).toBe(id);
  await expectOpen('3');
  return {
    query,
    service,
    expectOpen,
    /** The user's last message in the open conversation is this one. */
    showLast: (requestGuid: string) =>
      lastCommunication$.next({ requestGuid, partyFrom: { isMe: true }, direction: 'Outbound' }),
    pickTab: (id: string) => nativeElement.querySelector(`[role=tab]#${id}`).click(),
    add: (interaction: Interaction) => store.add(interaction),
    /** The agent calls the number. */
    call: (number: string) =>
      calls.next([
        {
          callid: number,
          direction: 'Outgoing',
          startedParty: { number } as WebphoneCall['startedParty'],
          supervision: {} as WebphoneCall['supervision'],
        },
      ]),
  };
}

it('opens the first row of a tab that the user picks, and keeps who is open otherwise', async () => {
  const { query, service, expectOpen, pickTab } = await setUp();
  await service.setActiveTab('Recent');
  await expect.poll(() => query.getAll().length).toBe(3);
  await new Promise((resolve) => setTimeout(resolve, 500));
  await expectOpen('3');
  pickTab('Clients');
  await expectOpen('1');
});

it('opens whom the agent calls when their entry comes, unless the agent has gone on', async () => {
  const { service, expectOpen, pickTab, add, call } = await setUp();
  pickTab('Recent');
  await expectOpen('1');
  const [late, later] = [createClient('8'), createClient('9')];
  call(late.channels?.[0]?.phone ?? '');
  add(late);
  await expectOpen('8');

  call(later.channels?.[0]?.phone ?? '');
  await service.setActive('2');
  add(later);
  await new Promise((resolve) => setTimeout(resolve, 500));
  await expectOpen('2');
});

it('follows a message that the user has just sent from Unanswered, and no older one', async () => {
  const { query, showLast } = await setUp();
  showLast('1');
  showLast('1'); // now with the sender's picture
  expect(query.getActiveTab()).toBe('Unanswered');
  showLast('2');
  await expect.poll(() => query.getActiveTab()).toBe('Recent');
});
