/*
 * Checks which client the agent page ends up with as active, and when a link that can't be
 * followed leads to a warning. Each test calls `setUp`, which feeds link parameters to
 * `OpeningService` through a faked route and holds the client list back until `finishLoading`.
 * Tests can therefore look at the state before and after loading. Time passes only when a test
 * advances the fake clock, so the waits are part of what is tested.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, type ParamMap, Router } from '@angular/router';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { fake } from '@core/testing/fake';
import { NotificationTexts } from '@core/toasts/notification-texts.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { WorkplaceLinksService } from '@data/communications/workplace-links.service';
import type {
  InteractionsApiService,
  InteractionsPage,
} from '@data/interactions/interactions-api.service';
import {
  createClient,
  setUpInteractions,
  toPage,
} from '@data/interactions/testing/interactions-test-bed';
import { MessageOutbox } from '@data/messages/message-outbox';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { BehaviorSubject, NEVER } from 'rxjs';
import { OpeningService } from './opening.service';

// Has to run before `setUp` creates the service, or its timers would use the real clock and the
// advances below would not reach them.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const unanswered = { unanswered: true };

function setUp(params: Record<string, string>, api: Partial<InteractionsApiService> = {}) {
  // Stays pending until `finishLoading` resolves it, which gives tests a phase in which the list
  // is still on its way.
  const clients = Promise.withResolvers<InteractionsPage>();
  // Replays the link to whoever subscribes later. The faked `navigate` ignores its arguments and
  // empties the parameters, as if the link had been removed from the URL.
  const queryParamMap = new BehaviorSubject<ParamMap>(convertToParamMap(params));
  const toast = { openWarning: vi.fn() };
  const analytics = { sendEvent: vi.fn() };
  const providers = [
    fake(ActivatedRoute, { queryParamMap, fragment: NEVER }),
    {
      provide: Router,
      useValue: { navigate: async () => queryParamMap.next(convertToParamMap({})) },
    },
    fake(ToastNotificationsService, toast),
    fake(AnalyticsService, analytics),
    fake(MessageOutbox, { sentTo$: NEVER }),
    fake(WebphoneCallQuery, {
      selectAll: () => NEVER,
      selectActive: () => NEVER,
      getAll: () => [],
      getActive: () => undefined,
    }),
  ];
  TestBed.configureTestingModule({ providers: [OpeningService, ...providers] });
  // `api` is spread last, so a test can replace `getClients`. The pending promise is then not
  // used, and `finishLoading` no longer controls the list.
  const interactions = setUpInteractions({
    api: { getClients: () => clients.promise, ...api },
  });
  const links = TestBed.inject(WorkplaceLinksService);
  const opening = TestBed.inject(OpeningService);
  // Client 1 comes before client 2, so 1 is the first row. The async advance also runs promise
  // callbacks, which a synchronous one would not wait for.
  const finishLoading = async () => {
    clients.resolve(toPage([createClient('1'), createClient('2')]));
    await vi.advanceTimersByTimeAsync(500);
  };
  return { ...interactions, links, opening, toast, analytics, finishLoading };
}

it('opens the tab of a link at once, and the linked client when loaded', async () => {
  const { query, opening, finishLoading, toast } = setUp({
    interactionTab: 'Clients',
    interactionId: '2',
  });
  // The list is still pending here, so the tab is already set while no client is active.
  await vi.advanceTimersByTimeAsync(1000);
  expect([query.getActiveTab(), query.getActiveId()]).toEqual(['Clients', null]);
  await finishLoading();
  expect(query.getActiveId()).toBe('2');
  expect(opening.idInView()).toBe('2');
  // `idInView` is temporary: still '2' 500 ms after the list arrived, but null at 1500 ms.
  await vi.advanceTimersByTimeAsync(1000);
  expect(opening.idInView()).toBe(null);
  expect(toast.openWarning).not.toHaveBeenCalled();
});

it.each([
  ['Recent', NotificationTexts.callNotInRecents, 'NotAmongLast7DaysRecents'],
  ['Clients', NotificationTexts.callNotInLatest, 'NotAmong100LatestRequests'],
])('warns once if the linked client is not on the tab %s', async (interactionTab, text, value) => {
  const { query, toast, analytics, finishLoading } = setUp({
    interactionTab,
    interactionId: 'nobody',
    requestGuid: 'call',
    type: 'CouldNotLocateRequest',
  });
  await vi.advanceTimersByTimeAsync(1000);
  // While the list is pending, the client may still turn up in it, so a warning would be
  // premature.
  expect(toast.openWarning).not.toHaveBeenCalled();
  await finishLoading();
  // Nothing was open, so the first row opens.
  expect(query.getActiveId()).toBe('1');
  // Comparing the whole `calls` array checks the text and also that there was just one call.
  expect(toast.openWarning.mock.calls).toEqual([[text]]);
  expect(analytics.sendEvent.mock.calls).toEqual([['AWS_Error', '', { value }]]);
});

it('warns only when the thread has not found the linked request', async () => {
  const { links, toast, finishLoading } = setUp({
    interactionId: '1',
    requestGuid: 'call',
    warningMessage: 'The call is gone',
  });
  let requestGuid: string | null = null;
  links.requestGuid$.subscribe((guid) => (requestGuid = guid));
  await finishLoading();
  expect(requestGuid).toBe('call');
  expect(toast.openWarning).not.toHaveBeenCalled();
  // The warning waits for this negative result, although client 1 has long been loaded. The second
  // call proves that the same request is not reported twice.
  links.finishRequest(false);
  links.finishRequest(false);
  expect(toast.openWarning.mock.calls).toEqual([['The call is gone']]);
});

it('warns about a linked client who was deleted but is still in the cache', async () => {
  const { query, store, toast, publishContacts, finishLoading } = setUp({ interactionId: 'gone' });
  store.add(createClient('gone'));
  // No time needs to pass: the cached client opens while the list is still pending.
  await vi.advanceTimersByTimeAsync(0);
  expect(query.getActiveId()).toBe('gone');
  publishContacts({ deletedContactIds: ['gone'] });
  await finishLoading();
  // The deleted client is closed, and the first row, client 1, does not take its place.
  expect(query.getActiveId()).toBe(null);
  expect(toast.openWarning.mock.calls).toEqual([[expect.stringContaining('this contact')]]);
});

it('waits for a list that could not be loaded, without a warning about deleted clients', async () => {
  let isDown = true;
  const getClients = async () => {
    if (isDown) throw new Error('down');
    return toPage([createClient('2')]);
  };
  const link = { interactionTab: 'Clients', interactionId: '2' };
  const { query, toast } = setUp(link, { getClients });
  // Each request made in this period is rejected. The flag is read per call, so a later retry
  // succeeds without a new setup.
  await vi.advanceTimersByTimeAsync(5000);
  isDown = false;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(query.getActiveId()).toBe('2');
  expect(toast.openWarning).not.toHaveBeenCalled();
});

it.each([
  ['the first row of a list that loads only after a retry', [createClient('2', unanswered)], '2'],
  ['nothing if that list is empty, even if a client calls later', [], null],
])('opens %s', async (_, interactions, expected) => {
  let isDown = true;
  const getUnanswered = async () => {
    if (isDown) throw new Error('down');
    return toPage(interactions);
  };
  const { query, store } = setUp({}, { getUnanswered });
  await vi.advanceTimersByTimeAsync(5000);
  isDown = false;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(query.getActiveId()).toBe(expected);
  // A client who arrives after the first load must not change the choice: '2' stays active in the
  // first case, and null in the second.
  store.add(createClient('3', unanswered));
  await vi.advanceTimersByTimeAsync(2000);
  expect(query.getActiveId()).toBe(expected);
});

it('does not open the linked client if the user has opened another one', async () => {
  const { opening, query, finishLoading } = setUp({ interactionId: '2' });
  await vi.advanceTimersByTimeAsync(0);
  // The user's choice comes while the list is pending. Both clients then load, and the link to 2
  // must not override 1.
  opening.open('1');
  await finishLoading();
  expect(query.getActiveId()).toBe('1');
});
