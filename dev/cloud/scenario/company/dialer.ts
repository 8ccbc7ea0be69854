/*
 * Builds the sample data of the campaign dialer: record lists, dispositions, campaigns in various
 * states, archived campaigns and a do-not-call list. `createDialer` first creates the agent
 * dispositions and the lists, because the campaigns refer to their ids. Each campaign then
 * combines a plan, a list, some agents and the dialer settings for its mode. The random values
 * come from the shared `Dice`, so the order of the steps is part of the result.
 */
import {
  isOfferedIn,
  type AgentDisposition,
  type ArchivedCampaign,
  type Campaign,
  type CampaignDialerSettings,
  type CampaignMode,
  type CampaignState,
  type Dialer,
  type DialingSettings,
  type DispositionResult,
  type ListRow,
  type RecordList,
} from '../campaigns.ts';
import { type ContactBook } from '../contacts.ts';
import { dispositions, systemDispositions } from '../dispositions.ts';
import { type User } from '../users.ts';
import { areaCodes, clientNumber } from './clients.ts';
import { type Dice } from './dice.ts';
import { firstNames, lastNames } from './names.ts';

const DAY_IN_MS = 24 * 3600_000;

/**
 * The order matters, because a campaign offers the first names of this list. With the usual count
 * of 7, that is everything up to "Do not call".
 */
const agentDispositionNames = [
  'Appointment booked',
  'Call back later',
  'Not interested',
  'Wrong number',
  'Left a message',
  'Plan renewed',
  'Do not call',
  'Plan upgraded',
  'Plan cancelled',
  'Moved away',
  'Sold the house',
  'Rents, landlord decides',
  'Asked for an estimate',
  'Asked for a written offer',
  'Compares with another company',
  'Complaint, passed on to the branch',
  'Speaks Spanish only',
  'Already renewed online',
  'Price is too high',
  'Decides together with the neighbours after the association’s next meeting',
];
/**
 * These must match entries of `agentDispositionNames` exactly. A name without a match would
 * silently be treated as final.
 */
const retriedDispositionNames = ['Call back later', 'Left a message'];
const USUAL_DISPOSITION_COUNT = 7;
/** In these campaigns, agents can choose from more or fewer dispositions than usual. */
const dispositionCounts: Record<string, number> = {
  'Maintenance plan renewals': agentDispositionNames.length,
  'New homeowners in Round Rock': 0,
};

/**
 * `createDialer` goes through these plans by index and starts over when it needs more. Some names
 * are also keys elsewhere: `dispositionCounts` and `OUTDATED_CAMPAIGN` must be changed along with
 * them.
 */
const campaignPlans: [name: string, mode: CampaignMode, state: CampaignState, text: string][] = [
  [
    'Spring AC tune-up',
    'Progressive',
    'Running',
    'Offer the $89 tune-up to clients without a plan',
  ],
  ['Maintenance plan renewals', 'Preview', 'Running', 'Plans that end within 60 days'],
  [
    'Water heater recall',
    'Predictive',
    'Paused',
    'Owners of the 2019 series, free valve replacement',
  ],
  ['New homeowners in Round Rock', 'Preview', 'Ready', 'Welcome call and free inspection'],
  ['Unpaid invoices, March', 'Preview', 'Scheduled', 'Friendly reminder before the second letter'],
  ['Heat pump rebate', 'Progressive', 'Ready', 'State rebate ends in September'],
  ['Duct cleaning follow-up', 'Progressive', 'Completed', 'Clients of last autumn'],
  ['Satisfaction survey', 'Predictive', 'Expired', 'Three questions after a repair'],
  [
    'Commercial accounts with more than two rooftop units, Houston and Galveston',
    'Preview',
    'Incomplete',
    'Offices and shops in the Houston area',
  ],
  ['Generator pre-season check', 'Progressive', 'Draft', ''],
];

/** Like campaigns from older versions, this campaign has no settings for some dispositions. */
const OUTDATED_CAMPAIGN = 'Heat pump rebate';

