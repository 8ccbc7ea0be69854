/*
 * Drives the interactions query, service and store together through a shared test bed, and checks
 * which rows, drafts, files and tab lists remain afterwards. Tests feed in realtime events,
 * contact changes or softphone updates, and often hold an API answer back with
 * `Promise.withResolvers` so that they decide whether it arrives before or after a change. Many
 * tests first await the query's active id and only then publish events. The recurring themes are
 * that a synthetic row for an unsaved number gives way to a saved contact, and that older answers
 * or events must not undo newer state. Assertions without `waitFor` also require that the change
 * is applied synchronously.
 */
import { TestBed } from '@angular/core/testing';
import { AccessControlService } from '@core/access-control/access-control.service';
import type { Campaign } from '../campaigns/campaign.model';
import type { RequestEventRecord } from '@core/realtime/interaction-event.model';
import { BehaviorSubject, firstValueFrom, of, ReplaySubject } from 'rxjs';
import { FileUploadService } from './file-upload.service';
import { getInteractionDisplayName } from './interaction-rules.model';
import type { Interaction } from './interaction.model';
import { createClient, phone, setUpInteractions, toPage } from './testing/interactions-test-bed';
import { createSyntheticInteraction } from './synthetic-interaction.model';
import { NEW_CONTACT_ID, NEW_MESSAGE_ID } from './placeholder-interaction.model';

// Some tests install fake timers, and a leftover fake clock would stall the real waits of the next
// test. `void` makes the hook return nothing instead of the `vi` object.
afterEach(() => void vi.useRealTimers());

/**
 * The id under which the row of an unsaved number is expected: the prefix followed by the number
 * itself.
 */
const syntheticId = `synthetic_${phone}`;
/**
 * The service is injected at call time, not when the module loads, so the file goes into the cache
 * of the current test's injector.
 */
const attach = (id: string) =>
  TestBed.inject(FileUploadService).addContactCacheFileById(id, new File(['a'], 'a.txt'), ['txt']);
/**
 * An id without a cache counts as 0, so an entry that was moved away and one that was emptied look
 * the same here.
 */
const countFiles = (id: string) =>
  TestBed.inject(FileUploadService).getContactCache(id)?.files.length ?? 0;
/**
 * Keeps the order of the rows, so comparisons of these ids also check the sorting.
 */
const idsOf = (interactions: readonly Interaction[]) => interactions.map(({ id }) => id);

it('shows a tab when it has loaded, and keeps updating it during many events', async () => {
  // Fake timers are installed before the set-up, so that timers started by the subscription below
  // are already under the test's control.
  vi.useFakeTimers();
  const recents = Promise.withResolvers<ReturnType<typeof toPage>>();
  const { query, service, publish } = setUpInteractions({
    api: { getRecent: () => recents.promise },
  });
  // Each emission becomes one string, the tab followed by its ids, such as 'Recent 1'. The length
  // of the array therefore also counts the emissions.
  const shown: string[] = [];
  query.tabInteractions$.subscribe(({ tab, interactions }) =>
    shown.push([tab, ...idsOf(interactions)].join(' ')),
  );
  // With fake timers, `vi.waitFor` advances the clock itself between its attempts, so this does
  // not hang.
  await vi.waitFor(() => expect(shown).toEqual(['Unanswered']));
  service.setActiveTab('Recent');
  recents.resolve(toPage([createClient('1')]));
  await vi.waitFor(() => expect(shown.at(-1)).toBe('Recent 1'));

  // The events come 100 ms apart. A list that waited for a longer pause between events would still
  // lack the caller's row when the loop ends.
  for (let event = 0; event < 20; event += 1) {
    publish({ evt: 'initial' });
    await vi.advanceTimersByTimeAsync(100);
  }
  // The events last two seconds. The list is emitted about every 300 ms.
  expect(shown.at(-1)).toBe(`Recent ${syntheticId} 1`);
  // Two emissions come before the loop, and 2000 ms at one per 300 ms add about seven, which makes
  // about nine. One emission for each of the 20 events would exceed the limit.
  expect(shown.length).toBeLessThan(12);
});

describe('a call from an unsaved number', () => {
  it('keeps its row, draft and files when a contact is found for the number', async () => {
    const { query, service, store, publish } = setUpInteractions();
    await firstValueFrom(query.selectActiveId());
    // The ring time is kept in a variable because it must still be the time of the request after
    // the call is connected and the row has changed its id.
    const ringsAt = '2026-03-01T10:00:00.000Z';
    publish({ evt: 'initial', timestamp: ringsAt });
    await vi.waitFor(() => expect(query.getEntity(syntheticId)).toBeDefined());
    expect(query.getEntity(syntheticId)).toMatchObject({ lastCallRealtimeStatus: 'Ringing' });
    await service.setActive(syntheticId);
    // The contact has a draft of its own, so the two texts have to be joined when the rows merge.
    // The contact's text comes first: 'Half' and 'Hi' become 'Half\nHi'.
    service.updateDraft('42', { message: 'Half', date: new Date(), number: phone });
    service.updateDraft(syntheticId, { message: 'Hi', date: new Date(), number: phone });
    await attach(syntheticId);

    // Connecting nine seconds later must not move `lastRequestTime`, which is compared with the
    // ring time below.
    publish({ evt: 'connected', timestamp: '2026-03-01T10:00:09.000Z' });
    const crmResolvedContacts = { contacts: [{ contactId: '42', system: 'Self', fullName: '' }] };
    // Only this event names the contact. Until then the call is known by its number alone and
    // stays in the synthetic row.
    publish({ evt: 'initial' }, { crmResolvedContacts });
    // A single id shows that the synthetic row was replaced, not kept beside the contact.
    await vi.waitFor(() => expect(idsOf(query.getAll())).toEqual(['42']));
    expect(store.getActive()).toMatchObject({
      id: '42',
      draft: { message: 'Half\nHi' },
      lastRequestTime: new Date(ringsAt),
    });
    // The file has to be moved. A copy would give [1, 1], and losing it would give [0, 0].
    expect([countFiles(syntheticId), countFiles('42')]).toEqual([0, 1]);
  });

  it('belongs to the contact who has the number as soon as the clients are loaded', async () => {
    // Holding the clients back lets the call arrive while no contact is known for its number,
    // which is what creates the synthetic row.
    const clients = Promise.withResolvers<ReturnType<typeof toPage>>();
    const { query, service, publish } = setUpInteractions({
      api: { getClients: () => clients.promise },
    });
    await firstValueFrom(query.selectActiveId());
    publish({ evt: 'connected' });
    await vi.waitFor(() => expect(query.getCount()).toBe(1));
    await service.setActive(syntheticId);
    // The matching phone is in the second channel, and the first has no phone at all, so the
    // search for the number has to look through all channels.
    const channels = [
      { channelId: 'mail', email: 'a@b.c' },
      { channelId: 'a', phone },
    ];
    // The loaded client's last request is far older than the call, so its data must not replace
    // the live call state.
    const lastRequestTime = new Date(0);
    clients.resolve(toPage([createClient('42', { first_name: 'Ann', channels, lastRequestTime })]));
    // The open interaction follows the merge: the active id changes from the synthetic one to '42'
    // without another `setActive`.
    await vi.waitFor(() => expect(query.getActiveId()).toBe('42'));
    // The name comes from the loaded client and the status from the event. Matching an array also
    // compares its length, so a leftover synthetic row would fail here.
    expect(query.getAll()).toMatchObject([
      { first_name: 'Ann', lastCallRealtimeStatus: 'Ongoing' },
    ]);
  });
});

