/*
 * Checks how contact records, realtime call events and contact updates become `Interaction`
 * objects. The tests call the mapping functions directly with one shared context and compare the
 * fields that matter to each case. The live-call test feeds the result of one event into the next,
 * from ringing to connected to completed, so its steps depend on their order. The other tests
 * start from fixed input and show which fields are replaced, kept or cleared.
 */
import type { CampaignMode } from '../campaigns/campaign.model';
import type { ContactApiModel } from './contacts-api.model';
import { CallEndReason, type RequestEventRecord } from '@core/realtime/interaction-event.model';
import type { Interaction } from './interaction.model';
import {
  mapContacts,
  mapFromRealtimeEvent,
  mapOneInteraction,
  mergeInteractionWithUpdate,
} from './interactions-mapper.model';

const phone = '+15550100000';
/**
 * The mode decides how a missed `outcamp` call ends up. Without a connected user, `ahead` gives
 * 'Abandoned' and `calm` gives 'Missed'.
 */
const campaignModes: Record<string, CampaignMode> = { ahead: 'Predictive', calm: 'Preview' };
const context = {
  currentUserGuid: 'me',
  // Access depends on the scopes of the request alone, so a test grants it with `['mine']` and
  // denies it with an empty list.
  hasRequestAccess: (scopes: string[]) => scopes.includes('mine'),
  findCampaignMode: (id: string) => campaignModes[id],
  readDraft: () => undefined,
};

const incoming = { requestType: 'call', callOrigin: 'incoming' } as const;
const outgoing = { requestType: 'call', callOrigin: 'outgoing' } as const;
const internal = { requestType: 'call', callOrigin: 'internal', users: [{ guid: 'me' }] } as const;
const outcamp = { requestType: 'call', callOrigin: 'outcamp', requestState: 'missed' } as const;
const connectedUser = [{ guid: 'ann', callState: CallEndReason.Connected }];

// The same `requestState` can give different results: 'connected' becomes 'Accepted' for an
// incoming call, but 'Connected' for an outgoing one. For an internal call the direction follows
// from `users`: with `me` listed a missed call is outbound, with `ann` alone it is inbound. The
// rows copy `internal.users` because `as const` makes that array readonly. A 'task' has no request
// type here, yet a record that contains one is still mapped.
it.each<[RequestEventRecord, Partial<Interaction>]>([
  [{ ...incoming, evt: 'completed', requestState: 'connected' }, { lastCallState: 'Accepted' }],
  [{ ...outgoing, evt: 'completed', requestState: 'connected' }, { lastCallState: 'Connected' }],
  [{ ...incoming, evt: 'completed', requestState: 'voiceMail' }, { lastCallState: 'Missed' }],
  [{ ...outgoing, evt: 'completed', requestState: 'noAnswer' }, { lastCallState: 'Unanswered' }],
  [
    { ...internal, users: [...internal.users], evt: 'completed', requestState: 'missed' },
    { lastCallState: 'Unanswered', lastRequestDirection: 'Outbound' },
  ],
  [
    { ...internal, users: [{ guid: 'ann' }], evt: 'completed', requestState: 'missed' },
    { lastCallState: 'Missed', lastRequestDirection: 'Inbound' },
  ],
  [{ ...outcamp, evt: 'completed', campaignId: 'ahead' }, { lastCallState: 'Abandoned' }],
  [{ ...outcamp, evt: 'completed', campaignId: 'calm' }, { lastCallState: 'Missed' }],
  [
    { ...outcamp, evt: 'completed', campaignId: 'ahead', users: connectedUser },
    { lastCallState: 'Missed', hasConnectedUsers: true },
  ],
  [
    { ...incoming, evt: 'initial', dynamicRequestState: 'voiceMail' },
    { lastCallState: 'Dropped', lastCallRealtimeStatus: 'Ongoing' },
  ],
  [{ requestType: 'task' }, { lastRequestType: undefined }],
])('maps the last request %o to %o', (actualInteraction, expected) => {
  expect(mapOneInteraction({ contactId: '1', actualInteraction }, context)).toMatchObject(expected);
});

