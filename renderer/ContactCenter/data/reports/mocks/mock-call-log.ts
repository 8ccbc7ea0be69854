/*
 * Generates random calls for the call log from the ids of a given company. `generateCallLogData`
 * puts campaign calls in front of ordinary ones. `createCall` makes an ordinary call, and
 * `createCampaignCall` starts from such a call and overrides what differs. The position of a call
 * decides some of its cells, such as owner, note and contact, while the others are drawn at
 * random. Empty company lists are allowed and lead to null, undefined or made-up values.
 */
import { randomItem, randomSubset } from '@core/utils/array-utils.model';
import { getRandomInt } from '@core/utils/number-utils.model';
import { faker } from '@faker-js/faker/locale/en';
import { DateTime } from 'luxon';
import { noCallOutcomeId, SystemDispositionId } from '../../dispositions/disposition.model';
import {
  type CallRecordContext,
  type CallRecordValue,
  type LogCell,
  type LogCellValues,
  type ParticipantCallStatus,
  type ParticipantRole,
  withContext,
  type WorkgroupValue,
} from '../log-cells.model';

/** The company's real data, which the mock calls refer to. */
export type MockCompany = {
  userGuids: readonly string[];
  campaignIds: readonly string[];
  archivedCampaignIds: readonly string[];
  businessNumbers: readonly string[];
  workgroups: readonly WorkgroupValue[];
  agentDispositionIds: readonly string[];
};

/** The columns of the call log, with the types of their cells. */
export type MockCall = {
  callStart: LogCellValues['dateTime'];
  callEnd: LogCellValues['dateTime'];
  direction: LogCellValues['callDirection'];
  result: LogCellValues['callResult'];
  contact: LogCellValues['client'];
  owner: LogCellValues['employee'];
  participants: LogCellValues['participants'];
  businessNumber: LogCellValues['businessNumber'];
  callRecord: LogCellValues['recording'];
  note: LogCellValues['note'];
  campaign: LogCellValues['campaign'];
  workgroup: LogCellValues['queue'];
  systemDisposition: SystemDispositionId;
  agentDisposition: LogCellValues['disposition'];
  total: LogCellValues['duration'];
  requestGuid: LogCellValues['traceId'];
} & Partial<Record<`${TimePart}TimeInSec`, LogCellValues['duration']>> &
  Record<string, LogCell>;
/**
 * Each part yields an optional key of `MockCall`, for example `hold` yields `holdTimeInSec`.
 * `createCall` leaves these keys out.
 */
type TimePart = 'greetings' | 'handle' | 'hold' | 'preview' | 'talk' | 'transfer' | 'wait';

const formerUserId = 'deleted-user-id';
const clientNumber = '+12025550143';
const roles: ParticipantRole[] = [
  'CONSULTANT',
  'MERGED',
  'NOT_DIALED',
  'OWNER',
  'TRANSFER_RECEIVER',
  'VOICE_MAIL_RECEIVER',
];
const results = ['Accepted', 'Connected', 'Dropped', 'Missed', 'Unanswered'] as const;
const failures: ParticipantCallStatus[] = [
  'SERVER_ERROR',
  'CONVERSATION_TIMED_OUT',
  'OTHER',
  'AGENT_NO_RESPONSE',
  'AGENT_DECLINED',
  'AGENT_DND',
  'AGENT_BUSY',
  'CONTACT_ABANDONED',
  'ACCESS_DENIED',
  'INSUFFICIENT_FUNDS',
  'AGENT_NONEXISTENT',
];
/**
 * Repeating `CONNECTED` gives it more weight: it fills 9 of the 20 entries, and each of the 11
 * failures fills one.
 */
const callStatuses = [...failures, ...Array<ParticipantCallStatus>(9).fill('CONNECTED')];
/**
 * Yields `00_Ringtone_Default.mp3` and `10_Ringtone_River.mp3`.
 */
const recordings = ['Default', 'River'].map(
  (name, index) => `assets/audio/rings/${index ? 10 : '00'}_Ringtone_${name}.mp3`,
);

/**
 * `Math.random()` stays below 1, so a probability of 1 always succeeds and 0 never does.
 */
const chance = (probability: number) => Math.random() < probability;
/**
 * Returns undefined for an empty list, so callers choose their own fallback, such as `null` for
 * the owner.
 */
const pick = <Item>(list: readonly Item[]): Item | undefined =>
  list.length ? randomItem(list) : undefined;