describe('a client whom a colleague names', () => {
  const contact = { ContactId: '77', Name: 'Ann', ContactRecords: [] };
  // In the store `ContactId` becomes `id`, `Name` becomes `first_name`, and a record of type 1
  // becomes a channel with a phone.
  const named = {
    updatedContacts: [
      { ...contact, ContactRecords: [{ Type: 1, RecordId: 'a', Value: phone } as const] },
    ],
  };
  // `fullName` is empty, so a call that refers to this contact brings the id but no name.
  const crmResolvedContacts = { contacts: [{ contactId: '77', system: 'Self', fullName: '' }] };

  it('is added, so that the next call shows the name', async () => {
    const { query, publish, publishContacts } = setUpInteractions();
    await firstValueFrom(query.selectActiveId());
    // Here the name arrives after the clients are loaded. The cases below cover a name that
    // arrives while they are still loading.
    await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
    publishContacts(named);
    const expected = [{ id: '77', first_name: 'Ann', isAutomatic: false }];
    expect(query.getAll()).toMatchObject(expected);
    // The event has an empty name for the same contact, and that must not erase 'Ann' or add a
    // second row.
    publish({ evt: 'initial' }, { crmResolvedContacts });
    expect(query.getAll()).toMatchObject(expected);
  });

  // The two flags say whether the client also calls and whether the loaded list contains it. All
  // four combinations must end with the same named row.
  it.each([
    ['if only the loaded list contains the client', false, true],
    ['if the client calls and the loaded list is older than the name', true, true],
    ['if the client calls but is missing in the loaded list', true, false],
    ['if the client neither calls nor is in the loaded list', false, false],
  ])('keeps a name that is given while the clients load, %s', async (_, calls, isListed) => {
    const clients = Promise.withResolvers<ReturnType<typeof toPage>>();
    const getClients = () => clients.promise;
    const { query, publish, publishContacts } = setUpInteractions({ api: { getClients } });
    await firstValueFrom(query.selectActiveId());
    // The listed client has the same number but an empty name, so the test fails if the older list
    // wins over the contact change.
    const unnamed = { first_name: '', channels: [{ channelId: 'a', phone }] };
    const page = toPage(isListed ? [createClient('77', unnamed)] : []);
    page.requestedAt -= 1; // `performance.now()` is coarse, and the event must be newer
    // The name is published while the answer is still pending, so it has to be remembered until
    // the list arrives. In the last case it is the only source of the client.
    publishContacts(named);
    if (calls) publish({ evt: 'initial' }, { crmResolvedContacts });
    clients.resolve(page);
    await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
    expect(query.getAll()).toMatchObject([
      { id: '77', first_name: 'Ann', isAutomatic: false, channels: [{ phone }] },
    ]);
  });
});

describe('a new message stays the last request', () => {
  // Takes one digit: `at(5)` is '2026-03-01T10:05:00.000Z', while 10 would give an invalid time.
  const at = (minute: number) => `2026-03-01T10:0${minute}:00.000Z`;
  const channels = [{ channelId: 'a', phone }];
  const question = {
    evt: 'smsMms',
    requestType: 'message',
    messageOrigin: 'inbound',
    text: 'When?',
    unanswered: true,
  } as const;
  // The state that must survive whatever comes later: the guid, text and unanswered flag all still
  // belong to the question.
  const isAsked = { requestGuid: 'question', lastMessageText: 'When?', unanswered: true };

  async function setUpClient() {
    const test = setUpInteractions();
    await firstValueFrom(test.query.selectActiveId());
    // The client has the number that the events use, so they update this row instead of creating a
    // synthetic one. Its time, `at(0)`, is before all the events.
    test.store.add(createClient('1', { channels, lastRequestTime: new Date(at(0)) }));
    return test;
  }

  // Each case lists the late events of the older call. The loop below gives them the call's own
  // time, `at(1)`, unless the case sets another one.
  it.each<[string, RequestEventRecord[]]>([
    ['the end', [{ evt: 'hold' }, { evt: 'completed', requestState: 'connected' }]],
    // A call's last event may contain its end time.
    [
      'an end with a later time',
      [{ evt: 'completed', requestState: 'connected', timestamp: at(5) }],
    ],
    ['a transcription', [{ evt: 'voicemailTranscribed', requestState: 'voiceMail' }]],
    ['the read mark', [{ evt: 'clientRead' }]],
  ])('although %s of an older call arrives later', async (_, events) => {
    const { query, publish } = await setUpClient();
    publish({ evt: 'connected', timestamp: at(1), unanswered: false });
    publish({ ...question, timestamp: at(2) }, { requestGuid: 'question' });
    // `event` is spread last so that a case can override the time. The end at `at(5)` is later
    // than the question at `at(2)` although its call is older, so comparing times alone would
    // choose the wrong request.
    for (const event of events) publish({ timestamp: at(1), unanswered: false, ...event });
    expect(query.getEntity('1')).toMatchObject(isAsked);
    // The read mark belongs to the older call and must not make the question read. The field may
    // be false or not set at all.
    expect(query.getEntity('1')?.isLastRequestRead).toBeFalsy();
  });

  it('although the softphone then updates an older call, or an older message is sent', async () => {
    const { query, service, publish } = await setUpClient();
    publish({ evt: 'connected', timestamp: at(1) });
    // The time comes from the machine's clock, while the events use fixed times. The shared guid
    // 'call' is what connects the two softphone updates to one call.
    const call = { ...createClient('1'), requestGuid: 'call', lastRequestTime: new Date() };
    await service.updateInteraction({ ...call, lastCallRealtimeStatus: 'Ongoing' });
    publish({ ...question, timestamp: at(3) }, { requestGuid: 'question' });
    // This guid was already replaced by the question as the last request, so the update must not
    // bring the call back.
    await service.updateInteraction({ ...call, lastCallState: 'Accepted' });
    // The time is marked as the service's own, so it can be compared with the question's: `at(2)`
    // is before `at(3)`, and the sent message stays in the background.
    const message = { requestGuid: 'sent', hasServiceTime: true, lastRequestTime: new Date(at(2)) };
    await service.updateInteraction({ ...createClient('1'), ...message });
    expect(query.getEntity('1')).toMatchObject(isAsked);
    // A guid that has not been seen before is a new request, so this time the softphone's update
    // does replace the question.
    await service.updateInteraction({ ...call, requestGuid: 'next call' });
    expect(query.getEntity('1')?.requestGuid).toBe('next call');
  });
});