/**
 * Campaigns take these lists by position, so the first eight plans line up with the eight names.
 * Later campaigns start again at the first list.
 */
const listNames = [
  'Clients without a plan',
  'Plans ending soon',
  'Heaters of 2019',
  'Round Rock closings',
  'Invoices overdue',
  'Heat pump candidates',
  'Autumn duct cleaning',
  'Repairs last quarter',
];

/**
 * One attempt and no waiting time. The assignments share this object and the two below, so a
 * change in place would affect every campaign that uses it.
 */
const final: DispositionResult = {
  resultCode: 'Final',
  customRetryConfig: { retryPeriodSec: 0, maxAttemptsPerRecord: 1 },
};
/**
 * Uses the same period and number of attempts as the general defaults in `createDialingSettings`.
 */
const retry: DispositionResult = {
  resultCode: 'Retry',
  customRetryConfig: { retryPeriodSec: 1800, maxAttemptsPerRecord: 3 },
};
/**
 * Allows one more attempt after a day, for dispositions that an agent chose from
 * `retriedDispositionNames`.
 */
const retryTomorrow: DispositionResult = {
  resultCode: 'RetryCustom',
  customRetryConfig: { retryPeriodSec: 24 * 3600, maxAttemptsPerRecord: 2 },
};

/** After these dispositions, the sample campaigns don't call the client again. */
const finalDispositions = systemDispositions.filter(
  (disposition) => disposition.isFinal || disposition === dispositions.blockedAsSpam,
);

/**
 * Fills in only the settings object that belongs to the mode. The result is spread into the dialer
 * settings, so the keys of the other modes stay absent.
 */
function createDialingSettings(mode: CampaignMode): Partial<CampaignDialerSettings> {
  const common: DialingSettings = {
    wrapUpTimeSecs: 30,
    maxRingTimeSecs: 25,
    defaultRetryPeriodSecs: 1800,
    maxAttemptsPerRecord: 3,
  };
  switch (mode) {
    case 'Preview':
      return { previewDialingSettings: { ...common, previewTimeSecs: 20 } };
    case 'Progressive':
      return {
        progressiveDialingSettings: { ...common, ringingAgentTimeSecs: 30, autoAnswerTimeSecs: 2 },
      };
    case 'Predictive':
      return {
        predictiveDialingSettings: { ...common, ringingAgentTimeSecs: 30, abandonRate: 3 },
      };
    default:
      return {};
  }
}

/**
 * Assigns a result to each disposition that the campaign offers. Agent dispositions are final
 * unless their name is in `retriedDispositionNames`. System dispositions are first narrowed to
 * those offered in this mode, and are retried unless they are in `finalDispositions`.
 */
function createDialerSettings(
  mode: CampaignMode,
  agentDispositions: AgentDisposition[],
): CampaignDialerSettings {
  return {
    answeringMachineDetection: mode !== 'Preview',
    ...createDialingSettings(mode),
    agentDispositionAssignments: agentDispositions.map(({ guid, name }) => ({
      dispositionGuid: guid,
      dispositionResult: retriedDispositionNames.includes(name) ? retryTomorrow : final,
    })),
    systemDispositionAssignments: systemDispositions
      .filter((disposition) => isOfferedIn(mode, disposition))
      .map((disposition) => ({
        dispositionId: disposition.id,
        dispositionResult: finalDispositions.includes(disposition) ? final : retry,
      })),
  };
}

/**
 * Days 1 to 5 are enabled, days 0 and 6 are not. Campaigns receive clones of this array, so that
 * editing the hours of one leaves the others alone.
 */
const week = [0, 1, 2, 3, 4, 5, 6].map((day) => ({
  isFullDay: false,
  isEnabled: day >= 1 && day <= 5,
  start: '08:00:00',
  end: '21:00:00',
}));

