/*
 * Tests the conversion of campaigns from and to the backend's format, mostly with one record that
 * goes through the mapper in one or both directions. The last tests cover the disposition rules
 * that the mapper relies on: unknown system ids are rejected, and missing retry values are filled
 * in from the campaign's defaults.
 */
import { resolveDispositionResult } from '../dispositions/disposition-assignments.model';
import { mapCampaignFromApi, mapCampaignToApi } from './campaign-mapper.model';
import type { CampaignApiRecord } from './campaign.model';

/**
 * Contains deliberate gaps and oddities: no business hours, no record lists, an `end` that is not
 * a date, and a limit of one attempt, which is too low for a retry after an agent disposition.
 */
const record: CampaignApiRecord = {
  campaignId: 'c1',
  uniqueName: 'Spring',
  campaignMode: 'Preview',
  state: 'Ready',
  created: '2026-03-01T08:00:00Z',
  updated: '2026-03-02T08:00:00Z',
  createdBy: { userGuid: 'ann' },
  updatedBy: { userGuid: 'bob' },
  generalSettings: {
    localPresence: true,
    start: '2026-03-10T08:00:00Z',
    end: 'soon',
    businessNumbers: [{ number: '+15550100000' }],
    agents: [{ userGuid: 'ann' }],
  },
  dialerSettings: {
    previewDialingSettings: { maxAttemptsPerRecord: 1, defaultRetryPeriodSecs: 1800 },
    agentDispositionAssignments: [
      { dispositionGuid: 'sold', dispositionResult: { resultCode: 'Retry' } },
    ],
    systemDispositionAssignments: [
      { dispositionId: 13, dispositionResult: { resultCode: 'Final' } },
    ],
  },
};

it('a campaign from the API gets one map of assignments, and the default week if it has none', () => {
  const campaign = mapCampaignFromApi(record, 'America/New_York');
  expect(campaign).toMatchObject({
    id: 'c1',
    name: 'Spring',
    mode: 'Preview',
    agents: ['ann'],
    createdBy: 'ann',
    updatedBy: 'bob',
    recordLists: [],
  });
  expect(campaign.generalSettings.businessNumbers).toEqual(['+15550100000']);
  expect(campaign.generalSettings.businessHours.timezone).toBe('America/New_York');
  // The week starts with Sunday, so the first and last entries are the closed weekend.
  expect(campaign.generalSettings.businessHours.weekSchedule.map((day) => day.isEnabled)).toEqual([
    false,
    true,
    true,
    true,
    true,
    true,
    false,
  ]);
  // The agent list uses guids and the system list uses numbers. Both end up as keys of the same
  // object.
  expect(campaign.dialerSettings.dispositionAssignments).toEqual({
    13: { resultCode: 'Final' },
    sold: { resultCode: 'Retry' },
  });
});

it('a draft without a dialing mode gets the mode "Preview", also when it is saved', () => {
  const campaign = mapCampaignFromApi({ ...record, campaignMode: null }, 'UTC');
  expect(campaign.mode).toBe('Preview');
  expect(mapCampaignToApi(campaign).campaignMode).toBe('Preview');
});

it('a saved campaign contains complete retry policies', () => {
  // Silences the expected warning and records it for the check below.
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // The mapper sets the omitted fields to `undefined`. Converting to JSON and back drops them, so
  // the checks see the body as it would be sent.
  const body = JSON.parse(JSON.stringify(mapCampaignToApi(mapCampaignFromApi(record, 'UTC'))));
  // The one warning is about `end`. A second one would mean, for example, that no dialing settings
  // were found for the mode.
  expect(warn).toHaveBeenCalledOnce();
  expect(body).toMatchObject({
    campaignId: 'c1',
    uniqueName: 'Spring',
    createdBy: { userGuid: 'ann' },
    generalSettings: {
      start: '2026-03-10T08:00:00Z',
      businessNumbers: [{ number: '+15550100000' }],
      agents: [{ userGuid: 'ann' }],
    },
  });
  expect(body).not.toHaveProperty('updated');
  expect(body).not.toHaveProperty('updatedBy');
  expect(body.generalSettings).not.toHaveProperty('end');
  // "Final" allows no retry, so the policy is filled in with one attempt and a period of 0.
  expect(body.dialerSettings.systemDispositionAssignments).toEqual([
    {
      dispositionId: 13,
      dispositionResult: {
        resultCode: 'Final',
        customRetryConfig: { maxAttemptsPerRecord: 1, retryPeriodSec: 0 },
      },
    },
  ]);
  // The campaign's limit of 1 is raised to 2 here, because a retry needs a second attempt. The
  // period of 1800 seconds comes from the campaign's default.
  expect(body.dialerSettings.agentDispositionAssignments).toEqual([
    {
      dispositionGuid: 'sold',
      dispositionResult: {
        resultCode: 'Retry',
        customRetryConfig: { maxAttemptsPerRecord: 2, retryPeriodSec: 1800 },
      },
    },
  ]);
});

it('throws an error for an unknown system disposition', () => {
  const dialerSettings: CampaignApiRecord['dialerSettings'] = {
    systemDispositionAssignments: [
      { dispositionId: 25, dispositionResult: { resultCode: 'Final' } },
    ],
  };
  expect(() => mapCampaignFromApi({ ...record, dialerSettings }, 'UTC')).toThrow(
    'unknown system disposition id: "25"',
  );
});

// Each case lists the type of disposition, the campaign's defaults and the expected attempts. A
// limit of 1 stays 1 for a system disposition but becomes 2 for an agent disposition; 5 stays 5,
// and no limit gives 2.
it.each([
  [
    'a retry after a system disposition uses the single attempt of the campaign',
    'system',
    { maxAttempts: 1 },
    1,
  ],
  ['a retry after an agent disposition gets a second attempt', 'agent', { maxAttempts: 1 }, 2],
  [
    'a retry after an agent disposition uses the attempts of the campaign',
    'agent',
    { maxAttempts: 5 },
    5,
  ],
  ['without a limit there are two attempts', 'system', {}, 2],
] as const)('%s', (_, type, defaults, maxAttemptsPerRecord) => {
  const custom = { resultCode: 'RetryCustom', customRetryConfig: { retryPeriodSec: 60 } } as const;
  const result = (assignment: Parameters<typeof resolveDispositionResult>[0]) =>
    resolveDispositionResult(assignment, type, defaults).customRetryConfig;
  // None of the cases has a default period, hence the 0.
  expect(result({ resultCode: 'Retry' })).toEqual({ maxAttemptsPerRecord, retryPeriodSec: 0 });
  // A custom retry brings its own period of 60 seconds but no attempts, so these follow the same
  // rule as for "Retry".
  expect(result(custom)).toEqual({ maxAttemptsPerRecord, retryPeriodSec: 60 });
  // A custom retry without a period is an error and doesn't fall back to 0.
  expect(() => result({ resultCode: 'RetryCustom' })).toThrow('should have a retry period');
});