describe('an answer to a request from before a change', () => {
  const message = {
    lastRequestType: 'Message',
    isLastRequestRead: false,
    requestGuid: 'm',
  } as const;

  // Changes have to be remembered for clients in the store and also for clients who will only
  // appear with the answer.
  it.each([
    ['clients who are in the store', true],
    ['clients who are not in the store yet', false],
  ])('does not overwrite the changes of %s', async (_, areKnown) => {
    const ann = createClient('1', { first_name: 'Ann', channels: [{ channelId: 'a', phone }] });
    // The page is created before the changes below, so it stands for an answer that was requested
    // earlier and still has the old name, the deleted client and the unread message.
    const page = toPage([ann, createClient('2'), createClient('3', message)]);
    const clients = Promise.withResolvers<typeof page>();
    const { query, service, store, publish, publishContacts } = setUpInteractions({
      api: { getClients: () => clients.promise },
      contactsApi: { markAsRead: async () => undefined },
    });
    await firstValueFrom(query.selectActiveId());
    if (areKnown) store.addCached(page.interactions);
    // If the clients are not in the store yet, this call is known only by its number. No synthetic
    // row may be left over once client '1' gets that number.
    publish({ evt: 'connected' });
    publish({ evt: 'completed', requestState: 'connected' });
    const records = [{ Type: 1, RecordId: 'a', Value: phone } as const];
    publishContacts({
      updatedContacts: [{ ContactId: '1', Name: 'Eve', Comment: 'VIP', ContactRecords: records }],
      deletedContactIds: ['2'],
    });
    // Only a client in the store is marked as read. In the other case the page's unread state is
    // correct, which is why the last assertion expects `areKnown`.
    if (areKnown) await service.markAsRead('3');
    clients.resolve(page);
    await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
    // Client '2' is in the page but was deleted after the request, so the answer must not add it
    // again. Sorting leaves the order of the rows out of this test.
    expect(idsOf(query.getAll()).toSorted()).toEqual(['1', '3']);
    expect(query.getEntity('1')).toMatchObject({ first_name: 'Eve', comment: 'VIP' });
    expect(query.getEntity('3')?.isLastRequestRead).toBe(areKnown);
  });

  it('marks no message as read that arrived after the request', async () => {
    // The backend's answer is held back so that a new message can arrive between the request and
    // its success.
    const answer = Promise.withResolvers<void>();
    const { query, service, store, publish } = setUpInteractions({
      contactsApi: { markAsRead: () => answer.promise },
    });
    await firstValueFrom(query.selectActiveId());
    store.add(createClient('1', { ...message, channels: [{ channelId: 'a', phone }] }));
    // Not awaited yet, because the promise can settle only after `answer` is resolved below.
    const marking = service.markAsRead('1');
    // `performance.now()` is coarse, and the event must be newer.
    await new Promise((resolve) => setTimeout(resolve, 2));
    const next = { evt: 'smsMms', requestType: 'message', messageOrigin: 'inbound' } as const;
    publish({ ...next, text: 'When?' }, { requestGuid: 'question' });
    // The success covers only what was there when the request was made. Applying it to the current
    // row would mark the new question as read.
    answer.resolve();
    await marking;
    expect(query.getEntity('1')).toMatchObject({ lastMessageText: 'When?' });
    expect(query.getEntity('1')?.isLastRequestRead).toBeFalsy();
  });

  it('does not reopen a call that has ended, and neither does a late event', async () => {
    const live = { lastCallRealtimeStatus: 'Ongoing', requestGuid: 'call' } as const;
    const lastRequestTime = new Date();
    const channels = [{ channelId: 'a', phone }];
    // The page shows the call as still ongoing, with the same time that the end event will have.
    // The times are equal, so they cannot tell which state is newer.
    const page = toPage([createClient('1', { ...live, channels, lastRequestTime })]);
    const recents = Promise.withResolvers<typeof page>();
    const { query, service, publish } = setUpInteractions({
      api: { getRecent: () => recents.promise },
    });
    await firstValueFrom(query.selectActiveId());
    // The load starts before the call ends and is answered after it, so its ongoing status is
    // already outdated when it arrives.
    const loading = service.load({ tab: 'Recent' });
    const timestamp = lastRequestTime.toISOString();
    publish({ evt: 'completed', requestState: 'connected', timestamp });
    recents.resolve(page);
    await loading;
    // A late 'connected' event with the same time must not reopen the call either. An ended call
    // stays ended whatever the order of arrival.
    publish({ evt: 'connected', timestamp });
    expect(query.getAll()).toMatchObject([{ id: '1', lastCallState: 'Accepted' }]);
    expect(query.getEntity('1')?.lastCallRealtimeStatus).toBeUndefined();
  });
});

it('changes a missed call to an abandoned one when the campaigns are loaded', async () => {
  // The subject has no value yet, so the event is handled before any campaign is known. It replays
  // the latest list to later subscribers.
  const campaigns$ = new ReplaySubject<Campaign[]>(1);
  const { query, publish } = setUpInteractions({ campaigns: { selectAll: () => campaigns$ } });
  await firstValueFrom(query.selectActiveId());
  const missed = { evt: 'completed', requestState: 'missed', callOrigin: 'outcamp' } as const;
  // Without the campaign's mode the call can only be shown as missed.
  publish({ ...missed, campaignId: 'a' });
  expect(query.getAll()).toMatchObject([{ lastCallState: 'Missed' }]);
  // The campaign's id matches the `campaignId` of the call, and its mode is 'Predictive', so the
  // existing row is reclassified without a new event. The cast is needed because only these two
  // fields are given.
  campaigns$.next([{ id: 'a', mode: 'Predictive' } as Campaign]);
  expect(query.getAll()).toMatchObject([{ lastCallState: 'Abandoned' }]);
});

