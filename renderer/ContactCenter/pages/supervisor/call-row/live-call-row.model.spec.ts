/*
 * Checks how the model names the people on a call, when it treats a call as a conference, and when
 * supervising is blocked. Each test takes the same basic call from `createCall` and overrides the
 * fields that matter, while `findUser` replaces the user store with two known users.
 */
import type {
  InteractionDataEvent,
  RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import type { User } from '@data/users/user.model';
import {
  describeAgent,
  describeClient,
  describeConference,
  getSuperviseRules,
} from './live-call-row.model';

const names: Record<string, [string, string]> = { ada: ['Ada', 'Lowe'], sue: ['Sue', 'Pond'] };
const findUser = (guid: string) => {
  const [first_name, last_name] = names[guid] ?? [];
  return first_name ? ({ userGuid: guid, first_name, last_name } as User) : undefined;
};
/**
 * The empty phone marks a colleague, whom the model looks up by guid. People with a phone, like
 * `plumber`, are treated as outside parties.
 */
const ada = { guid: 'ada', phone: '', callState: 1 } as const;
const plumber = { name: 'Luis', phone: '+15125550190', callState: 1 } as const;
/**
 * Overrides replace whole fields: passing `users` drops the default `ada` unless she is listed
 * again.
 */
const createCall = (
  interaction: RequestEventRecord,
  rest: Partial<InteractionDataEvent> = {},
): InteractionDataEvent => ({
  requestGuid: 'call',
  interaction: { clientAddress: '+15125558001', users: [ada], ...interaction },
  ...rest,
});

it('names the client after the contact whose system was connected first', () => {
  const contact = (fullName: string, systemConnectedDate: string) => ({
    system: 'own',
    fullName,
    systemConnectedDate,
  });
  // The later date comes first, so the test fails if the contacts aren't sorted.
  const contacts = [
    contact('Late', '2026-03-02T00:00:00Z'),
    contact('Early', '2025-03-02T00:00:00Z'),
  ];
  expect(describeClient(createCall({}, { crmResolvedContacts: { contacts } })).name).toBe('Early');
});

it('shows an outside party instead of the agent if no user is on the call', () => {
  // Once `ada` is filtered out as disconnected, no colleague is left and the first connected user
  // is described instead.
  const left = { ...ada, wasDisconnected: true };
  const agent = describeAgent(createCall({ users: [left, plumber] }), findUser);
  expect(agent).toMatchObject({ name: 'Luis', phone: plumber.phone });
});

// The client counts as a participant: client and agent make two, which is no conference, while
// client, two users and a barging supervisor make four. The client's name is empty because these
// calls have no CRM contact.
it.each<[string, InteractionDataEvent, string[]]>([
  ['two people are no conference', createCall({}), []],
  [
    'a conference lists the client first, then barging supervisors, then the agents',
    createCall({ users: [ada, plumber] }, { supervisorInfos: [{ guid: 'sue', role: 'BargeIn' }] }),
    ['', 'Sue Pond', 'Ada Lowe', 'Luis'],
  ],
  [
    'a supervisor who only listens is no member',
    createCall({}, { supervisorInfos: [{ guid: 'sue', role: 'Spy' }] }),
    [],
  ],
])('%s', (_, call, members) => {
  expect(describeConference(call, findUser).map(({ name }) => name)).toEqual(members);
});

/**
 * The same coach is tested from both sides: 'me' finds coaching busy, but 'sue' doesn't block
 * herself.
 */
const coach = { supervisorInfos: [{ guid: 'sue', role: 'Whisper' as const }] };
it.each<[string, InteractionDataEvent, string, { isBlocked: boolean; isWhisperBusy: boolean }]>([
  [
    'a held call stays blocked, even if its last event was another one',
    createCall({ evt: 'supervisorsChanged', dynamicRequestState: 'hold' }),
    'me',
    { isBlocked: true, isWhisperBusy: false },
  ],
  [
    'users cannot supervise their own calls',
    createCall({ evt: 'connected' }),
    'ada',
    { isBlocked: true, isWhisperBusy: false },
  ],
  [
    'only one supervisor can coach',
    createCall({}, coach),
    'me',
    { isBlocked: false, isWhisperBusy: true },
  ],
  [
    'the coach can switch to another mode',
    createCall({}, coach),
    'sue',
    { isBlocked: false, isWhisperBusy: false },
  ],
])('%s', (_, call, userGuid, rules) => expect(getSuperviseRules(call, userGuid)).toEqual(rules));
