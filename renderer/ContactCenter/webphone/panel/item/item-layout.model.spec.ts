/*
 * Checks which views a card shows, how a call is classified and when the button to expand or
 * collapse appears. Each table starts from a plain situation and overrides only the fields that
 * matter for the case. The layout results are turned into a short string of view names, so that
 * one comparison also catches a view that should not be there.
 */
import { createCall, createParty } from '../../calls/testing/create-call';
import type { WebphoneCall } from '../../calls/webphone-call.model';
import { getCallView } from './call-view.model';
import { hasChevron, type ItemSituation, layOutItem } from './item-layout.model';

/**
 * A small card without a call, with its data loaded and numbers available. The cases are spread
 * over this.
 */
const idle: ItemSituation = {
  state: 'small',
  settingsState: 'hidden',
  callState: null,
  hasCall: false,
  isLoading: false,
  isEmergencyAddressRequired: false,
  hasNumbers: true,
  hasNumbersForClientCalls: true,
};
/**
 * Both flags are off, since a user without any numbers has none for client calls either. The case
 * with numbers that can only send messages turns off just the second one.
 */
const noNumbers = { hasNumbers: false, hasNumbersForClientCalls: false };
const large = { state: 'large' } as const;
const call = { hasCall: true };

/** Returns the names of the visible views. */
function listVisibleViews(situation: Partial<ItemSituation>): string {
  const { notice, ...views } = layOutItem({ ...idle, ...situation });
  // Keeps the views whose flag is true. The notice was taken out before, because it is not a flag.
  const shown = Object.entries(views).filter(([, isShown]) => isShown);
  // Strips a leading "has" or "is" from each name and puts the notice last. The empty array stands
  // for no notice and vanishes in `flat`, so a card that shows nothing gives ''.
  return [...shown.map(([name]) => name.replace(/^(has|is)/, '')), notice ?? []].flat().join(' ');
}

// The names in an expected string follow the order of the keys in the result of `layOutItem`. The
// case without an emergency address also lacks numbers, which shows that the address notice wins
// and that only one notice appears.
it.each([
  ['an idle card', {}, 'Dialpad'],
  ['an expanded idle card', large, 'Display Dialpad BottomBar'],
  ['the settings', { ...large, settingsState: 'visible' }, 'Settings BottomBar'],
  ['an idle card while data is loading', { isLoading: true }, 'Skeleton Dialpad'],
  ['a call while data is loading', { ...call, isLoading: true }, ''],
  ['a missing emergency address', { isEmergencyAddressRequired: true, ...noNumbers }, 'emergency'],
  ['missing business numbers', noNumbers, 'numbers'],
  ['missing business numbers on an expanded card', { ...large, ...noNumbers }, 'Display'],
  [
    'business numbers that can only send messages',
    { ...large, hasNumbersForClientCalls: false },
    'Display BottomBar numbers',
  ],
  ['a call', call, ''],
  ['an expanded conference', { ...call, ...large }, 'Display'],
  [
    'a transfer without business numbers',
    { ...call, ...large, ...noNumbers, callState: 'transfer' },
    'Display Dialpad',
  ],
  ['a transfer', { ...call, ...large, callState: 'transfer' }, 'Display Dialpad'],
  ['the details of a campaign', { ...call, ...large, callState: 'campaign' }, 'Display'],
] as const)('shows the right views for %s', (_, situation, expected) =>
  expect(listVisibleViews(situation)).toBe(expected),
);

/**
 * The cast allows a campaign with just the fields that these cases need. The mode matters only
 * while the status is 'preview'.
 */
const campaign = (status: string, mode = 'Preview') =>
  createCall({
    direction: 'Outcamp',
    campaign: { id: '7', status, mode } as WebphoneCall['campaign'],
  });
const connectedDate = new Date('2026-03-02T10:00:05Z');

// A campaign call on offer is judged by its mode: 'Predictive' counts as ringing, and a mode that
// `getCallView` does not know gives 'unknown'. The wrap-up has a `connectedDate` to show that its
// status is checked before the answer, as it would otherwise be 'progress'.
it.each([
  ['preview', campaign('preview')],
  ['ringing', campaign('preview', 'Predictive')],
  ['unknown', campaign('preview', 'Automatic')],
  ['wrap-up', { ...campaign('wrapup'), connectedDate }],
  ['ringing', createCall()],
  ['progress', createCall({ connectedDate })],
])('shows a call as %s', (expected, shown) => expect(getCallView(shown)).toBe(expected));

/**
 * Two parties are already enough for a conference.
 */
const members = ['101', '102'].map((number) => createParty(number));

// The defaults are a small card in front with the pointer over it, and the fields of a case
// override them. An ordinary call has no button even then, while a campaign preview and a wrap-up
// have one without hover and behind another card.
it.each([
  ['an idle card on hover', { call: null }, true],
  ['no ordinary call', { call: createCall({ connectedDate }) }, false],
  ['a conference', { call: createCall({ connectedDate, parties: members }) }, true],
  [
    'a campaign preview, even without hover',
    { call: campaign('preview'), hover: false, isInFront: false },
    true,
  ],
  [
    'a wrap-up, even without hover',
    { call: campaign('wrapup'), hover: false, isInFront: false },
    true,
  ],
  [
    'an expanded wrap-up behind another call',
    { call: campaign('wrapup'), ...large, isInFront: false },
    true,
  ],
  ['no idle card behind a call', { call: null, isInFront: false }, false],
])('has a button to expand or collapse %s', (_, situation, expected) =>
  expect(hasChevron({ state: 'small', hover: true, isInFront: true, ...situation })).toBe(expected),
);