it('shows each visitor of the web site in a separate row', async () => {
  const { query, publish } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  const text = { evt: 'smsMms', requestType: 'message', messageOrigin: 'inbound' } as const;
  // Both visitor addresses contain the single digit 7, so comparing them like phone numbers, by
  // digits alone, would merge the two visitors.
  publish({ ...text, clientAddress: 'visitor-a7', isWidget: true, widgetAddress: 'Ann' });
  publish({ ...text, clientAddress: 'visitor-b7', isWidget: true });
  // The first visitor writes again without a name. The row has to be reused and must keep 'Ann'
  // from the first message.
  publish({ ...text, clientAddress: 'visitor-a7', isWidget: true });
  expect(query.getAll().map((visitor) => getInteractionDisplayName(visitor))).toEqual([
    'Ann',
    'Site visitor',
  ]);
});

it('loads all colleagues of a large company, even after one page has failed', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  let isCut = true;
  // Pages 1 to 7 are full, page 8 has one colleague and page 9 is empty. With 200 per page this
  // gives 7 * 200 + 1 = 1401 rows.
  const getColleagues = async (size: number, page: number) => {
    if (isCut && page === 4) throw new Error('cut');
    const length = page < 8 ? size : Math.max(0, 9 - page);
    return toPage(Array.from({ length }, (_, index) => createClient(`${page}-${index}`)));
  };
  const { service, store } = setUpInteractions({ api: { getColleagues } });
  await service.load({ tab: 'Colleagues' });
  // Three pages have arrived before page 4 fails, but a partial list must not count as loaded, or
  // the missing colleagues would not be requested again.
  expect(store.getValue()).toMatchObject({ colleaguesLoaded: false, failedTabs: ['Colleagues'] });
  isCut = false;
  // Two loads at the same time must both finish and leave one complete list with the failure
  // cleared.
  await Promise.all([service.load({ tab: 'Colleagues' }), service.load({ tab: 'Colleagues' })]);
  expect(store.getValue()).toMatchObject({ colleaguesLoaded: true, failedTabs: [] });
  expect(store.getAll()).toHaveLength(7 * 200 + 1);
});

it('adds the other colleague of an internal call, but ignores calls of others', async () => {
  const { query, publish } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  const call = { evt: 'connected', callOrigin: 'internal', clientAddress: '101' } as const;
  // The current user is 'me', so the row belongs to the other participant, 'ann'. The next call
  // has the same address but does not involve 'me', so it must leave no row.
  publish({ ...call, users: [{ guid: 'me' }, { guid: 'ann' }] });
  publish({ ...call, users: [{ guid: 'bob' }, { guid: 'eve' }] });
  await vi.waitFor(() =>
    expect(query.getAll()).toMatchObject([{ id: 'ann', lastRequestDirection: 'Outbound' }]),
  );
});

describe('when contacts change', () => {
  const record = {
    ContactId: '12',
    Name: 'Ann',
    ContactRecords: [{ Type: 1, RecordId: 'a', Value: phone }],
  } as const;

  // A contact may reach this client as created or as updated, and both lists have to replace the
  // automatic row.
  it.each(['createdContacts', 'updatedContacts'])(
    'a saved contact replaces the automatic one with the same number (%s)',
    async (list) => {
      const { query, service, store, publishContacts } = setUpInteractions();
      await firstValueFrom(query.selectActiveId());
      // The channel id differs from the record's 'a', so the number is the only thing that links
      // the two contacts.
      const channels = [{ channelId: 'b', phone }];
      store.add([createClient('77', { isAutomatic: true, channels }), createClient('1')]);
      await service.setActive('77');
      // The new contact and the deletion of the old one come in one event. The open interaction
      // must move to '12' before '77' is gone, or it would be closed.
      publishContacts({ [list]: [record], deletedContactIds: ['77'] });
      await vi.waitFor(() => expect(query.getActiveId()).toBe('12'));
      expect(query.getAll()).toMatchObject([
        { id: '1' },
        { first_name: 'Ann', isAutomatic: false },
      ]);
    },
  );

  it('updates loaded clients, ignores unreadable records, and closes a deleted client', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { query, service, store, publishContacts } = setUpInteractions();
    await firstValueFrom(query.selectActiveId());
    store.add([createClient('12'), createClient('13')]);
    await service.setActive('13');
    // A record of type 0 cannot be turned into a channel. The contact is therefore skipped, but
    // the rest of the event must still be applied.
    const broken = {
      ...record,
      ContactId: '14',
      ContactRecords: [{ ...record.ContactRecords[0], Type: 0 }],
    } as const;
    // Contact '15' has no records and is not in the store, so it is not added. The arrays are
    // copied because `as const` made them readonly.
    publishContacts({
      updatedContacts: [
        { ...record, ContactRecords: [...record.ContactRecords] },
        { ...record, ContactId: '15', ContactRecords: [] },
      ],
      createdContacts: [{ ...broken, ContactRecords: [...broken.ContactRecords] }],
      deletedContactIds: ['13'],
    });
    // Client '13' has no draft, files or call that would have to be kept, so its deletion leaves
    // nothing open.
    await vi.waitFor(() => expect(query.getActiveId()).toBeNull());
    expect(query.getAll()).toMatchObject([{ id: '12', first_name: 'Ann' }]);
  });
});

it('moves the draft and the files of a deleted client to the number they are meant for', async () => {
  const { query, service, store, publishContacts } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  const channels = [
    { channelId: 'a', phone: '+15550200000' },
    { channelId: 'b', phone },
  ];
  store.add([createClient('1', { first_name: 'Ann', channels }), createClient('2')]);
  await service.setActive('1');
  // The second number is chosen and the draft has no number of its own, so the chosen channel
  // decides where the draft goes. Taking the first channel would create a row for the wrong
  // number.
  service.updateActiveChannelId('1', 'b');
  service.updateDraft('1', { message: 'On my way', date: new Date(), number: '' });
  await attach('1');
  // Both clients are deleted, but only '1' has unsent content. Client '2' therefore leaves no
  // synthetic row behind.
  publishContacts({ deletedContactIds: ['1', '2'] });
  expect(idsOf(query.getAll())).toEqual([syntheticId]);
  expect(store.getActive()).toMatchObject({
    id: syntheticId,
    lastRequestType: 'Call',
    draft: { message: 'On my way' },
  });
  expect(countFiles(syntheticId)).toBe(1);
});

