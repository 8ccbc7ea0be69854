/*
 * Builds test data and an Angular injector in which the interactions query, service and store run
 * against a fake backend and fake realtime events. Three subjects replace the realtime feeds: the
 * returned `publish` and `publishContacts` push into two of them, and `missedEvents$` is handed
 * out directly. Overrides have to be passed up front, because the services are injected before the
 * function returns. A test then publishes events and looks at the query or store.
 */
import { TestBed } from '@angular/core/testing';
import { ACCESS_CONTROL_CONFIG } from '@core/access-control/access-control.config';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { ContactOperationEvent } from '@core/realtime/contact-operation-event.model';
import {
  type ContactOperationMessage,
  type MissedEvents,
  RealtimeEventsService,
} from '@core/realtime/realtime-events.service';
import { fake } from '@core/testing/fake';
import { ModalService } from '@ui-kit/modal/modal.service';
import { NEVER, type Observable, of, Subject } from 'rxjs';
import { RequestsControlService } from '../../access/requests-control.service';
import { CampaignsQuery } from '../../campaigns/campaigns.query';
import { SoftphoneCalls } from '../../live-calls/softphone-calls';
import type { User } from '../../users/user.model';
import { UsersApiService } from '../../users/users-api.service';
import { ContactsApiService } from '../contacts-api.service';
import type {
  InteractionDataEvent,
  RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import type { Interaction } from '../interaction.model';
import { InteractionsApiService, type InteractionsPage } from '../interactions-api.service';
import { InteractionsCache } from '../interactions-cache';
import { InteractionsQuery } from '../interactions.query';
import { InteractionsService } from '../interactions.service';
import { InteractionsStore } from '../interactions.store';

/**
 * `publish` uses this number as the default client address. `createClient` pads its id to four
 * digits, so id "0" gets this same number, while id "1" gets +15550100001.
 */
export const phone = '+15550100000';

/** Creates a client who called today. `fields` replace the default values. */
export const createClient = (id: string, fields: Partial<Interaction> = {}): Interaction => ({
  id,
  isAutomatic: false,
  channels: [{ channelId: `${id}-1`, phone: `+1555010${id.padStart(4, '0')}` }],
  lastRequestType: 'Call',
  lastRequestTime: new Date(),
  accessedByCurrentUser: true,
  recentAgents: { me: new Date().toISOString() },
  ...fields,
});

/**
 * `requestedAt` is read at the call, so a page that is built once and returned twice keeps its
 * first time.
 */
export const toPage = (interactions: Interaction[] = []): InteractionsPage => ({
  interactions,
  size: interactions.length,
  requestedAt: performance.now(),
});

/** Sets up the `TestBed` with a fake backend and fake realtime events. The user's guid is "me". */
export function setUpInteractions({
  api = {},
  contactsApi = {},
  campaigns = {},
  users = [],
  cache = { get: async () => null, set: async () => undefined },
  userId = '1',
  scope = '',
  connectedPhoneNumbers$ = of([]),
}: {
  /**
   * Replaces the default methods of the same name. The other defaults, which return empty results,
   * stay in place.
   */
  api?: Partial<InteractionsApiService>;
  contactsApi?: Partial<ContactsApiService>;
  campaigns?: Partial<CampaignsQuery>;
  users?: Partial<User>[];
  /** Pass null to use the real cache, which keeps its data after the test. */
  cache?: Partial<InteractionsCache> | null;
  /**
   * Only reaches `$auth`, together with the fixed tenant index 7. It is separate from the user's
   * guid.
   */
  userId?: string;
  scope?: string;
  /**
   * The default emits one empty list and completes. Pass a subject to start or end calls during a
   * test.
   */
  connectedPhoneNumbers$?: Observable<readonly string[]>;
} = {}) {
  // Has to happen before the services are injected below, so that they can't read what an earlier
  // test stored.
  localStorage.clear();
  // A plain subject doesn't replay, so an event that is published before anyone subscribes is
  // lost.
  const interactionEvents = new Subject<InteractionDataEvent>();
  const contactEvents = new Subject<ContactOperationMessage>();
  const missedEvents$ = new Subject<MissedEvents>();
  // Builds a new page for each request, so `requestedAt` matches the time of that request.
  const noPage = async () => toPage();
  const providers = [
    fake(InteractionsApiService, {
      getUnanswered: noPage,
      getRecent: noPage,
      getRecentWithInternal: noPage,
      getClients: noPage,
      getColleagues: noPage,
      getClientsDiff: async () => ({ updated: [], deleted: [] }),
      waitForLoading: async () => undefined,
      ...api,
    }),
    fake(ContactsApiService, { search: async () => [], ...contactsApi }),
    { provide: UsersApiService, useValue: { getAll: async () => users } },
    fake(CampaignsQuery, { getEntity: () => undefined, selectAll: () => NEVER, ...campaigns }),
    fake(ACCESS_CONTROL_CONFIG, { scope }),
    fake(SoftphoneCalls, { connectedPhoneNumbers$ }),
    ...(cache ? [fake(InteractionsCache, cache)] : []),
    fake(RequestsControlService, { hasRequestAccess: () => true }),
    {
      provide: ConfigStateQuery,
      useValue: {
        $userGuid: of('me'),
        selectLoading: () => of(false),
        // Never emits or completes, so code that waits for a value from here doesn't continue.
        select: () => NEVER,
        $subscriptionLimits: NEVER,
        // Must be the same guid as in `$userGuid`. The defaults of `createClient` and `publish`
        // also use "me".
        getValue: () => ({ profile: { userGuid: 'me' } }),
        selectInstanceSettings: () => of({ campaignNotesEnabled: false }),
        $usersBatchLimit: of(1),
        $auth: of({ tenantIdx: 7, userId }),
      },
    },
    fake(RealtimeEventsService, {
      missedEvents$,
      subscribeForInteractionData: () => interactionEvents,
      subscribeForContactUpdates: () => contactEvents,
    }),
  ];
  // Must come before the first `inject`, because the `TestBed` can't be configured once its
  // injector exists. A test therefore can't inject anything before calling this function.
  TestBed.configureTestingModule({ providers });
  // In `publish`, the fields of `interaction` replace single defaults, but `event` is spread last,
  // so an `interaction` inside `event` replaces the whole record.
  return {
    query: TestBed.inject(InteractionsQuery),
    service: TestBed.inject(InteractionsService),
    store: TestBed.inject(InteractionsStore),
    missedEvents$,
    modal: TestBed.inject(ModalService),
    /** Publishes an event, by default about a client's incoming call. */
    publish: (interaction: RequestEventRecord, event: Partial<InteractionDataEvent> = {}) =>
      interactionEvents.next({
        requestGuid: 'call',
        interaction: {
          requestType: 'call',
          callOrigin: 'incoming',
          clientAddress: phone,
          timestamp: new Date().toISOString(),
          users: [{ guid: 'me' }],
          ...interaction,
        },
        ...event,
      }),
    // Unlike `publish`, fills in no defaults, so the test has to pass the complete event.
    publishContacts: (event: ContactOperationEvent) =>
      contactEvents.next({ ContactOperationEvent: event }),
  };
}