const notesOfFirstTwoRows = [
  [
    'Two units, the older one from 2009',
    'Last offer: https://cedarfinch.example/offers/2041',
    'Prefers calls after 5 pm',
  ],
  ['Gate code 4471'],
];

function createRow(
  clientIndex: number,
  contacts: ContactBook,
  dice: Dice,
  importTag: string,
): ListRow {
  const number = clientNumber(clientIndex);
  // The names are picked even if the number turns out to be known. The number of rolls thus
  // doesn't depend on the contact book, and its contents can't shift the later random values.
  const stranger = { firstName: dice.pick(firstNames), lastName: dice.pick(lastNames) };
  // A known contact keeps the name from the contact book, so list and contacts agree.
  const { firstName, lastName } = contacts.findByPhone(number) ?? stranger;
  return {
    firstName,
    middleName: '',
    lastName,
    notes: dice.chance(0.3) ? ['Unit installed in 2017'] : [],
    phones: [number],
    importTag,
  };
}

type Region = { firstAreaCodeIndex: number; areaCodeCount: number };

/**
 * Picks the client for a row of a record list, and returns the client's index. Each list covers a
 * different region, so that the company's business numbers match some lists better than others.
 */
function findClientIndex(rowIndex: number, { firstAreaCodeIndex, areaCodeCount }: Region): number {
  // The row cycles through the area codes of the region, and the outer remainder wraps a region
  // that runs past the last area code. With 20 area codes, a first index of 5 and a count of 3,
  // rows 0 to 3 give the clients 5, 6, 7 and 25. Clients stay distinct as long as the region has
  // no more area codes than exist.
  const areaCodeIndex = (firstAreaCodeIndex + (rowIndex % areaCodeCount)) % areaCodes.length;
  const previousClientsInArea = Math.floor(rowIndex / areaCodeCount);
  // `clientNumber` goes through all area codes in turn, so each area code repeats after
  // `areaCodes.length` clients.
  return areaCodeIndex + previousClientsInArea * areaCodes.length;
}

function createRecordList(
  name: string,
  listIndex: number,
  users: User[],
  contacts: ContactBook,
  dice: Dice,
  now: Date,
): RecordList {
  // All rows of a list share one tag, as if they came from a single import.
  const importTag = dice.guid();
  // Neighbouring lists start 5 area codes apart but cover 3 to 14, so their regions can overlap.
  const region = { firstAreaCodeIndex: listIndex * 5, areaCodeCount: dice.whole(3, 14) };
  return {
    id: dice.guid(),
    name,
    createdAt: new Date(now.getTime() - dice.whole(2, 200) * DAY_IN_MS),
    createdBy: dice.pick(users).guid,
    rows: Array.from({ length: dice.whole(120, 900) }, (_, rowIndex) => {
      const row = createRow(findClientIndex(rowIndex, region), contacts, dice, importTag);
      // Rows 0 and 1 get fixed notes with several entries, a link and a code. Other rows keep the
      // notes that `createRow` rolled.
      return { ...row, notes: notesOfFirstTwoRows[rowIndex] ?? row.notes };
    }),
  };
}

/**
 * Keeps the order of the items. If two had the same id, the later one would replace the earlier
 * one.
 */
const byId = <T extends { id: string }>(items: T[]): Map<string, T> =>
  new Map(items.map((item) => [item.id, item]));