it('keeps the caller open if a colleague deletes the client during the call', async () => {
  const { query, service, store, publishContacts } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  // The client has no channels listed here, so the number of the synthetic row comes from
  // `lastInteractedNumber`.
  const call = { lastCallRealtimeStatus: 'Ongoing', lastInteractedNumber: phone } as const;
  store.add(createClient('1', call));
  await service.setActive('1');
  publishContacts({ deletedContactIds: ['1'] });
  expect(store.getActive()).toMatchObject({ id: syntheticId, lastCallRealtimeStatus: 'Ongoing' });
});

it("keeps the caller open even if the client's last request is a message", async () => {
  // The row itself has no live call status because its last request is a message. The connected
  // numbers are what shows that the client is on the phone.
  const { query, service, store, publishContacts } = setUpInteractions({
    connectedPhoneNumbers$: of([phone]),
  });
  await firstValueFrom(query.selectActiveId());
  // The connected number is the second one, so the synthetic row must be created for it and not
  // simply for the first channel.
  const channels = [{ phone: '+15550200000' }, { phone }];
  store.add(createClient('1', { lastRequestType: 'Message', channels }));
  await service.setActive('1');
  publishContacts({ deletedContactIds: ['1'] });
  expect(store.getActive()).toMatchObject({ id: syntheticId });
});

it('sends messages to the chosen number, even after the client was changed by an event', async () => {
  const { query, service, store, publishContacts } = setUpInteractions();
  const channels = [
    { channelId: 'a', phone },
    { channelId: 'b', phone: '+15550200000' },
  ];
  store.add(createClient('1', { channels }));
  await firstValueFrom(query.selectActiveId());
  service.updateActiveChannelId('1', 'b');
  // Records have no field for the chosen channel. When the channels are rebuilt from them, the
  // choice has to be carried over from the old row.
  const toRecord = (channel: { channelId: string; phone: string }) =>
    ({ Type: 1, RecordId: channel.channelId, Value: channel.phone }) as const;
  publishContacts({
    updatedContacts: [{ ContactId: '1', Name: 'Ann', ContactRecords: channels.map(toRecord) }],
  });
  // Waiting for the new name makes sure that the event was applied before the chosen channel is
  // checked.
  await vi.waitFor(() => expect(query.getEntity('1')?.first_name).toBe('Ann'));
  expect(query.getEntity('1')?.channels?.map(({ active }) => active)).toEqual([false, true]);
});

describe('the typed number is still chosen for messages', () => {
  const typed = '+15550200000';
  // The typed number is second on purpose: falling back to the first channel would make the
  // expectation below fail.
  const numbers = [
    { channelId: 'a', phone },
    { channelId: 'b', phone: typed },
  ];
  const client = createClient('12', { first_name: 'Ann', channels: numbers });
  const draft = { message: '', date: new Date(), number: typed };

  // Each case receives the set-up and reaches the same end in its own way: client '12' is open and
  // the typed number is active.
  it.each<[string, (test: ReturnType<typeof setUpInteractions>) => Promise<void>]>([
    [
      'when the client who has the number is opened',
      async ({ service }) => {
        await service.newMessage();
        service.updateDraft(NEW_MESSAGE_ID, draft);
        service.moveNewMessageToClient(client);
      },
    ],
    [
      'after the first message was sent to it',
      async ({ service, store }) => {
        await service.newMessage();
        service.updateDraft(NEW_MESSAGE_ID, draft);
        store.add(client);
        service.finishNewMessage('12', typed);
      },
    ],
    [
      'when a colleague adds the number to a client',
      async ({ service, store, publishContacts }) => {
        // The automatic client has only the typed number. After the merge into '12', which has two
        // numbers, that one must remain the chosen one.
        const channels = [{ channelId: 'x', phone: typed }];
        store.add([client, createClient('77', { isAutomatic: true, channels })]);
        await service.setActive('77');
        const records = numbers.map(
          ({ channelId, phone: Value }) => ({ Type: 1, RecordId: channelId, Value }) as const,
        );
        const updatedContacts = [{ ContactId: '12', Name: 'Ann', ContactRecords: records }];
        publishContacts({ updatedContacts, deletedContactIds: ['77'] });
      },
    ],
  ])('%s', async (_, begin) => {
    const test = setUpInteractions();
    await firstValueFrom(test.query.selectActiveId());
    await begin(test);
    expect(test.store.getActive()).toMatchObject({
      id: '12',
      channels: [{ active: false }, { active: true, phone: typed }],
    });
    // The draft contained only a number and no text, so nothing is left to keep as a draft once
    // the number is chosen.
    expect(test.store.getActive()?.draft).toBeUndefined();
  });
});

describe('leaving an interaction with unsent files', () => {
  it('asks once, and stays if the user wants to go back', async () => {
    const { query, service, store, modal } = setUpInteractions();
    store.add([createClient('1'), createClient('2')]);
    await firstValueFrom(query.selectActiveId());
    await service.setActive('1');
    await attach('1');
    const questions: string[] = [];
    modal.$modalChanged.subscribe(({ title }) => questions.push(title));

    // Not awaited at once, because the promise settles only after the modal is answered. Awaiting
    // it here would block the test.
    const left = service.newContact();
    modal.confirmModal('cancelled');
    await left;
    expect(questions).toEqual(['Attachments will be lost']);
    // Going back must leave everything as it was: the same client, the same tab and no empty new
    // contact.
    expect([query.getActiveId(), query.getActiveTab()]).toEqual(['1', 'Unanswered']);
    expect(query.hasEntity(NEW_CONTACT_ID)).toBe(false);

    const going = service.setActive('2');
    modal.confirmModal('confirmed');
    await going;
    // After confirmation the files are dropped together with the move, so returning to '1' would
    // not ask again.
    expect([query.getActiveId(), countFiles('1')]).toEqual(['2', 0]);
  });
});

it('removes a new message without text, and restores one with a draft', async () => {
  const { query, service, store } = setUpInteractions();
  store.add(createClient('1'));
  await firstValueFrom(query.selectActiveId());
  await service.newMessage();
  expect(query.getActiveId()).toBe(NEW_MESSAGE_ID);
  // Leaving is what removes the empty message. A draft, as in the second half of the test, keeps
  // it in the list.
  await service.setActive('1');
  expect(query.hasEntity(NEW_MESSAGE_ID)).toBe(false);

  await service.newMessage();
  service.updateDraft(NEW_MESSAGE_ID, { message: 'Hi', date: new Date(), number: '' });
  await service.newContact();
  expect(query.hasEntity(NEW_MESSAGE_ID)).toBe(true);
  // The refresh must not lose the unsent message, so its draft has to be there again afterwards.
  await service.refresh();
  expect(query.getEntity(NEW_MESSAGE_ID)).toMatchObject({ draft: { message: 'Hi' } });
});

