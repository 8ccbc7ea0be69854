/*
 * Checks the rules that name an interaction, match it to the numbers on a call, and tie a
 * synthetic interaction to a phone number and later to its contact. The storage tests run against
 * an in-memory map and cover stored drafts and the chosen message channel, including the removal
 * of entries that can't be used.
 */
import { getInteractionDisplayName, matchesConnectedNumbers } from './interaction-rules.model';
import { applyActiveChannel, readInteractionDraft } from './interaction-storage.model';
import type { Interaction } from './interaction.model';
import {
  createSyntheticInteraction,
  isSyntheticInteractionFor,
  resolveSyntheticInteraction,
} from './synthetic-interaction.model';

const phone = '+15550100000';

// The cases follow the order of precedence: placeholder ids, the external name, the own name, the
// site visitor, then the phone. Only the first channel is looked at, so an e-mail address there
// gives an empty name even if a phone follows.
it.each<[string, Partial<Interaction>, string]>([
  ['the message being written', { id: 'new_sms' }, 'Send a new message...'],
  ['the client being added', { id: 'new_contact' }, 'Adding a new client'],
  [
    'an external contact by the name in the external system',
    { first_name: 'Ann', hasExternalContacts: true, externalName: 'Ann Lee' },
    'Ann Lee',
  ],
  ['a client who has only a last name', { last_name: 'Lee' }, 'Lee'],
  ['a site visitor without an address', { isWidget: true, widgetAddress: '' }, 'Site visitor'],
  ['a formatted number', { channels: [{ phone }] }, '+1 555 010 0000'],
  [
    'nobody if the first channel is an e-mail address',
    { channels: [{ email: 'a@b' }, { phone }] },
    '',
  ],
])('names %s', (_, interaction, name) => {
  expect(getInteractionDisplayName({ id: '1', ...interaction })).toBe(name);
});

// A colleague in a call is matched by extension alone, so the last case is false although the
// phone is equal. Everyone else is matched by phone, where a missing country prefix is tolerated
// but a short number such as `101` doesn't count.
it.each<[string, Partial<Interaction>, string[], boolean]>([
  [
    'a client stored without country prefix',
    { channels: [{ phone: '5550100000' }] },
    [phone],
    true,
  ],
  ['no client for an extension', { channels: [{ phone: '101' }] }, ['101'], false],
  [
    'a colleague in a call by extension',
    { userGuid: 'ann', extension: '101', lastCallRealtimeStatus: 'Hold' },
    ['101'],
    true,
  ],
  [
    'no colleague in a call by phone',
    { userGuid: 'ann', channels: [{ phone }], lastCallRealtimeStatus: 'Ongoing' },
    [phone],
    false,
  ],
])('finds %s among connected numbers', (_, interaction, numbers, expected) => {
  expect(matchesConnectedNumbers(numbers)({ id: '1', ...interaction })).toBe(expected);
});

// Formatting and a missing country prefix don't matter for full numbers, but a short number must
// be equal: `000` is not found at the end of a longer one. Without the `synthetic_` prefix, even
// an equal id is rejected.
it.each([
  ['synthetic_+15550100000', '+15550100000', true],
  ['synthetic_+15550100000', '555 010 0000', true],
  ['synthetic_15550100000', '+15550100000', true],
  ['synthetic_+15550100000', '000', false],
  ['synthetic_000', '000', true],
  ['42', '42', false],
])('finds out whether %s was created for %s', (id, number, expected) => {
  expect(isSyntheticInteractionFor(id, number)).toBe(expected);
});

it('passes the draft and a newer last request of a synthetic interaction on to its contact', () => {
  const draft = { message: 'Hello', date: new Date(), number: phone };
  const synthetic: Interaction = {
    ...createSyntheticInteraction(phone),
    draft,
    lastRequestTime: new Date('2026-03-02'),
    lastCallRealtimeStatus: 'Ongoing',
    recentAgents: { ann: '2026-03-02T00:00:00Z' },
  };
  // This request is one day older than the synthetic one, so its call fields must give way, while
  // the id, name and channels stay. `recentAgents` is merged instead of replaced.
  const contact: Interaction = {
    id: '42',
    first_name: 'Bob',
    channels: [{ channelId: 'c', phone }],
    lastRequestTime: new Date('2026-03-01'),
    lastCallState: 'Missed',
    lastCallRealtimeStatus: undefined,
    recentAgents: { bob: '2026-03-01T00:00:00Z' },
  };
  const result = resolveSyntheticInteraction(contact, () => synthetic);
  expect(result?.synthetic).toBe(synthetic);
  expect(result?.resolved).toMatchObject({
    id: '42',
    first_name: 'Bob',
    channels: contact.channels,
    draft,
    lastRequestTime: synthetic.lastRequestTime,
    lastCallRealtimeStatus: 'Ongoing',
    recentAgents: { ann: '2026-03-02T00:00:00Z', bob: '2026-03-01T00:00:00Z' },
  });
  // The synthetic interaction has no `lastCallState`. The old `Missed` must be cleared too, or it
  // would be combined with the newer `Ongoing` call.
  expect(result?.resolved.lastCallState).toBeUndefined();
});

describe('in local storage', () => {
  function createStorage(entries: Record<string, string>) {
    const items = new Map(Object.entries(entries));
    return {
      items,
      // Must be null for a missing key, as in the real `Storage`, because the code under test
      // compares with null.
      getItem: (key: string) => items.get(key) ?? null,
      setItem: (key: string, value: string) => void items.set(key, value),
      removeItem: (key: string) => void items.delete(key),
    };
  }

  it.each([
    ['not valid JSON', '{', false],
    [
      'for another interaction',
      JSON.stringify({ id: '7', message: 'Hi', date: '2026-03-01' }),
      false,
    ],
    ['empty', JSON.stringify({ id: '42', message: '', date: '2026-03-01' }), false],
    ['without a date', JSON.stringify({ id: '42', message: 'Hi', date: 'soon' }), false],
    ['complete', JSON.stringify({ id: '42', message: 'Hi', date: '2026-03-01' }), true],
  ])('a stored draft that is %s is only kept if it can be used', (_, text, isKept) => {
    // Text that isn't valid JSON is logged as an error before the draft is discarded.
    vi.spyOn(console, 'error').mockReturnValue();
    const storage = createStorage({ 'ann-interaction-draft-42': text });
    expect(!!readInteractionDraft('42', 'ann', storage)).toBe(isKept);
    // Reading also cleans up: an unusable draft is deleted, a usable one stays.
    expect(storage.items.size).toBe(isKept ? 1 : 0);
  });

  it.each([
    ['the chosen channel', 'b', [false, true]],
    ['the first channel if the chosen one no longer exists', 'gone', [true, false]],
  ])('messages go to %s', (_, channelId, active) => {
    const storage = createStorage({ 'interaction-message-channel-42': channelId });
    const interaction = { id: '42', channels: [{ channelId: 'a' }, { channelId: 'b' }] };
    const applied = applyActiveChannel(interaction, storage);
    expect(applied.channels?.map((channel) => channel.active)).toEqual(active);
    // `gone` matches no channel, so index 0 becomes active and the outdated choice is deleted. For
    // a cached client it would be kept.
    expect(storage.items.has('interaction-message-channel-42')).toBe(channelId === 'b');
    // A second run finds the `active` flags already right and must return the same object, so that
    // subscribers aren't notified.
    expect(applyActiveChannel(applied, storage)).toBe(applied);
  });
});
