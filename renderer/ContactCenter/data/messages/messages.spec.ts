/*
 * Checks sending in two layers: the HTTP request that is built for a message, and the outbox that
 * follows a message from the press of "Send" until it counts as delivered or lost. In the outbox
 * tests the network, the history, the toasts and the realtime streams are fakes, so a test decides
 * which proof of delivery arrives and when: the answer to the request, a realtime event or an
 * entry in the history. The result is mostly read from the draft of the client, because unsent
 * text has to return there and delivered text has to leave it. The fixtures at the top describe
 * one and the same message and have to stay in step.
 */
import { HttpErrorResponse, HttpHeaders, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { ContactOperationEvent } from '@core/realtime/contact-operation-event.model';
import type {
  InteractionDataEvent,
  RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import { fake } from '@core/testing/fake';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { firstValueFrom, of, Subject } from 'rxjs';
import { BusinessNumbersQuery } from '../business-numbers/business-numbers.query';
import type { CommunicationRequest } from '../communications/communication-request.model';
import { CommunicationsApiService } from '../communications/communications-api.service';
import { CommunicationsService } from '../communications/communications.service';
import { FileUploadService } from '../interactions/file-upload.service';
import { getMessageNumber } from '../interactions/interaction-rules.model';
import type { Interaction } from '../interactions/interaction.model';
import { createClient, setUpInteractions } from '../interactions/testing/interactions-test-bed';
import { NEW_MESSAGE_ID } from '../interactions/placeholder-interaction.model';
import type { CommunicationMessageInterface, MessageSendResult } from './message.model';
import { HttpMessagesApiService, MessagesApiService } from './messages-api.service';
import { MessageLimit } from './message-limit';
import { MessageOutbox } from './message-outbox';
import { MessagesRealtimeController } from './messages-realtime.controller';
import type { OutgoingMessage } from './outgoing-message.model';

const phone = '+15550100001';
const message = {
  type: 'SMS',
  businessNumber: { number: '+15550199999' },
  clientNumber: { phone },
  message: 'Hello',
} as CommunicationMessageInterface;
/**
 * The id equals the `requestGuid` of `sentRequest` and of the events from `tellSent`. This is what
 * links the answer, the history and the event to one message.
 */
const result: MessageSendResult = {
  id: 'sent',
  destinationPhoneNumbers: [phone],
  sendTime: '2026-03-01T10:00:00Z',
};

/**
 * The same message as the history returns it. The agent is the default user of the outbox tests,
 * and the number and the text are those of `message`, so it can serve as proof of delivery.
 */
const sentRequest = {
  requestGuid: 'sent',
  type: 'message',
  origin: 'outbound',
  agent: { id: 'me' },
  client: { address: phone },
  textModel: { text: 'Hello' },
} as CommunicationRequest;
/**
 * A message as an earlier session has left it in local storage. Tests of a restart change its
 * state or guid and pass it to `setUp`.
 */
const stored: OutgoingMessage = {
  guid: 'a',
  interactionId: '1',
  phone,
  state: 'sending',
  text: 'Hello',
  fileCount: 0,
  after: '2026-03-01T09:00:00Z',
  earlier: [],
};

describe('sending a message', () => {
  function setUp() {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        HttpMessagesApiService,
        fake(ConfigStateQuery, {
          // The expected requests go to this address with `/send` appended.
          getEndpoints: () => of({ getMessagesUrl: 'https://api/messages' }),
        }),
      ],
    });
    return {
      api: TestBed.inject(HttpMessagesApiService),
      http: TestBed.inject(HttpTestingController),
    };
  }

  it('sends the files in their order', async () => {
    const { api, http } = setUp();
    const files = ['one', 'two'].map((text) => ({ file: new File([text], `${text}.txt`) }));
    const sending = api.sendMessage({ ...message, type: 'MMS', files });
    // `expectOne` throws as long as there is no matching request. The contents of the files are
    // read asynchronously before the request goes out, so the check is repeated until it succeeds.
    const request = await vi.waitFor(() => http.expectOne('https://api/messages/send'));
    expect(request.request.body).toEqual({
      from: '+15550199999',
      to: [phone],
      message: 'Hello',
      attachments: [
        { data: btoa('one'), name: 'one.txt' },
        { data: btoa('two'), name: 'two.txt' },
      ],
    });
    request.flush(result);
    expect(await sending).toEqual(result);
  });

  // The empty `clientNumber` replaces the whole object from the fixture, so no phone is left. The
  // promise has to reject before a request is made, which is why `expectNone` follows.
  it('fails without a number', async () => {
    const { api, http } = setUp();
    await expect(api.sendMessage({ ...message, clientNumber: {} })).rejects.toThrow(
      'MessageModel cannot be parsed',
    );
    http.expectNone('https://api/messages/send');
  });
});

