/*
 * Checks how requests become items for display, using one client, two users and a few base
 * requests. The table covers states, actions, actors and recordings. The separate tests cover the
 * two parties, requests that fail, and the reuse of items. Items are cached by request object, so
 * the last two tests depend on passing the very same objects again.
 */
import type { Interaction } from '../interactions/interaction.model';
import { GENERAL_VOICEMAIL_BOX_ID } from '../interactions/request.model';
import type { User } from '../users/user.model';
import type { CommunicationItem } from './communication-item.model';
import { mapFromRequestModels, mapOneFromRequestModel } from './communication-request-mapper.model';
import type { CommunicationRequest } from './communication-request.model';

const phone = '+15550100000';
/**
 * The e-mail address comes first on purpose: the expected `numberIndex` of 1 holds only if e-mail
 * channels are not counted. The phone number lacks the "+1" of `phone`, so the test also needs the
 * two spellings to match.
 */
const client: Interaction = {
  id: '1',
  first_name: 'Cleo',
  channels: [{ email: 'c@b' }, { phone: '5550100000' }],
};
const me = { userGuid: 'me', first_name: 'Mia', extension: '100', avatars: { small_url: 'mia' } };
/**
 * Has no avatar, which is why the expected actors have an undefined `avatarUrl`.
 */
const ann = { userGuid: 'ann', first_name: 'Ann', last_name: 'Lee', extension: '101' };
/**
 * The cast is needed because the users have only some of the fields of `User`.
 */
const users = new Map([me, ann].map((user) => [user.userGuid, user as User]));
const context = {
  interaction: client,
  findUser: (guid: string) => users.get(guid),
  currentUserGuid: 'me',
};

/**
 * The agent's name 'Ann L.' differs from the user's full name 'Ann Lee', so the expectations show
 * which source was used: parties take the agent's name, actors the user's.
 */
const call: CommunicationRequest = {
  requestGuid: 'r1',
  type: 'call',
  origin: 'inbound',
  state: 'connected',
  created: '2026-03-01T10:00:00Z',
  read: true,
  favorite: false,
  agent: { id: 'ann', name: 'Ann L.' },
  client: { address: phone },
  businessNumber: { number: '+15550109999', label: 'Sales' },
  availability: 'available',
};
/**
 * The duration 00:01:05 has to become 65 seconds, and `read: false` has to make the recording new.
 */
const voicemail: CommunicationRequest = {
  ...call,
  type: 'voiceMail',
  state: 'voiceMail',
  read: false,
  agent: { id: GENERAL_VOICEMAIL_BOX_ID, name: 'General' },
  voicemail: { recording: { link: 'https://a/1' }, duration: '00:01:05', text: 'Call me' },
};
/**
 * Has no `whenRemoved`, so a voicemail with these fields counts as deleted but keeps its playable
 * recording.
 */
const removed = { removedByUserGuid: 'ann', whoRemovedName: 'Ann' };

// Each row has a title, the changes to the base call and the fields to compare. In the internal
// calls the first user is the caller: 'me' first gives 'Outbound' and 'Connected', 'ann' first
// gives 'Inbound' and 'Accepted'.
it.each<[string, Partial<CommunicationRequest>, Partial<CommunicationItem> & object]>([
  [
    'an accepted call',
    call,
    {
      direction: 'Inbound',
      callState: 'Accepted',
      action: 'CallAccepted',
      actors: [{ isClient: false, isMain: true, name: 'Ann Lee', avatarUrl: undefined }],
    },
  ],
  ['a missed callback', { ...call, origin: 'callback', state: 'missed' }, { callState: 'Missed' }],
  [
    'a message without an agent',
    { ...call, type: 'message', agent: undefined, textModel: { text: 'Hello' } },
    { type: 'Message', messageText: ['Hello'], actors: undefined },
  ],
  [
    'an outbound call',
    { ...call, origin: 'outbound' },
    { callState: 'Connected', actors: undefined },
  ],
  [
    'an internal call by the user',
    { ...call, origin: 'internal', users: [{ id: 'me' }, { id: 'ann' }] },
    { direction: 'Outbound', callState: 'Connected' },
  ],
  [
    'an internal call to the user',
    { ...call, origin: 'internal', users: [{ id: 'ann' }, { id: 'me' }] },
    { direction: 'Inbound', callState: 'Accepted' },
  ],
  [
    'a new voicemail',
    voicemail,
    {
      callState: 'Missed',
      action: undefined,
      actors: undefined,
      callRecord: {
        new: true,
        voicemail: true,
        transcription: 'Call me',
        url: 'https://a/1',
        durationSeconds: 65,
      },
    },
  ],
  [
    'a voicemail that was just deleted and still has its recording',
    { ...voicemail, voicemail: { ...voicemail.voicemail, ...removed } },
    {
      action: 'Delete',
      actors: [{ isClient: false, isMain: false, name: 'Ann Lee', avatarUrl: undefined }],
      callRecord: expect.objectContaining({ url: 'https://a/1' }),
    },
  ],
  [
    'a voicemail that was deleted before',
    { ...voicemail, voicemail: { ...removed, whenRemoved: '2026-03-02T10:00:00Z' } },
    { callRecord: { voicemailDeleted: new Date('2026-03-02T10:00:00Z') } },
  ],
])('shows %s', (_, request, expected) => {
  // Calls the mapper without the cache, so an error in a row fails that row instead of being
  // logged. `toMatchObject` ignores fields that a row doesn't mention.
  expect(mapOneFromRequestModel({ ...call, ...request }, context)).toMatchObject(expected);
});

it('maps the client and the agent to the sender and the receiver', () => {
  const clientParty = {
    isClient: true,
    name: 'Cleo',
    number: phone,
    numberIndex: 1,
    label: 'Sales',
  };
  const agentParty = { isClient: false, name: 'Ann L.', number: '+15550109999', isMe: false };
  expect(mapOneFromRequestModel(call, context)).toMatchObject({
    partyFrom: clientParty,
    partyTo: agentParty,
  });
  // A campaign call goes out to the client, so the same two parties swap sides.
  expect(mapOneFromRequestModel({ ...call, origin: 'outcamp' }, context)).toMatchObject({
    partyFrom: agentParty,
    partyTo: clientParty,
  });
  // The agent here is the general voicemail box, so the receiver has to be the current user with
  // the avatar 'mia'.
  expect(mapOneFromRequestModel(voicemail, context).partyTo).toMatchObject({
    avatarUrl: 'mia',
    isMe: true,
  });
});

it('leaves out a request that it cannot map, and logs it only once', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  // A call in the state 'scheduled' makes the mapping throw. The array is created outside the
  // loop, because a fresh copy in each round would be a new cache key and would be logged again.
  const requests = [{ ...call, state: 'scheduled' as const }, call];
  for (let round = 0; round < 2; round++) {
    expect(mapFromRequestModels(requests, context)).toHaveLength(1);
  }
  expect(error).toHaveBeenCalledOnce();
});

it('returns the same item until something that it shows changes', () => {
  const map = (change: Partial<typeof context>) =>
    mapFromRequestModels([call], { ...context, ...change })[0];
  const item = map({});
  // The spread keeps the same `channels` array, and the last request type is not part of the
  // comparison, so the cached item has to be returned.
  expect(map({ interaction: { ...client, lastRequestType: 'Call' } })).toBe(item);
  expect(map({ interaction: { ...client, first_name: 'Clara' } })?.partyFrom.name).toBe('Clara');
  const renamed = { ...ann, first_name: 'Anna' } as User;
  expect(map({ findUser: () => renamed })?.actors?.[0]?.name).toBe('Anna Lee');
});