it('hides the content of a message from users who may not read it', () => {
  const message: RequestEventRecord = {
    requestType: 'message',
    messageOrigin: 'inbound',
    text: 'Hello',
    attachmentFileNames: ['a.png', 'b.PNG'],
  };
  // Maps the same message with different scopes, so that a difference between the results can only
  // come from the access check.
  const map = (scopes: string[]) =>
    mapOneInteraction({ contactId: '1', actualInteraction: { ...message, scopes } }, context);
  expect(map(['mine'])).toMatchObject({
    lastMessageText: 'Hello',
    lastMessageAttachmentCount: 2,
    lastMessageAttachmentName: 'a.png',
    lastMessageAttachmentType: 1,
  });
  // The type, the direction and the attachment type stay visible without access, so a list can
  // still show that a message arrived. The text, the file name and the number of files are
  // withheld.
  expect(map([])).toMatchObject({
    lastRequestType: 'Message',
    lastRequestDirection: 'Inbound',
    lastMessageAttachmentType: 1,
    lastMessageText: undefined,
    lastMessageAttachmentCount: undefined,
    lastMessageAttachmentName: undefined,
  });
});

it('maps the id, the channels and the external contacts of a record', () => {
  // The state 'internal' together with a `userGuid` makes 'ann' the id instead of '1'. Channel `a`
  // normalizes to the number that `b` also has, so `b` is dropped as a whole, including its e-mail
  // address. `latestResolvedExternalContact` is null rather than undefined, and that already
  // counts as having external contacts.
  const record: ContactApiModel = {
    contactId: '1',
    userGuid: 'ann',
    state: 'internal',
    channels: [
      { channelId: 'a', phone: '+1 (555) 010-0000' },
      { channelId: 'b', phone, email: 'b@b' },
      { channelId: 'c', email: ' Ann@B.example ' },
    ],
    latestResolvedExternalContact: null,
    resolvedExternalContacts: [
      { system: 'HUBSPOT', fullName: 'Ann', link: 'https://crm.example/1' },
      { system: 'zoho', fullName: 'Ann', link: 'javascript:alert(1)' },
    ],
  };
  const interaction = mapOneInteraction(record, context);
  expect(interaction).toMatchObject({ id: 'ann', hasExternalContacts: true });
  expect(interaction.channels).toMatchObject([
    { channelId: 'a', phone },
    { channelId: 'c', email: 'ann@b.example' },
  ]);
  // The contact with the `javascript:` link stays in the list and loses just its link.
  expect(interaction.externalContacts?.map(({ link }) => link)).toEqual([
    'https://crm.example/1',
    undefined,
  ]);
});

it('leaves out records that it cannot read, and maps the others', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const strange = { requestType: 'hologram' } as unknown as RequestEventRecord;
  // The first record is valid even without a last request. The second has no id, and the third has
  // a request type that the mapper doesn't know, so both throw and are logged once each.
  const records = [{ contactId: '1' }, {}, { contactId: '3', actualInteraction: strange }];
  expect(mapContacts(records, context).map(({ id }) => id)).toEqual(['1']);
  expect(error).toHaveBeenCalledTimes(2);
});

