/*
 * Tests how items of the call log and the message log become report cells. The cases start from
 * one answered incoming call, change a few of its fields and read a single column through
 * `mapCallLog`. Separate tests cover voicemails, invalid values and message attachments.
 */
import { mapCallLog, mapMessageLog } from './log-answer.model';
import type { CallLogItem, MessageLogItem } from './log-items.model';

const [ann, bob, eve] = ['ann', 'bob', 'eve'];
const campaignId = '0f8fad5b-d9cb-469f-a165-70867728950e';
/**
 * `ann` owns the call, `bob` was called but not reached, and `eve` wasn't dialed. The order of the
 * agents matters, because an internal call takes its contact from the second one.
 */
const call: CallLogItem = {
  created: '2026-03-01T10:00:00Z',
  requestGuid: 'request',
  client: { address: '+15550001' },
  agents: [
    { guid: ann, role: 'OWNER', callStatus: 'CONNECTED' },
    { guid: bob, role: 'CONSULTANT', callStatus: 'AGENT_UNREACHABLE' },
    { guid: eve, role: 'NOT_DIALED' },
  ],
  callOwnerInfo: { data: ann, resultType: 'GUID' },
  callInfo: {
    origin: 'INCOMING',
    duration: 90,
    telephonyId: 'proxy-1',
    systemDisposition: 'NORMAL',
  },
  flags: { state: 'CONNECTED' },
};
/**
 * The fields replace those of `call` as a whole, so cases that change only part of `callInfo` use
 * `withInfo`.
 */
const read = (column: string, fields: CallLogItem = {}) =>
  mapCallLog([{ ...call, ...fields }], [column]).nodes[0]?.[column as never];
const withInfo = (fields: CallLogItem['callInfo']) => ({
  callInfo: { ...call.callInfo, ...fields },
});
/**
 * The log's `AGENT_UNREACHABLE` is shown as `AGENT_NONEXISTENT`. `eve` is in none of the expected
 * lists, because her role is `NOT_DIALED`.
 */
const consultant = {
  id: bob,
  role: 'CONSULTANT',
  phone: undefined,
  callStatus: 'AGENT_NONEXISTENT',
};

// Each case gives its name, the column to read, the changed fields and the expected cell. In the
// last one, the unknown name falls back to `SystemDispositionId.noAgentRoute`, whose value is the
// expected '0'.
it.each<[string, string, CallLogItem, unknown]>([
  ['an answered incoming call', 'result', {}, { self: 'Accepted', context: { isCampaign: false } }],
  [
    'an answered campaign call',
    'result',
    withInfo({ origin: 'OUTCAMP', campaignId }),
    { self: 'Connected', context: { isCampaign: true } },
  ],
  ['a callback as incoming', 'direction', withInfo({ origin: 'CALLBACK' }), 'Inbound'],
  ['a colleague as the contact', 'contact', withInfo({ origin: 'INTERNAL' }), bob],
  ['the participants without the owner', 'participants', {}, [consultant]],
  [
    'the employees whose phones rang if nobody answered',
    'participants',
    {
      callOwnerInfo: { resultType: 'EMPTY' },
      agents: [{ guid: bob, role: 'CONSULTANT', callStatus: 'AGENT_UNREACHABLE' }],
    },
    [consultant],
  ],
  [
    'no campaign if its id consists of zeros',
    'campaign',
    withInfo({ campaignId: '00000000-0000' }),
    null,
  ],
  [
    'no agent disposition if the agent could not choose one',
    'agentDisposition',
    withInfo({ campaignId, agentDisposition: 'sale', systemDisposition: 'CLIENT_BUSY' }),
    { self: null, context: { campaignId } },
  ],
  [
    'an unknown disposition',
    'systemDisposition',
    withInfo({ systemDisposition: 'RESERVED1' }),
    '0',
  ],
])('reads %s', (_, column, fields, expected) => expect(read(column, fields)).toEqual(expected));

it('distinguishes recordings, voicemails and deleted voicemails', () => {
  // This `removed` lies before 1970 and so means that the voicemail still exists.
  const voiceMailInfo = { recordingId: 'voicemail', removed: '0001-01-01T00:00:00Z', text: 'Hi' };
  const flags = { state: 'VOICE_MAIL' };
  expect(read('callRecord', { voiceMailInfo, flags })).toMatchObject({
    self: { voicemail: true, url: 'voicemail', transcription: 'Hi', voicemailDeleted: undefined },
    context: { owner: ann, contact: '+15550001', direction: 'Inbound' },
  });
  // There is no recording id here. The deletion time alone is enough to get a record.
  const removed = { removed: '2026-03-02T10:00:00Z', whoRemoved: 'Bob' };
  expect(read('callRecord', { voiceMailInfo: removed, flags })).toMatchObject({
    self: { voicemailDeleted: removed.removed, voiceMailDeleteByName: 'Bob' },
  });
  // With neither a recording nor a real deletion time, the cell is empty.
  expect(read('callRecord', { voiceMailInfo: { removed: voiceMailInfo.removed } })).toBeUndefined();
});

it('leaves a cell with an unknown value empty, and fills the other cells', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  // The unknown origin breaks only the direction. The contact reader just compares the origin with
  // `INTERNAL`, so it still returns the client's address.
  const strange = { ...call, ...withInfo({ origin: 'PIGEON' }) };
  const { nodes } = mapCallLog([strange, call], ['contact', 'total']);
  // `direction` wasn't requested but is added for the `contact` column. The first row lacks it
  // because its reader failed, which is also the one logged error.
  expect(nodes).toEqual([
    { contact: '+15550001', total: 90 },
    { contact: '+15550001', total: 90, direction: 'Inbound' },
  ]);
  expect(error).toHaveBeenCalledOnce();
});

// The upper-case extension in `a.JPG` must count as a picture too. Two files of 10 bytes give the
// size 20.
it.each<[string, string[], object | null]>([
  ['no files', [], null],
  ['a single picture', ['a.JPG'], { filesTitle: 'a.JPG', isImage: true }],
  ['several pictures', ['a.png', 'b.gif'], { filesTitle: '2 images', isImage: true, size: 20 }],
  ['pictures and documents', ['a.png', 'b.pdf'], { filesTitle: '2 files', isImage: false }],
])('describes the attachments of a message with %s', (_, files, expected) => {
  const attachments = files.map((file) => ({ file, size: 10 }));
  const message: MessageLogItem = { requestGuid: 'request', messageInfo: { attachments } };
  const value = mapMessageLog([message], ['attachments']).nodes[0]?.['attachments' as never];
  if (expected) expect(value).toMatchObject(expected);
  else expect(value).toBeNull();
});
