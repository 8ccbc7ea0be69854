import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { BehaviorSubject, of } from 'rxjs';
import { CommunicationsService } from '../communications/communications.service';
import type { Interaction } from '../interactions/interaction.model';
import { InteractionsQuery } from '../interactions/interactions.query';
import { InteractionsService } from '../interactions/interactions.service';
import { NEW_MESSAGE_ID } from '../interactions/placeholder-interaction.model';
import { UsersQuery } from '../users/users.query';
import type { CommunicationMessageInterface, MessageSendResult } from './message.model';
import { HttpMessagesApiService, MessagesApiService } from './messages-api.service';
import { MessagesController } from './messages.controller';

const phone = '+15550100001';
const message = {
  type: 'SMS',
  businessNumber: { number: '+15550199999' },
  clientNumber: { phone },
  message: 'Hello',
} as CommunicationMessageInterface;
const result: MessageSendResult = {
  id: 'sent',
  destinationPhoneNumbers: [phone],
  sendTime: '2026-03-01T10:00:00Z',
};

describe('a message that goes out', () => {
  function setUp() {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        HttpMessagesApiService,
        {
          provide: ConfigStateQuery,
          useValue: { getEndpoints: () => of({ getMessagesUrl: 'https://api/messages' }) },
        },
      ],
    });
    return {
      api: TestBed.inject(HttpMessagesApiService),
      http: TestBed.inject(HttpTestingController),
    };
  }

  it('carries its files in their order', async () => {
    const { api, http } = setUp();
    const files = ['one', 'two'].map((text) => ({ file: new File([text], `${text}.txt`) }));
    const sending = api.sendMessage({ ...message, type: 'MMS', files });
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

  it('needs a number to go to', async () => {
    const { api, http } = setUp();
    await expect(api.sendMessage({ ...message, clientNumber: {} })).rejects.toThrow(
      'MessageModel cannot be parsed',
    );
    http.expectNone('https://api/messages/send');
  });
});

describe('after sending', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  function setUp(open: Interaction) {
    const entries = new Map([[open.id, open]]);
    const active = { id: open.id };
    const found$ = new BehaviorSubject<Interaction | undefined>(undefined);
    const updateInteraction = vi.fn<InteractionsService['updateInteraction']>(async () => {});
    const setActive = vi.fn<InteractionsService['setActive']>(async () => {});
    const updateDraft = vi.fn<InteractionsService['updateDraft']>();
    const upsertRequest = vi.fn<CommunicationsService['upsertRequest']>();
    const provide = [
      [MessagesApiService, { sendMessage: async () => result }],
      [
        InteractionsQuery,
        {
          getActiveId: () => active.id,
          getEntity: (id: string) => entries.get(id),
          findByPhone: async () => found$.value,
          selectByPhone: () => found$,
        },
      ],
      [InteractionsService, { updateInteraction, setActive, updateDraft }],
      [CommunicationsService, { upsertRequest, trackSending: () => {} }],
      [UsersQuery, { current$: of({ userGuid: 'me', phones: [] }) }],
    ] as const;
    TestBed.configureTestingModule({
      providers: provide.map(([token, useValue]) => ({ provide: token, useValue })),
    });
    const messagesController = TestBed.inject(MessagesController);
    return {
      messagesController,
      entries,
      active,
      found$,
      updateInteraction,
      setActive,
      updateDraft,
      upsertRequest,
    };
  }

  it('shows the message, also of a user without extension, and keeps a newer draft', async () => {
    const draft = { message: 'Hello', date: new Date(), number: phone };
    const open = { id: 'client', draft };
    const { messagesController, entries, updateInteraction, updateDraft, upsertRequest } =
      setUp(open);
    const sending = messagesController.send(message, open);
    const newDraft = { ...draft, message: 'And' };
    entries.set('client', { ...open, first_name: 'Ann', draft: newDraft });
    await sending;
    expect(updateInteraction).toHaveBeenCalledWith(
      expect.objectContaining({
        first_name: 'Ann',
        lastMessageText: 'Hello',
        requestGuid: 'sent',
      }),
      { forceActive: true },
    );
    expect(updateDraft).not.toHaveBeenCalled();
    expect(upsertRequest.mock.calls[0]?.[0]).toMatchObject({
      requestGuid: 'sent',
      agent: { id: 'me', extension: '' },
      textModel: { text: 'Hello' },
    });
  });

  it('succeeds even if the message cannot be shown', async () => {
    const error = vi.spyOn(console, 'error').mockReturnValue();
    const { messagesController, updateInteraction, upsertRequest } = setUp({ id: 'client' });
    updateInteraction.mockRejectedValue(new Error('broken'));
    expect(await messagesController.send(message, { id: 'client' })).toBe(result);
    expect(upsertRequest).toHaveBeenCalledOnce();
    expect(error).toHaveBeenCalledOnce();
  });

  it.each([
    ['opens the new client', 4000, false, ['new']],
    ['does not open a client who comes too late', 6000, false, []],
    ['leaves a user alone who has gone elsewhere', 4000, true, []],
  ])('%s', async (_, delay, isGone, opened) => {
    const { messagesController, active, found$, setActive } = setUp({ id: NEW_MESSAGE_ID });
    await messagesController.send(message, { id: NEW_MESSAGE_ID });
    if (isGone) active.id = 'other';
    await vi.advanceTimersByTimeAsync(delay);
    found$.next({ id: 'new' });
    expect(setActive.mock.calls.map(([id]) => id)).toEqual(opened);
  });
});
