import { createCall, createParty } from '../../calls/testing/create-call';
import type { WebphoneCall } from '../../calls/webphone-call.model';
import { getCallView } from './call-view.model';
import { hasChevron, type ItemSituation, layOutItem } from './item-layout.model';

const idle: ItemSituation = {
  state: 'small',
  settingsState: 'hidden',
  callState: null,
  hasCall: false,
  isLoading: false,
  isEmergencyAddressRequired: false,
  hasNumbers: true,
  hasNumbersForCall: true,
};
const noNumbers = { hasNumbers: false, hasNumbersForCall: false };
const large = { state: 'large' } as const;
const call = { hasCall: true };

/** Names the views that are there. */
function list(situation: Partial<ItemSituation>): string {
  const { notice, ...views } = layOutItem({ ...idle, ...situation });
  const shown = Object.entries(views).filter(([, isShown]) => isShown);
  return [...shown.map(([name]) => name.replace(/^(has|is)/, '')), notice ?? []].flat().join(' ');
}

it.each([
  ['an idle card', {}, 'Dialpad'],
  ['an open one', large, 'Display Dialpad BottomBar'],
  ['its settings', { ...large, settingsState: 'visible' }, 'Settings BottomBar'],
  ['loading', { isLoading: true }, 'Skeleton Dialpad'],
  ['loading during a call', { ...call, isLoading: true }, ''],
  ['no address for emergencies', { isEmergencyAddressRequired: true, ...noNumbers }, 'emergency'],
  ['no numbers', noNumbers, 'numbers'],
  ['no numbers, opened', { ...large, ...noNumbers }, 'Display'],
  [
    'numbers for messages only, opened',
    { ...large, hasNumbersForCall: false },
    'Display BottomBar numbers',
  ],
  ['a call', call, ''],
  ['a conference, opened', { ...call, ...large }, 'Display'],
  [
    'a transfer without numbers',
    { ...call, ...large, ...noNumbers, callState: 'transfer' },
    'Display Dialpad',
  ],
  ['a transfer', { ...call, ...large, callState: 'transfer' }, 'Display Dialpad'],
  ['the details of a campaign', { ...call, ...large, callState: 'campaign' }, 'Display'],
] as const)('shows %s', (_, situation, expected) => expect(list(situation)).toBe(expected));

const campaign = (status: string, mode = 'Preview') =>
  createCall({
    direction: 'Outcamp',
    campaign: { id: '7', status, mode } as WebphoneCall['campaign'],
  });
const connectedDate = new Date('2026-03-02T10:00:05Z');

it.each([
  ['preview', campaign('preview')],
  ['ringing', campaign('preview', 'Predictive')],
  ['unknown', campaign('preview', 'Automatic')],
  ['wrap-up', { ...campaign('wrapup'), connectedDate }],
  ['ringing', createCall()],
  ['progress', createCall({ connectedDate })],
])('shows a call as %s', (expected, shown) => expect(getCallView(shown)).toBe(expected));

const members = ['101', '102'].map((number) => createParty(number));

it.each([
  ['an idle card under the pointer', { call: null }, true],
  ['a plain call only through its buttons', { call: createCall({ connectedDate }) }, false],
  ['a conference', { call: createCall({ connectedDate, parties: members }) }, true],
  ['a preview at all times', { call: campaign('preview'), hover: false, isActive: false }, true],
  ['a missing outcome too', { call: campaign('wrapup'), hover: false, isActive: false }, true],
  ['and folds it again', { call: campaign('wrapup'), ...large, isActive: false }, true],
  ['no card behind another', { call: null, isActive: false }, false],
])('unfolds %s', (_, situation, expected) =>
  expect(hasChevron({ state: 'small', hover: true, isActive: true, ...situation })).toBe(expected),
);