describe('a live call', () => {
  // The defaults come before `...interaction`, so a test can override them, even with undefined to
  // remove the number. The fixed `requestGuid` makes successive events belong to the same call.
  const event = (interaction: RequestEventRecord) => ({
    requestGuid: 'r1',
    interaction: { ...incoming, clientAddress: phone, ...interaction },
  });

  it('from an unknown number adds an interaction, whose time changes only when the call ends', () => {
    // No known interaction is passed, so the mapper creates a synthetic one from the client's
    // number. It has no earlier time to keep, which is why the event's own time is used even
    // though the call is incoming and in progress.
    const ringing = mapFromRealtimeEvent(
      event({ evt: 'initial', timestamp: '2026-03-01T10:00:00Z', users: [{ guid: 'me' }] }),
      undefined,
      context,
    );
    expect(ringing).toMatchObject({
      id: `synthetic_${phone}`,
      isAutomatic: true,
      lastCallRealtimeStatus: 'Ringing',
      lastRequestTime: new Date('2026-03-01T10:00:00Z'),
    });
    // Compares the keys only, because the value is the time at which the mapper ran, not the
    // event's timestamp.
    expect(Object.keys(ringing.recentAgents ?? {})).toEqual(['me']);

    const ongoing = mapFromRealtimeEvent(
      event({ evt: 'connected', timestamp: '2026-03-01T10:00:09Z' }),
      ringing,
      context,
    );
    // The event is nine seconds later, but the time stays at 10:00:00, because an incoming call in
    // progress keeps its place in the list.
    expect(ongoing).toMatchObject({
      lastCallRealtimeStatus: 'Ongoing',
      lastRequestTime: ringing.lastRequestTime,
    });

    const completed = mapFromRealtimeEvent(
      event({ evt: 'completed', requestState: 'connected', timestamp: '2026-03-01T10:05:00Z' }),
      ongoing,
      context,
    );
    expect(completed).toMatchObject({
      lastCallState: 'Accepted',
      lastRequestTime: new Date('2026-03-01T10:05:00Z'),
    });
    // The field must exist, so that a merge into the store clears the old value.
    expect(completed).toHaveProperty('lastCallRealtimeStatus', undefined);
  });

  it('replaces the id of a synthetic interaction with that of the contact who has the number', () => {
    // The first entry has no `contactId`, so the search goes on to the second and takes '42'. An
    // event other than 'initial' or 'smsMms' would leave the synthetic id in place.
    const contacts = [
      { system: 'HubSpot', fullName: 'Ann' },
      { system: 'Self', fullName: 'Ann', contactId: '42' },
    ];
    const found = { ...event({ evt: 'initial' }), crmResolvedContacts: { contacts } };
    expect(mapFromRealtimeEvent(found, undefined, context).id).toBe('42');
  });

  it("cannot be mapped without a number or with a type that lists don't show", () => {
    // The number is required here because there is no known interaction. With one, the mapper
    // wouldn't need to create a synthetic interaction from the number.
    expect(() =>
      mapFromRealtimeEvent(event({ clientAddress: undefined }), undefined, context),
    ).toThrow('clientAddress is null');
    // Passes a known interaction, so that the error comes from the type and not from the missing
    // contact. A stored record with the same type is accepted by `mapOneInteraction`.
    expect(() =>
      mapFromRealtimeEvent(event({ requestType: 'task' }), { id: '1' }, context),
    ).toThrow('unknown type');
  });
});

it('replaces the external contacts of each system that an event contains', () => {
  const zoho = { system: 'Zoho', systemDisplayName: 'Zoho', fullName: 'Old Zoho' } as const;
  const hubSpot = { system: 'HubSpot', systemDisplayName: 'HubSpot', fullName: 'Old' } as const;
  const current: Interaction = {
    id: '1',
    isAutomatic: true,
    lastCallRealtimeStatus: 'Ongoing',
    externalContacts: [zoho, hubSpot],
  };
  // A 'crmResolved' event returns before the last request is mapped. That is why
  // `lastCallRealtimeStatus` survives, although the event says nothing about a call. Both calls
  // start from the same `current`, so the second also fails if the first has changed it.
  const resolve = (contacts: { system: string; fullName: string; properties?: object }[]) =>
    mapFromRealtimeEvent(
      { requestGuid: 'r', interaction: { evt: 'crmResolved' }, crmResolvedContacts: { contacts } },
      current,
      context,
    );
  const ann = {
    system: 'hubspot',
    fullName: 'Ann',
    properties: {},
    systemConnectedDate: '2026-03-01',
  };
  // 'hubspot' matches the stored 'HubSpot' regardless of case, so Ann replaces that entry and
  // comes first, while the Zoho entry stays. Having an external contact also turns `isAutomatic`
  // off.
  expect(resolve([ann])).toMatchObject({
    externalName: 'Ann',
    isAutomatic: false,
    lastCallRealtimeStatus: 'Ongoing',
    externalContacts: [{ fullName: 'Ann' }, zoho],
  });
  expect(resolve([]).externalContacts).toEqual([zoho, hubSpot]);
});

it('a contact update without a last request clears it', () => {
  const current: Interaction = { id: '1', lastRequestType: 'Call', unanswered: true, avatar: 'a' };
  // The update has no `actualInteraction`, so there is nothing left to answer and `unanswered` is
  // reset too. The avatar stays, because contact updates don't map that field.
  const updated = mergeInteractionWithUpdate(current, { ContactId: '1', Name: 'Ann' }, context);
  expect(updated).toMatchObject({ first_name: 'Ann', avatar: 'a' });
  expect(updated).toHaveProperty('lastRequestType', undefined);
  expect(updated).toHaveProperty('unanswered', undefined);
});