function createRecord(userGuids: readonly string[]): CallRecordValue {
  const voicemail = chance(0.5);
  const record: CallRecordValue = {
    voicemail,
    url: randomItem(recordings),
    durationSeconds: getRandomInt(0, 1000),
    transcription: chance(0.5) ? faker.string.alpha({ length: 200, casing: 'lower' }) : undefined,
  };
  // Only a voicemail can be deleted. That is a third of the voicemails, or about one in six
  // recordings. A deleted one keeps its `url` and duration and gains the deletion fields.
  const isDeleted = voicemail && chance(1 / 3);
  if (!isDeleted) return record;
  return {
    ...record,
    voicemailDeleted: new Date().toISOString(),
    voiceMailDeleteByName: faker.person.fullName(),
    voiceMailDeleteByGuid: pick(userGuids),
  };
}

function createCall(company: MockCompany, index: number): MockCall {
  const { userGuids } = company;
  // Calls 0, 3, 6 and so on belong to `formerUserId` and have a note. The others get a user of the
  // company and no note.
  const isEveryThirdCall = index % 3 === 0;
  const total = getRandomInt(0, 14_400);
  const callStart = DateTime.fromJSDate(faker.date.between({ from: '2023-01-01', to: new Date() }));
  // Used twice: spread into the call and passed as the context of its recording. This way the data
  // shown with a recording matches its row.
  const callDetails: CallRecordContext = {
    callStart,
    direction: randomItem(['Inbound', 'Outbound'] as const),
    owner: isEveryThirdCall ? formerUserId : (pick(userGuids) ?? null),
    participants: randomSubset(userGuids).map((id) => ({
      id,
      role: randomItem(roles),
      callStatus: randomItem(callStatuses),
    })),
    requestGuid: withContext(faker.string.uuid(), { telephonyId: 'sip0' }),
    contact: index % 2 ? clientNumber : faker.string.alpha(20),
  };
  return {
    ...callDetails,
    callEnd: callStart.plus({ seconds: total }),
    total,
    result: withContext(randomItem(results), { isCampaign: false }),
    businessNumber: pick(company.businessNumbers) ?? faker.string.numeric(10),
    callRecord: chance(0.5) ? withContext(createRecord(userGuids), callDetails) : undefined,
    note: isEveryThirdCall ? { text: faker.lorem.sentences(5).slice(0, 600) } : null,
    campaign: null,
    workgroup: chance(0.35) ? undefined : pick(company.workgroups),
    systemDisposition: randomItem(Object.values(SystemDispositionId)),
    agentDisposition: undefined,
  };
}

/** Unlike other calls, a campaign call has an agent disposition and all durations. */
function createCampaignCall(company: MockCompany, campaignId: string | undefined): MockCall {
  // The parts are drawn first and the sums derived from them. With greetings 5, wait 10, talk 100,
  // hold 20 and transfer 0, `handle` is 120 and `total` is 135. The preview time is in neither
  // sum.
  const greetings = getRandomInt(0, 11);
  const wait = getRandomInt(0, 61);
  const talk = getRandomInt(20, 621);
  const hold = getRandomInt(0, 201);
  const transfer = getRandomInt(0, 21);
  const handle = talk + hold + transfer;
  const total = greetings + wait + handle;
  const callStart = DateTime.now().minus({ days: 1 });
  // Index 1 is odd and not divisible by 3, so `createCall` returns the client number as contact,
  // no note, and an owner from the company's users.
  const indexWithClientNumber = 1;
  // The spread has to come first, or the random values would replace the ones below. The recording
  // is cleared because its context holds the start, direction and participants of the ordinary
  // call.
  return {
    ...createCall(company, indexWithClientNumber),
    callStart,
    callEnd: callStart.plus({ seconds: total }),
    total,
    direction: 'Outbound',
    participants: [],
    callRecord: undefined,
    result: withContext(randomItem(['Connected', 'Missed'] as const), { isCampaign: true }),
    systemDisposition: SystemDispositionId.droppedByContact,
    campaign: campaignId ?? null,
    agentDisposition: campaignId
      ? withContext(randomItem([...company.agentDispositionIds, noCallOutcomeId]), { campaignId })
      : undefined,
    previewTimeInSec: getRandomInt(0, 21),
    greetingsTimeInSec: greetings,
    waitTimeInSec: wait,
    talkTimeInSec: talk,
    holdTimeInSec: hold,
    transferTimeInSec: transfer,
    handleTimeInSec: handle,
  };
}

/** The list starts with three campaign calls. The third call belongs to a deleted campaign. */
export function generateCallLogData(count: number, company: MockCompany): MockCall[] {
  const ordinaryCallCount = Math.max(0, Math.floor(count) - 1);
  const ordinaryCalls = Array.from({ length: ordinaryCallCount }, (_, index) =>
    createCall(company, index),
  );
  // For an empty list `pick` returns undefined. The call is still created, but with `campaign`
  // null and without an agent disposition.
  return [
    createCampaignCall(company, pick(company.campaignIds)),
    createCampaignCall(company, pick(company.campaignIds)),
    createCampaignCall(company, pick(company.archivedCampaignIds)),
    ...ordinaryCalls,
  ];
}