it('after a restart, moves the draft of an unsaved number to its contact', async () => {
  const caller = createClient('77', { isAutomatic: true, channels: [{ phone }] });
  const { query } = setUpInteractions({ api: { getUnanswered: async () => toPage([caller]) } });
  const draft = { id: syntheticId, message: 'Hi', date: new Date(), clientNumber: phone };
  // The draft is stored before the first subscription, as if an earlier session had left it.
  // Storage uses `clientNumber` where `updateDraft` takes `number`.
  localStorage.setItem(`me-interaction-draft-${syntheticId}`, JSON.stringify(draft));
  await firstValueFrom(query.selectActiveId());
  // The caller has the number in the draft's synthetic id, so the draft goes to '77' and no
  // separate row for the number remains.
  await vi.waitFor(() =>
    expect(query.getAll()).toMatchObject([{ id: '77', draft: { message: 'Hi' } }]),
  );
});

it('after a restart, restores the draft of a contact who writes again', async () => {
  const { query, publish } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  const draft = { id: '77', message: 'Hi', date: new Date(), clientNumber: phone };
  // The draft is written after the start, while '77' has no row. It must be looked up when the
  // contact's row is created, not only once at the start.
  localStorage.setItem('me-interaction-draft-77', JSON.stringify(draft));
  const crmResolvedContacts = { contacts: [{ contactId: '77', system: 'Self', fullName: '' }] };
  publish({ evt: 'smsMms', requestType: 'message' }, { crmResolvedContacts });
  expect(query.getEntity('77')).toMatchObject({ draft: { message: 'Hi' } });
});

it('shows a draft as another window changes or sends it, unless it was changed here too', async () => {
  const { query, service, store } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
  store.add(['1', '2', '3', '4'].map((id) => createClient(id)));
  const toDraft = (message: string) => ({ message, date: new Date(), number: '' });
  // Browsers send `storage` events only to the other windows, so the test dispatches them itself.
  // An undefined text becomes null, which means that the key did not exist before or was removed.
  const change = (id: string, before?: string, after?: string) => {
    const toText = (text?: string) =>
      text === undefined ? null : JSON.stringify({ id, ...toDraft(text), clientNumber: '' });
    const [oldValue, newValue] = [toText(before), toText(after)];
    const key = `me-interaction-draft-${id}`;
    dispatchEvent(new StorageEvent('storage', { key, oldValue, newValue }));
  };
  service.updateDraft('1', toDraft('Half'));
  service.updateDraft('2', toDraft('Half of it'));
  // The other window extends 'Half' and then sends it. Client '1' has the same old text and
  // follows to the removal. Client '2' has 'Half of it', which differs from the old value, so the
  // local text is kept.
  for (const id of ['1', '2', '3']) {
    change(id, 'Half', 'Half a sentence');
    change(id, 'Half a sentence');
  }
  // Without an old value this is a new draft, and the row takes it over because it has none of its
  // own.
  change('4', undefined, 'Half');
  const texts = query.getAll().map(({ draft }) => draft?.message);
  expect(texts).toEqual([undefined, 'Half of it', undefined, 'Half']);
});

it('continues the new message of another window, and removes it when it is sent there', async () => {
  const { query, service } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  const draft = { id: NEW_MESSAGE_ID, message: 'Hi', date: new Date(), clientNumber: phone };
  const [key, oldValue] = [`me-interaction-draft-${NEW_MESSAGE_ID}`, JSON.stringify(draft)];
  localStorage.setItem(key, oldValue);
  // The new message picks up the stored draft, including its number, instead of starting empty.
  await service.newMessage();
  expect(query.getEntity(NEW_MESSAGE_ID)?.draft).toMatchObject({ message: 'Hi', number: phone });
  // The message has a draft, so it stays in the list when another client is opened. That leaves a
  // row for the next event to remove.
  await service.setActive(createClient('1'));
  localStorage.removeItem(key);
  dispatchEvent(new StorageEvent('storage', { key, oldValue, newValue: null }));
  expect(query.hasEntity(NEW_MESSAGE_ID)).toBe(false);
});

it('hides new unanswered interactions while the tab has a manual refresh', async () => {
  const { query, service, store } = setUpInteractions();
  const shown: string[] = [];
  // The marker 'and more' is added when rows are held back, so the strings show both the visible
  // ids and the hint.
  query.tabInteractions$.subscribe(({ interactions, hasNewInteractions }) =>
    shown.push([...idsOf(interactions), ...(hasNewInteractions ? ['and more'] : [])].join(' ')),
  );
  await firstValueFrom(query.selectActiveId());
  service.setTabUpdateMode('Unanswered', 'manual');
  service.refreshUnansweredTab();
  // The time is one second ahead, so the request is certainly newer than the refresh even if both
  // happen in the same millisecond.
  store.add(createClient('1', { unanswered: true, lastRequestTime: new Date(Date.now() + 1000) }));
  await vi.waitFor(() => expect(shown.at(-1)).toBe('and more'));
  // Back in automatic mode, the held row appears without another refresh.
  service.setTabUpdateMode('Unanswered', 'auto');
  await vi.waitFor(() => expect(shown.at(-1)).toBe('1'));
});