describe('the outbox', () => {
  beforeEach(() => void vi.useFakeTimers());
  // Gives the real clock back, so that the fake one doesn't leak into tests that run later.
  afterEach(() => void vi.useRealTimers());

  const draft = { message: 'Hello', number: '', date: new Date() };

  // Builds the outbox around fakes. The order matters: the providers are configured before
  // anything is injected, because the TestBed can't be configured again afterwards, and the stored
  // messages are written before the outbox is created, so that it starts as it would after a
  // restart.
  function setUp({
    users = [{ userGuid: 'me', phones: [] as string[] }],
    stored = [] as OutgoingMessage[],
  } = {}) {
    // Calls of `sendMessage` share this promise unless a test replaces the mock. A test can
    // therefore act while the request is open, and then resolve or reject it.
    const answer = Promise.withResolvers<MessageSendResult>();
    const sendMessage = vi.fn(() => answer.promise);
    const reloadNumbers = vi.fn(async () => undefined);
    const upsertRequest = vi.fn<CommunicationsService['upsertRequest']>();
    const toast = { openDefaultError: vi.fn(), openError: vi.fn(), openWarning: vi.fn() };
    const refusals = new Subject<{ restriction: Date | null }>();
    const ownMessages = new Subject<InteractionDataEvent>();
    const history = vi.fn(async (): Promise<CommunicationRequest[]> => []);
    const providers = [
      fake(MessagesApiService, { sendMessage }),
      fake(CommunicationsService, { upsertRequest, trackSending: () => {} }),
      fake(ToastNotificationsService, toast),
      fake(CommunicationsApiService, { getClientCommunications: history }),
      fake(BusinessNumbersQuery, { getCount: () => 2, reload: reloadNumbers }),
      fake(MessagesRealtimeController, {
        selectTooManyRequests: () => refusals,
        selectUserMessages: () => ownMessages,
      }),
    ];
    TestBed.configureTestingModule({ providers });
    const interactions = setUpInteractions({ users });
    for (const message of stored) {
      // The key starts with the guid of the default user, `me`, and ends with the guid of the
      // message.
      localStorage.setItem(`me-outgoing-message-${message.guid}`, JSON.stringify(message));
    }
    const { service, store } = interactions;
    const outbox = TestBed.inject(MessageOutbox);
    const limit = TestBed.inject(MessageLimit);
    const files = TestBed.inject(FileUploadService);
    const attach = (id: string, name: string) =>
      files.addContactCacheFileById(id, new File(['a'], name), ['txt']);
    // Leaves the client active with "Hello" in its field, the same text that `send` passes on.
    const open = async (client: Interaction) => {
      await service.setActive(client);
      service.updateDraft(client.id, draft);
    };
    // Sends the message from the fixture and not the draft, so a test that needs another text has
    // to call the outbox itself. A bare `{ id }` stands in if the store has no such client.
    const send = (id: string, files?: CommunicationMessageInterface['files']) =>
      outbox.send({ ...message, files }, store.getEntity(id) ?? { id });
    const getText = (id: string) => store.getEntity(id)?.draft?.message;
    const getFiles = (id: string) => files.getContactCache(id)?.files.map(({ name }) => name);
    return {
      ...interactions,
      ...{ answer, upsertRequest, toast, refusals, outbox, attach, open, send, getText, getFiles },
      ...{ history, sendMessage, reloadNumbers, limit },
      // Tells of the delivery of the message with the guid `sent`. Fields in `record` replace the
      // defaults one by one: `{ text: 'Hello again' }` keeps the guid and the number but no longer
      // has the text of the message.
      tellSent: (record: RequestEventRecord = {}) =>
        ownMessages.next({
          requestGuid: 'sent',
          interaction: { text: 'Hello', clientAddress: phone, ...record },
        }),
    };
  }

  it('keeps what is typed before the answer, and shows the sent message', async () => {
    const { answer, outbox, store, service, attach, open, send, ...test } = setUp();
    await open(createClient('1', { isVoicemail: true }));
    await attach('1', 'sent.txt');
    const sending = send('1');
    expect([outbox.isSending('1'), outbox.isSending('2')]).toEqual([true, false]);
    // The field is emptied as soon as "Send" is pressed, not when the answer arrives. Text and
    // files that are added from here on belong to the next message.
    expect(test.getText('1')).toBeUndefined();
    service.updateDraft('1', { ...draft, message: 'And' });
    await attach('1', 'next.txt');
    answer.resolve(result);
    await sending;
    expect(outbox.isSending('1')).toBe(false);
    // `sent.txt` has left the cache together with the sent text, while the text and the file that
    // were added during the sending are untouched.
    expect([test.getText('1'), test.getFiles('1')]).toEqual(['And', ['next.txt']]);
    // The entry in the list now shows the sent message. `isVoicemail` was true at the start, so
    // this also proves that the old value is replaced.
    expect(store.getEntity('1')).toMatchObject({
      requestGuid: 'sent',
      lastMessageText: 'Hello',
      lastMessageAttachmentType: undefined,
      isVoicemail: false,
    });
    // The default user has no phones, hence the empty extension. The count of 2 comes from the
    // fake `BusinessNumbersQuery`.
    expect(test.upsertRequest.mock.calls[0]?.[0]).toMatchObject({
      requestGuid: 'sent',
      agent: { id: 'me', extension: '' },
      businessNumbersCount: 2,
      textModel: { text: 'Hello' },
    });
  });

  it('puts an unsent message back, in front of newer text, even if another contact has replaced the client', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { answer, service, toast, attach, open, send, getText, getFiles } = setUp();
    const automatic = createClient('1', { isAutomatic: true });
    await open(automatic);
    await attach('1', 'sent.txt');
    const sending = send('1');
    service.updateDraft('1', { ...draft, message: 'And' });
    await attach('1', 'next.txt');
    // Client 3 has the channels of the automatic client 1 and takes its place while the request is
    // open. The unsent message has to follow the number to the new id.
    await service.updateInteraction(createClient('3', { channels: automatic.channels }));
    answer.reject(new Error('offline'));
    // Doesn't throw although the request was rejected, because the outbox deals with the failure
    // itself.
    await sending;
    // The unsent text comes first and the newer text follows on its own line. The files are put
    // back in the same order.
    expect(getText('3')).toBe('Hello\nAnd');
    expect(getFiles('3')).toEqual(['sent.txt', 'next.txt']);
    expect(toast.openDefaultError).toHaveBeenCalledOnce();
  });

  // In the second case, contact 3 takes over the number but lists another one before it. This
  // shows that the text returns to the number it was meant for, not just to the first number of a
  // contact.
  it.each<[string, ContactOperationEvent]>([
    ['deletes the client', { deletedContactIds: ['1'] }],
    [
      'moves the number to another client',
      {
        deletedContactIds: ['1'],
        updatedContacts: [
          {
            ContactId: '3',
            ContactRecords: ['+15550100003', phone].map(
              (Value) => ({ Type: 1, RecordId: Value, Value }) as const,
            ),
          },
        ],
      },
    ],
  ])(
    'puts an unsent message back to the same number if a colleague %s in the meantime',
    async (_, change) => {
      vi.spyOn(console, 'error').mockReturnValue();
      const { answer, store, query, open, send, service, publishContacts } = setUp();
      await firstValueFrom(query.selectActiveId());
      await open(createClient('1', { isAutomatic: true }));
      const sending = send('1');
      // Another client is active when the change arrives, so the deleted client isn't the open
      // one.
      await service.setActive(createClient('3'));
      publishContacts(change);
      expect(store.getEntity('1')).toBeUndefined();
      answer.reject(new Error('offline'));
      await sending;
      // The id of the receiver differs between the two cases, so it is found as the client that
      // has a draft.
      const receiver = store.getAll().find((client) => client.draft);
      expect(receiver?.draft?.message).toBe('Hello');
      expect(receiver && getMessageNumber(receiver)).toBe(phone);
    },
  );

  it('does not treat a sent message as lost if the users are missing', async () => {
    const { answer, toast, open, send, getText } = setUp({ users: [] });
    await open(createClient('1'));
    // Isn't awaited, because without a current user the steps after the sending may not finish.
    void send('1');
    answer.resolve(result);
    // A minute is the time after which an unanswered message counts as lost. Here the answer came
    // in time, so neither an error nor the text may appear.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(toast.openDefaultError).not.toHaveBeenCalled();
    expect(getText('1')).toBeUndefined();
  });

  it('treats a message without an answer as lost after a minute', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { outbox, open, send, getText } = setUp();
    await open(createClient('1'));
    void send('1');
    // The limit is tested from both sides: after 59 seconds the message is still being sent, and
    // one second later it counts as lost and the text is back.
    await vi.advanceTimersByTimeAsync(59_000);
    expect(outbox.isSending('1')).toBe(true);
    await vi.advanceTimersByTimeAsync(1000);
    expect([outbox.isSending('1'), getText('1')]).toEqual([false, 'Hello']);
  });

  describe('when the answer to a delivered message is lost', () => {
    beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

    // The second column is typed after the returned "Hello", and the third is what may remain. For
    // example, "Hello\nAnd" becomes "And" without the line break, while "Hello" alone leaves no
    // draft at all.
    it.each([
      ['a late answer', '\nAnd', 'And'],
      ['its event', ', Ann', ', Ann'],
      ['its event', '', undefined],
    ])(
      'removes the message from the field after %s, and keeps what was typed since',
      async (proof, more, rest) => {
        const { answer, service, open, send, getText, getFiles, attach, tellSent } = setUp();
        await open(createClient('1'));
        await attach('1', 'sent.txt');
        // The file is named in the message too, so that the event below can be matched by its
        // attachment names.
        const sending = send('1', [{ file: new File([], 'sent.txt') }]);
        await vi.advanceTimersByTimeAsync(60_000);
        await sending;
        // With no answer for a minute, both the text and the file are back in the field. The proof
        // of delivery arrives only after this.
        expect([getText('1'), getFiles('1')]).toEqual(['Hello', ['sent.txt']]);
        service.updateDraft('1', { ...draft, message: `Hello${more}` });
        // An event with another text must not count as proof. The event or answer that follows is
        // the one that clears the field.
        tellSent({ text: 'Hello again' });
        if (proof === 'its event') tellSent({ attachmentFileNames: ['sent.txt'] });
        else answer.resolve(result);
        // Moves no time forward, but lets the waiting promise callbacks run before the field is
        // checked.
        await vi.advanceTimersByTimeAsync(0);
        expect([getText('1'), getFiles('1')]).toEqual([rest, undefined]);
      },
    );

    it('does not put the message back if its event arrived first', async () => {
      const { answer, toast, open, send, getText, tellSent } = setUp();
      await open(createClient('1'));
      const sending = send('1');
      // The event proves the delivery while the request is still open. The failure that follows
      // then says nothing about the message, so there is no text to put back and no error to show.
      tellSent();
      answer.reject(new Error('offline'));
      await sending;
      await vi.advanceTimersByTimeAsync(0);
      expect(getText('1')).toBeUndefined();
      expect(toast.openDefaultError).not.toHaveBeenCalled();
    });

    it('finds the message in the history after events were missed', async () => {
      const { answer, history, missedEvents$, open, send, getText } = setUp();
      await open(createClient('1'));
      // The promise is rejected before `send` asks for it, so the request fails at once.
      answer.reject(new Error('offline'));
      await send('1');
      expect(getText('1')).toBe('Hello');
      // The history is filled only now. Had it contained the message earlier, the text might never
      // have returned, and the test wouldn't show that missed events lead to a new check.
      history.mockResolvedValue([sentRequest]);
      missedEvents$.next('break');
      await vi.advanceTimersByTimeAsync(0);
      expect(getText('1')).toBeUndefined();
    });
  });

  // Each case gives the text in the field at the second press, the answer of the history, the
  // total number of requests and the text that remains. The first request always fails, so a total
  // of 1 means that nothing was sent again, and 2 means that the history had no trace of the
  // message.
  it.each([
    ['does not send a delivered message twice', 'Hello', async () => [sentRequest], 1, undefined],
    [
      'keeps only the text that was added to a delivered message',
      'Hello\nAnd',
      async () => [sentRequest],
      1,
      'And',
    ],
    [
      'does not send the corrected text of a delivered message',
      'Hallo',
      async () => [sentRequest],
      1,
      'Hallo',
    ],
    ['sends a lost message again', 'Hello', async () => [], 2, undefined],
    [
      'does not send the message if the history cannot be loaded',
      'Hello',
      () => Promise.reject(new Error('offline')),
      1,
      'Hello',
    ],
  ])('%s when "Send" is pressed again', async (_, text, read, sendings, rest) => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { history, sendMessage, outbox, service, store, open, send, getText, toast } = setUp();
    await open(createClient('1', { first_name: 'Ann' }));
    // Only the first request fails. A second one would succeed, so its absence is due to the check
    // of the history.
    sendMessage.mockRejectedValueOnce(new Error('offline')).mockResolvedValue(result);
    await send('1');
    history.mockImplementation(read);
    service.updateDraft('1', { ...draft, message: text });
    const again = { ...message, message: text };
    const sending = outbox.send(again, store.getEntity('1') ?? createClient('1'));
    // The field is emptied and the message counts as being sent even while the history is still
    // loading, before it is known whether a second request is needed.
    expect([getText('1'), outbox.isSending('1')]).toEqual([undefined, true]);
    await sending;
    expect(sendMessage).toHaveBeenCalledTimes(sendings);
    expect([getText('1'), outbox.isSending('1')]).toEqual([rest, false]);
    // A warning is due if the first message was delivered but other text remains, as with "And"
    // and "Hallo". With "Hello" the history couldn't be loaded, and with no text left there is
    // nothing to explain.
    const isWarned = rest !== undefined && rest !== 'Hello';
    expect(toast.openWarning).toHaveBeenCalledTimes(isWarned ? 1 : 0);
    if (isWarned) expect(toast.openWarning.mock.calls[0]?.[0]).toContain('to Ann was delivered');
  });

  it('does not send a message twice if its event arrives while the history is loading', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { history, sendMessage, service, open, send, getText, tellSent } = setUp();
    await open(createClient('1'));
    sendMessage.mockRejectedValueOnce(new Error('offline'));
    await send('1');
    // Keeps the history loading until the event has arrived, so that two proofs of the same
    // delivery overlap.
    const answer = Promise.withResolvers<CommunicationRequest[]>();
    history.mockReturnValue(answer.promise);
    const sending = send('1');
    service.updateDraft('1', { ...draft, message: 'And' });
    tellSent();
    answer.resolve([sentRequest]);
    await sending;
    expect(sendMessage).toHaveBeenCalledOnce();
    // The two proofs together remove the message once. The text that was typed during the check
    // stays.
    expect(getText('1')).toBe('And');
  });

  it('does not mistake a message for an earlier one with the same text', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { answer, sendMessage, service, open, send, getText, tellSent } = setUp();
    await open(createClient('1'));
    answer.resolve(result);
    await send('1');
    service.updateDraft('1', draft);
    sendMessage.mockReturnValue(Promise.reject(new Error('offline')));
    const sending = send('1');
    // This event has the guid of the first message, which was already confirmed by its answer. It
    // must not prove the delivery of the second one, although the text and the number are the
    // same.
    tellSent();
    await sending;
    expect(getText('1')).toBe('Hello');
  });

  // A stored message in the state `sending` has no text in the field yet, so the history decides
  // whether it is put back. In the state `returned` the text is already there, so a delivery takes
  // it out: "Hello\nAnd" becomes "And".
  it.each([
    ['restores', 'a message that was not delivered', [], 'sending', 'Hello'],
    ['does not restore', 'a message that was delivered', [sentRequest], 'sending', undefined],
    ['removes', 'the delivered part of a draft', [sentRequest], 'returned', 'And'],
    ['keeps', 'a draft that was not delivered', [], 'returned', 'Hello\nAnd'],
  ] as const)('%s, after a restart, %s', async (_, _name, requests, state, text) => {
    const { history, service, store, tellSent } = setUp({ stored: [{ ...stored, state }] });
    const isOffered = state === 'returned';
    history.mockResolvedValue([...requests]);
    store.add(createClient('1'));
    // Recreates the field as the user left it, with the returned text and a line that was added to
    // it.
    if (isOffered) service.updateDraft('1', { ...draft, message: 'Hello\nAnd' });
    await vi.waitFor(() => expect(history).toHaveBeenCalledOnce());
    // Leaves time for the outbox to act on the history. Without it, the cases that expect no
    // change could pass too early.
    await vi.advanceTimersByTimeAsync(100);
    expect(store.getEntity('1')?.draft?.message).toBe(text);
    // A late event still counts after the restart. It removes "Hello" from a restored or returned
    // text, and changes nothing if the delivery was already known.
    tellSent();
    expect(store.getEntity('1')?.draft?.message).toBe(isOffered ? 'And' : undefined);
  });

  it('restores, after a restart, a message that was waiting for the check of an earlier one', async () => {
    const repeated: OutgoingMessage = { ...stored, guid: 'b', state: 'repeated' };
    // Of these two, only `repeated` also has its own entry in local storage. The text "Hi\nHello"
    // is expected to come back as "Hello", without the line of the other message.
    const earlier = [repeated, { guid: 'delivered', text: 'Hi' }];
    const checking: OutgoingMessage = { ...stored, state: 'checking', text: 'Hi\nHello', earlier };
    const { store, sendMessage, send, getText, history } = setUp({ stored: [checking, repeated] });
    store.add(createClient('1'));
    await vi.waitFor(() => expect(getText('1')).toBe('Hello'));
    await vi.advanceTimersByTimeAsync(100);
    // Forgets the calls that were made during the restart, so that the count below covers only the
    // new press of "Send".
    history.mockClear().mockResolvedValue([sentRequest]);
    await send('1');
    expect(history).toHaveBeenCalledOnce();
    expect(sendMessage).not.toHaveBeenCalled();
    // The history now contains the earlier "Hello", so nothing is sent and the field is emptied.
    // This works only if the link to the earlier message has survived the restart.
    expect(getText('1')).toBeUndefined();
  });

  it('does not mistake a message for an earlier one with the same text after a restart', async () => {
    const { history, store, getText } = setUp({ stored: [stored] });
    // The guid `sent` is already noted as delivered, so the entry in the history belongs to an
    // earlier message. The stored one has no proof of its own and is put back.
    localStorage.setItem('delivered-messages', JSON.stringify(['sent']));
    store.add(createClient('1'));
    history.mockResolvedValue([sentRequest]);
    await vi.waitFor(() => expect(getText('1')).toBe('Hello'));
  });

  it('sends a message, and puts it back after a failure, even if the local storage is full', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    vi.spyOn(console, 'warn').mockReturnValue();
    const { answer, open, send, sendMessage, getText } = setUp();
    await open(createClient('1'));
    // Is replaced on the prototype, where the method of `localStorage` lives, and only after the
    // client has been opened, so that the failure first hits the sending.
    const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('The storage is full', 'QuotaExceededError');
    });
    const sending = send('1');
    // The request has to start within the call of `send`, even though the message couldn't be
    // stored.
    expect([sendMessage.mock.calls.length, getText('1')]).toEqual([1, undefined]);
    answer.reject(new Error('offline'));
    await sending;
    expect(getText('1')).toBe('Hello');
    // Later tests write their stored messages with the real method.
    setItem.mockRestore();
  });

  it('puts a new message back to its own number if the user has started another one', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { answer, service, send, store, getText } = setUp();
    await service.newMessage();
    service.updateDraft(NEW_MESSAGE_ID, { ...draft, number: phone });
    const sending = send(NEW_MESSAGE_ID);
    // The user reuses the form for another number while the first message is on its way. The
    // unsent text must not end up in a message to that other number.
    service.updateDraft(NEW_MESSAGE_ID, { ...draft, message: 'And', number: '+15550100777' });
    answer.reject(new Error('offline'));
    await sending;
    await vi.advanceTimersByTimeAsync(0);
    expect(getText(NEW_MESSAGE_ID)).toBe('And');
    // The text gets an entry of its own for the original number, next to the new message.
    expect(store.findSynthetic(phone)?.draft?.message).toBe('Hello');
  });

  it('does not restore a message that another window is still sending', async () => {
    const sending = Promise.withResolvers<void>();
    // The lock has the guid of the message as its name and is held until the promise settles. It
    // is requested before the outbox is created, and so plays the part of another window that is
    // still sending.
    void navigator.locks.request(stored.guid, () => sending.promise);
    const lost = { ...stored, guid: 'lost', interactionId: '2' };
    const { history, store, getText } = setUp({ stored: [stored, lost] });
    store.add([createClient('1'), createClient('2')]);
    await vi.waitFor(() => expect(history).toHaveBeenCalled());
    await vi.advanceTimersByTimeAsync(100);
    // The second message is the control: it has no lock and is restored, so the first one isn't
    // missing merely because the outbox hasn't run yet.
    expect([getText('1'), getText('2')]).toEqual([undefined, 'Hello']);
    // Releases the lock, because other tests use the same guid.
    sending.resolve();
  });

  it('reloads the business numbers if one may no longer send messages', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { answer, reloadNumbers, open, send, getText } = setUp();
    await open(createClient('1'));
    // A status of 403 may mean that the number has lost its right to send, so the list is loaded
    // again. The text is put back as after other failures.
    answer.reject(new HttpErrorResponse({ status: 403 }));
    await send('1');
    expect(getText('1')).toBe('Hello');
    expect(reloadNumbers).toHaveBeenCalledOnce();
  });

  it('names the receiver of a lost message if another client is open', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { answer, toast, open, send } = setUp();
    await open(createClient('1', { first_name: 'Ann' }));
    const sending = send('1');
    await open(createClient('2'));
    answer.reject(new Error('offline'));
    await sending;
    // The default error would seem to be about client 2, which is now open, so the message names
    // Ann.
    expect(toast.openError).toHaveBeenCalledWith(expect.stringContaining('Ann may not have'));
  });

  // The last column is the length of the lock in seconds. With the clock at 10:00:00, both "300"
  // and the date 10:05:00 give 300. A time that has passed, is invalid or is missing gives no
  // lock.
  it.each([
    ['in seconds', '300', 300],
    ['as a date', new Date('2026-03-01T10:05:00Z').toUTCString(), 300],
    ['in the past', '0', null],
    ['that is invalid', 'soon', null],
    ['that is missing', null, null],
  ])(
    'handles a refusal because of too many messages, with a time %s',
    async (_, retryAfter, seconds) => {
      vi.spyOn(console, 'error').mockReturnValue();
      vi.setSystemTime('2026-03-01T10:00:00Z');
      const { answer, limit, toast, open, send, getText } = setUp();
      await open(createClient('1'));
      const sending = send('1');
      const headers = new HttpHeaders(retryAfter === null ? {} : { 'Retry-After': retryAfter });
      answer.reject(new HttpErrorResponse({ status: 429, headers }));
      await sending;
      expect(getText('1')).toBe('Hello');
      const end = seconds && new Date(Date.now() + seconds * 1000);
      expect(limit.restrictionDate()).toEqual(end);
      // The general error appears only if there is no end time. Otherwise the restriction is there
      // to explain the refusal.
      expect(toast.openDefaultError).toHaveBeenCalledTimes(end ? 0 : 1);
      await vi.advanceTimersByTimeAsync(300_000);
      expect(limit.restrictionDate()).toBeNull();
    },
  );

  it('is locked until the latest time that the service has sent', async () => {
    const { limit, refusals } = setUp();
    const inSeconds = (seconds: number) => new Date(Date.now() + seconds * 1000);
    // The times arrive as 10, 20 and -5 seconds from now, followed by none. The lock stays at 20,
    // so a later notice can extend it but not shorten or lift it.
    for (const seconds of [10, 20, -5]) refusals.next({ restriction: inSeconds(seconds) });
    refusals.next({ restriction: null });
    expect(limit.restrictionDate()).toEqual(inSeconds(20));
    await vi.advanceTimersByTimeAsync(20_000);
    expect(limit.restrictionDate()).toBeNull();
  });

  // The text follows only if the contact appears soon enough after the sending, here after 4 but
  // not after 6 seconds, and if the text is for the same number.
  it.each([
    [
      'moves text that follows a new message to the client as soon as there is a contact',
      phone,
      4000,
      ['2', 'And'],
    ],
    [
      'leaves the text in place if the contact is created too late',
      phone,
      6000,
      [NEW_MESSAGE_ID, undefined],
    ],
    [
      'leaves the text in place if it is for another number',
      '+15550100777',
      4000,
      [NEW_MESSAGE_ID, undefined],
    ],
  ])('%s', async (_, number, delay, expected) => {
    const { answer, service, store, send, getText } = setUp();
    await service.newMessage();
    service.updateDraft(NEW_MESSAGE_ID, { ...draft, number: phone });
    const sending = send(NEW_MESSAGE_ID);
    // The text is gone but the number stays, so the user can go on writing to the same receiver.
    expect(store.getEntity(NEW_MESSAGE_ID)?.draft).toMatchObject({ message: '', number: phone });
    answer.resolve(result);
    await sending;
    service.updateDraft(NEW_MESSAGE_ID, { ...draft, message: 'And', number });
    await vi.advanceTimersByTimeAsync(delay);
    store.add(createClient('2', { channels: [{ channelId: 'a', phone }] }));
    await vi.advanceTimersByTimeAsync(0);
    // In the first case the new client also becomes the active one, so the user keeps typing in
    // the right place.
    expect([store.getActiveId(), getText('2')]).toEqual(expected);
  });
});