export function createDialer(
  count: number,
  users: User[],
  contacts: ContactBook,
  dice: Dice,
  now: Date,
): Dialer {
  // Anyone whose role isn't the default agent role counts here, including members with custom
  // roles. At least one is needed, or `dice.pick` throws.
  const managers = users.filter(({ roleId }) => roleId !== 'TenantAgent');
  const agents = users.filter(({ isDeleted }) => !isDeleted);
  // Created once for all campaigns, so the same disposition has the same guid in each campaign and
  // in the returned dialer.
  const agentDispositions = agentDispositionNames.map((name) => ({ guid: dice.guid(), name }));
  const lists = listNames.map((name, listIndex) =>
    createRecordList(name, listIndex, managers, contacts, dice, now),
  );
  const createCampaign = (index: number): Campaign => {
    const plan = campaignPlans[index % campaignPlans.length];
    if (!plan) throw new Error('There is no campaign to copy');
    const [name, campaignMode, state, description] = plan;
    // Counts how often the plans have been used up. With ten plans, index 12 is in round 1 and
    // becomes "Water heater recall 2", which keeps the names unique.
    const round = Math.floor(index / campaignPlans.length);
    const isDraft = state === 'Draft' || state === 'Incomplete';
    const created = new Date(now.getTime() - dice.whole(8, 120) * DAY_IN_MS).toISOString();
    const list = lists[index % lists.length];
    // `??` keeps a count of 0, so a campaign can offer no agent dispositions at all. `||` would
    // turn that into 7.
    const offeredDispositions = agentDispositions.slice(
      0,
      dispositionCounts[name] ?? USUAL_DISPOSITION_COUNT,
    );
    // Drafts and incomplete campaigns have no dialer settings, business numbers or record lists
    // yet.
    const settings = isDraft ? undefined : createDialerSettings(campaignMode, offeredDispositions);
    // Keeps only the first two assignments. The array was newly built for this campaign, so the
    // shared list of dispositions is untouched. The check uses the plan's name, so numbered
    // repeats are cut as well.
    if (name === OUTDATED_CAMPAIGN) settings?.systemDispositionAssignments?.splice(2);
    // Only campaigns that have run carry the list name and the session count of a run.
    const hasRun = ['Running', 'Paused', 'Completed', 'Expired'].includes(state);
    return {
      campaignId: dice.guid(),
      uniqueName: round > 0 ? `${name} ${round + 1}` : name,
      campaignMode,
      state,
      createdBy: { userGuid: dice.pick(managers).guid },
      created,
      updated: created,
      generalSettings: {
        description,
        localPresence: index % 3 === 0,
        businessNumbers: isDraft ? [] : [{ number: '+15125550177' }, { number: '+12145550118' }],
        agents: agents
          .filter((_, agentIndex) => {
            // The first two agents are in every campaign, the others in every sixth one. Campaign
            // 3 gets the agents 0, 1, 3, 9, 15 and so on, up to 12 in total.
            const isInEveryCampaign = agentIndex < 2;
            return isInEveryCampaign || agentIndex % 6 === index % 6;
          })
          .slice(0, 12)
          .map(({ guid }) => ({ userGuid: guid })),
        businessHours: { timezone: 'America/Chicago', weekSchedule: structuredClone(week) },
      },
      ...(settings && { dialerSettings: settings }),
      recordLists: list && !isDraft ? [list.id] : [],
      ...(list &&
        hasRun && { recordListNameOnRun: list.name, sessionsCountOnRun: list.rows.length }),
    };
  };
  const campaigns = Array.from({ length: count }, (_, index) => createCampaign(index));
  // The campaigns were archived 30, 70 and 110 days ago.
  const archived = ['Winter furnace check', 'Holiday greetings', 'Old filter subscription'].map(
    (name, index): ArchivedCampaign => ({
      id: dice.guid(),
      name,
      dialingMode: index === 1 ? 'Predictive' : 'Preview',
      whenArchived: new Date(now.getTime() - (30 + index * 40) * DAY_IN_MS).toISOString(),
    }),
  );
  // The 12 only selects a region: it starts at area code index 60, wrapped to the number of area
  // codes.
  const doNotCall = createRecordList('Do not call', 12, managers, contacts, dice, now);
  return {
    campaigns: new Map(campaigns.map((campaign) => [campaign.campaignId, campaign])),
    archived: byId(archived),
    agentDispositions,
    recordLists: byId(lists),
    doNotCallLists: byId([doNotCall]),
    campaignDoNotCall: new Map(),
    nationalCheck: { mode: 'Enabled', updatedAt: new Date(now.getTime() - 40 * DAY_IN_MS) },
  };
}