it('keeps each answered row in its place for three seconds', async () => {
  vi.useFakeTimers();
  const { query, service, store } = setUpInteractions();
  let shown = '';
  query.tabInteractions$.subscribe(({ interactions }) => (shown = idsOf(interactions).join('')));
  const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
  await vi.waitFor(() => expect(query.getActiveTab()).toBe('Unanswered'));
  await wait(1);
  // Client '1' called one minute ago and '3' three minutes ago, so newest first gives '123'.
  const calledAt = (minute: number) => new Date(Date.now() - minute * 60_000);
  store.add(
    [1, 2, 3].map((id) =>
      createClient(`${id}`, { unanswered: true, lastRequestTime: calledAt(id) }),
    ),
  );
  await wait(1);
  // Each call takes one second of fake time, which the timings below have to include.
  const answer = async (id: string, unanswered = false) => {
    store.update(id, { unanswered });
    await wait(1);
    return shown;
  };
  expect(await answer('2')).toBe('123');
  expect(await answer('3')).toBe('123');
  // Client '2' was answered 3.4 seconds ago and is gone. Client '3' was answered 2.4 seconds ago
  // and still has its place.
  await wait(1.4);
  expect(shown).toBe('13');
  // Client '3' becomes unanswered again before its three seconds are over. The pending removal has
  // to be cancelled, so it is still there five seconds later.
  expect(await answer('3', true)).toBe('13');
  await wait(5);
  expect(shown).toBe('13');

  await answer('3');
  // A removed client disappears at once. Only answered rows are held, so '3' stays after 1.5
  // seconds.
  store.remove('1');
  await wait(0.5);
  expect(shown).toBe('3');
  // Leaving the tab ends the hold. On return only two seconds have passed since '3' was answered,
  // yet it is no longer shown.
  service.setActiveTab('Clients');
  service.setActiveTab('Unanswered');
  await wait(0.5);
  expect(shown).toBe('');

  await answer('2', true);
  expect(await answer('3', true)).toBe('23');
  service.setActiveTab('Recent');
  // Client '2' is answered while another tab is visible, so there is no place to keep and it is
  // missing on return. Client '3', answered on the visible tab, is held again.
  await answer('2');
  service.setActiveTab('Unanswered');
  await wait(0.1);
  expect(shown).toBe('3');
  expect(await answer('3')).toBe('3');
});

it('shows clients and colleagues on the recent tab while they are on the phone', async () => {
  const connectedPhoneNumbers$ = new BehaviorSubject<readonly string[]>([]);
  const { query, service, store } = setUpInteractions({ connectedPhoneNumbers$ });
  const shown: string[] = [];
  query.tabInteractions$.subscribe(({ interactions, numbers }) =>
    shown.push([...idsOf(interactions), 'on', ...numbers].join(' ')),
  );
  await firstValueFrom(query.selectActiveId());
  service.setActiveTab('RecentWithInternal');
  // With no recent agents these rows are not listed on this tab by themselves, so what appears
  // below is due to the connected numbers.
  const long = { recentAgents: {} };
  store.add([
    createClient('1', { ...long, channels: [{ phone }] }),
    createClient('ann', { ...long, userGuid: 'ann', extension: '101', channels: [] }),
    createClient('2', long),
  ]);
  // The live status alone is not enough: 'ann' must not appear until her extension is among the
  // connected numbers.
  store.update('ann', { lastCallRealtimeStatus: 'Ongoing' });
  connectedPhoneNumbers$.next([phone]);
  await vi.waitFor(() => expect(shown.at(-1)).toBe(`1 on ${phone}`));
  // The colleague has no channels and is found by her extension instead.
  connectedPhoneNumbers$.next(['101']);
  await vi.waitFor(() => expect(shown.at(-1)).toBe('ann on 101'));
  connectedPhoneNumbers$.next([]);
  await vi.waitFor(() => expect(shown.at(-1)).toBe('on'));
});

it('sends one request to the backend for all numbers that are not in the store', async () => {
  const search = vi.fn(async () => [createClient('9')]);
  const { query, store } = setUpInteractions({ contactsApi: { search } });
  store.add(createClient('1', { channels: [{ phone }] }));
  // The middle number belongs to a client in the store. Only '101' and '202' are sent, joined with
  // a comma in a single request, and the stored client comes first in the result.
  const found = await query.searchContact({ phone: ['101', phone, '202'], includeApiSearch: true });
  expect(idsOf(found)).toEqual(['1', '9']);
  expect(search.mock.calls).toEqual([[{ phone: '101,202', includeApiSearch: true }]]);
  await expect(query.searchContact({ phone: [] })).rejects.toThrow('Phone is not provided');
});

it("keeps the service's time when the softphone updates the call again", async () => {
  const { query, service, publish } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  const [local, timestamp] = [new Date(), '2026-03-01T10:00:00.000Z'];
  const call = { ...createClient('1', { channels: [{ phone }] }), requestGuid: 'call' };
  // No service time is known for the call yet, so the softphone's local time is used.
  await service.updateInteraction({ ...call, lastRequestTime: local });
  expect(query.getEntity('1')?.lastRequestTime).toEqual(local);
  publish({ evt: 'completed', requestState: 'connected', timestamp });
  // The same guid means the same call, so the service's time from the event stays although the
  // softphone sends its local time again.
  await service.updateInteraction({ ...call, lastRequestTime: local });
  expect(query.getEntity('1')?.lastRequestTime).toEqual(new Date(timestamp));
  // The next call has no service time, so the one of the previous call must not be kept for it.
  await service.updateInteraction({ ...call, requestGuid: 'next', lastRequestTime: local });
  expect(query.getEntity('1')?.lastRequestTime).toEqual(local);
});

it('writes a call to the contact who has replaced the synthetic interaction', async () => {
  const { query, service, publish } = setUpInteractions();
  await firstValueFrom(query.selectActiveId());
  publish({ evt: 'initial' });
  // This copy is taken before the contact is found, so it keeps the synthetic id, as a softphone
  // that still holds the old interaction would.
  const [caller] = query.getAll();
  const crmResolvedContacts = { contacts: [{ contactId: '42', system: 'Self', fullName: '' }] };
  publish({ evt: 'initial' }, { crmResolvedContacts });
  // The update has an id that is no longer in the store. It must reach '42' and must not create
  // the synthetic row again.
  await service.updateInteraction({
    ...(caller as Interaction),
    lastCallRealtimeStatus: 'Ongoing',
  });
  expect(query.getAll()).toMatchObject([{ id: '42', lastCallRealtimeStatus: 'Ongoing' }]);
});

it('reloads the clients after a refresh if they are needed, and reports a failed tab', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const getClientsDiff = vi.fn(async () => ({ updated: [], deleted: [] }));
  // Only the first request fails, so the refresh can show that the failure is cleared again.
  const getUnanswered = vi
    .fn()
    .mockRejectedValueOnce(new Error('503'))
    .mockResolvedValue(toPage([createClient('1')]));
  const { query, service } = setUpInteractions({ api: { getClientsDiff, getUnanswered } });
  const loaded: boolean[] = [];
  // The subscription stays open, which is what makes the clients needed: the refresh then loads
  // them again without a further request from the test.
  query.selectClientsLoaded().subscribe((value) => loaded.push(value));
  await vi.waitFor(() => expect(loaded.at(-1)).toBe(true));
  expect(await firstValueFrom(query.selectLoadFailed('Unanswered'))).toBe(true);
  await service.refresh();
  await vi.waitFor(() => expect(loaded).toEqual([false, true, false, true]));
  expect(getClientsDiff).toHaveBeenCalledTimes(2);
  expect(await firstValueFrom(query.selectLoadFailed('Unanswered'))).toBe(false);
});

