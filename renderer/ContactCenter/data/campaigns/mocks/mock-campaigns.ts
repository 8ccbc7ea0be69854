/*
 * Builds campaigns out of sample data. An empty draft is the base, and partial samples are laid
 * over it, so that each resulting campaign has a different state. Agents are drawn at random from
 * the caller's users, and times come from the clock at the moment of the call, apart from one
 * fixed end time, so two calls don't return equal data.
 */
import { randomSubset } from '@core/utils/array-utils.model';
import { DateTime } from 'luxon';
import { defaultWeekSchedule } from '../campaign-rules.model';
import type { Campaign, CampaignState, DialerSettings } from '../campaign.model';

/**
 * The ids "1" to "9999". The sample campaigns share this one array, so changing it through one
 * campaign would change it in the others.
 */
const recordLists = Array.from({ length: 9999 }, (_, index) => String(index + 1));
const description =
  'Sales 100% portion of texts about campaign 0 Sales 100% portion of texts about campaign 0 ';
const filler =
  'Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor incididunt ut labore et dolore magna aliqua.';
const end = '2023-12-09T09:46:39.100Z';

const ringing = { ringingAgentTimeSecs: 30, wrapUpTimeSecs: 45, autoAnswerTimeSecs: 2 };
const dialerSettings: DialerSettings = {
  previewDialingSettings: { previewTimeSecs: 30, wrapUpTimeSecs: 45 },
  progressiveDialingSettings: ringing,
  predictiveDialingSettings: { ...ringing, abandonRate: 3, fixedDialingRate: 10 },
};

/**
 * Keeps the description and times apart from `generalSettings`, because the business hours can
 * only be added once the timezone is known.
 */
type Sample = Partial<Pick<Campaign, 'name' | 'mode' | 'created' | 'dialerSettings'>> & {
  state: CampaignState;
  settings?: { description?: string; start?: string; end?: string };
};

/** Returns one campaign for each state that the list can show. */
export function createMockCampaigns(userGuids: readonly string[], timezone: string): Campaign[] {
  const now = DateTime.utc();
  const start = now.toISO();
  const samples: Sample[] = [
    { state: 'Completed', settings: { description, start }, dialerSettings },
    { state: 'Expired', settings: { start, end } },
    { state: 'Incomplete', settings: { description, start, end } },
    { state: 'Paused' },
    { state: 'Ready', settings: { start } },
    { state: 'Running', mode: 'Predictive', settings: { description: filler, start } },
    { state: 'Scheduled', settings: { start } },
    {
      state: 'Preparing',
      name: 'Almost running campaign',
      created: start,
      settings: { description: 'almost running' },
    },
  ];
  // `settings` is split off so that it doesn't end up as a field of the campaign. The rest of the
  // sample is spread after the defaults, which lets the 'Preparing' sample replace the name and
  // creation time.
  return samples.map(({ settings, ...sample }, index) => {
    const agents = randomSubset(userGuids);
    return {
      ...createMockCampaign(`campaign-0-${index}`, timezone),
      name: 'Sales 100%',
      created: now.minus({ days: 7 }).toISO(),
      agents,
      createdBy: agents[0] ?? '',
      recordLists,
      ...sample,
      generalSettings: { ...settings, businessHours: createHours(timezone) },
    };
  });
}

/**
 * Clones the schedule, so that editing the hours of one campaign leaves the defaults and the other
 * campaigns unchanged.
 */
const createHours = (timezone: string) => ({
  timezone,
  weekSchedule: structuredClone([...defaultWeekSchedule]),
});

/** Returns a draft like the ones that the backend creates. */
export function createMockCampaign(id: string, timezone: string, createdBy = ''): Campaign {
  const created = DateTime.utc().toISO();
  return {
    id,
    name: `Campaign ${created}`,
    mode: 'Preview',
    state: 'Draft',
    agents: [],
    recordLists: [],
    created,
    createdBy,
    generalSettings: { businessHours: createHours(timezone) },
    dialerSettings: {},
  };
}