it('reloads the visible tab and the changed clients when the events start', async () => {
  const missedCall = createClient('1', { unanswered: true });
  // The first answer is empty and later ones contain the call, as if it had been missed before the
  // events started.
  const getUnanswered = vi.fn(async () => toPage([missedCall])).mockResolvedValueOnce(toPage());
  const getClients = vi.fn(async () => toPage());
  const getClientsDiff = vi.fn(async () => ({ updated: [], deleted: [] }));
  const { query, missedEvents$ } = setUpInteractions({
    api: { getUnanswered, getClients, getClientsDiff },
  });
  const loading: boolean[] = [];
  query.selectClientsLoaded().subscribe((areLoaded) => loading.push(!areLoaded));
  await vi.waitFor(() => expect(loading).toEqual([true, false]));
  missedEvents$.next('start');
  await vi.waitFor(() => expect(idsOf(query.getAll())).toEqual(['1']));
  // The full list is requested just once. After the start only the differences are loaded, which
  // is why `getClientsDiff` has two calls.
  expect(getClients).toHaveBeenCalledOnce();
  expect(getClientsDiff).toHaveBeenCalledTimes(2);
  // The reload runs in the background, so subscribers do not see the clients as loading a second
  // time.
  expect(loading).toEqual([true, false]);
});

it('retries the load of the visible tab without showing a loading state', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  // Two requests fail and the third succeeds, so one retry is not enough for this test.
  const getUnanswered = vi
    .fn(async () => toPage([createClient('1', { unanswered: true })]))
    .mockRejectedValueOnce(new Error('503'))
    .mockRejectedValueOnce(new Error('503'));
  vi.useFakeTimers();
  const { query } = setUpInteractions({ api: { getUnanswered } });
  const loading: boolean[] = [];
  query.selectLoading('Unanswered').subscribe((isLoading) => loading.push(isLoading));
  // The tab is still marked as failed after 2.9 seconds and has recovered after 3.1, so the
  // successful attempt falls between them.
  await vi.advanceTimersByTimeAsync(2900);
  expect(query.getValue().failedTabs).toEqual(['Unanswered']);
  await vi.advanceTimersByTimeAsync(200);
  expect(query.getValue().failedTabs).toEqual([]);
  expect(idsOf(query.getAll())).toEqual(['1']);
  // The retries never set the loading state, and the console reports the failure once although two
  // requests failed.
  expect(loading).toEqual([false]);
  expect(error).toHaveBeenCalledOnce();
});

it('after a change of rights, keeps only allowed clients, and the open one with its draft', async () => {
  const [ann, bob] = [createClient('1'), createClient('2')];
  // The first answer contains both clients under the old rights, and later ones are empty. What
  // remains therefore depends on the client list.
  const getUnanswered = vi.fn(async () => toPage()).mockResolvedValueOnce(toPage([ann, bob]));
  const getClients = vi.fn(async () => toPage([ann])).mockResolvedValueOnce(toPage([ann, bob]));
  const { query, service } = setUpInteractions({ api: { getUnanswered, getClients }, scope: 'a' });
  await firstValueFrom(query.selectActiveId());
  await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
  await service.setActive('1');
  service.updateDraft('1', { message: 'Hi', date: new Date(), number: '' });
  const accessControlService = TestBed.inject(AccessControlService);
  accessControlService.updateScope('journal:messages.view');
  // Checked without waiting: '2' has to disappear at the change itself, while '1' stays because it
  // is open.
  expect(idsOf(query.getAll())).toEqual(['1']);
  // Waiting for the second request first makes sure that the next check of `clientsLoaded` happens
  // after the reload has begun.
  await vi.waitFor(() => expect(getClients).toHaveBeenCalledTimes(2));
  await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
  expect(query.getActive()).toMatchObject({ id: '1', draft: { message: 'Hi' } });

  // The new answer no longer contains the open client. Being open and having a draft keeps it only
  // until the reload shows that it is not allowed, and then it is closed and removed.
  getClients.mockResolvedValueOnce(toPage([bob]));
  accessControlService.updateScope('journal:messages.full');
  await vi.waitFor(() => expect(query.getActiveId()).toBeNull());
  expect(idsOf(query.getAll())).toEqual(['2']);
});

it('keeps the draft of an unsaved number in the list after a change of rights', async () => {
  const getClients = vi.fn(async () => toPage());
  const { query, service } = setUpInteractions({ api: { getClients }, scope: 'a' });
  await firstValueFrom(query.selectActiveId());
  await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
  await service.setActive(createSyntheticInteraction(phone));
  service.updateDraft(syntheticId, { message: 'Hi', date: new Date(), number: phone });
  // The row is closed before the rights change, so it cannot be kept for being open. Its draft is
  // the only reason to keep it, since no answer contains an unsaved number.
  await service.setActive(null);
  TestBed.inject(AccessControlService).updateScope('journal:messages.view');
  await vi.waitFor(() => expect(getClients).toHaveBeenCalledTimes(2));
  await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
  expect(query.getEntity(syntheticId)?.draft?.message).toBe('Hi');
});

it('removes clients from an answer that was requested with the old rights', async () => {
  const oldPage = toPage([createClient('1'), createClient('2')]);
  const answer = Promise.withResolvers<typeof oldPage>();
  const getClients = vi.fn(async () => toPage([createClient('1')]));
  // The first request gets the held answer, and the later one falls through to the default with
  // only client '1'.
  getClients.mockReturnValueOnce(answer.promise);
  const { query, publish } = setUpInteractions({ api: { getClients }, scope: 'a' });
  await firstValueFrom(query.selectActiveId());
  await vi.waitFor(() => expect(getClients).toHaveBeenCalled());
  TestBed.inject(AccessControlService).updateScope('journal:messages.view');
  // The call arrives between the change and the old answer. Its row must survive the removal of
  // clients who are no longer allowed.
  publish({ evt: 'initial' });
  answer.resolve(oldPage);
  // The old answer arrives after the change, so it cannot be the final state. A second request
  // with the new rights decides that '2' is removed.
  await vi.waitFor(() => expect(getClients).toHaveBeenCalledTimes(2));
  await vi.waitFor(() => expect(query.getValue().clientsLoaded).toBe(true));
  expect(idsOf(query.getAll())).toEqual([syntheticId, '1']);
});
