/*
 * Checks which defaults get filled into incomplete dialer settings and which fields each dialing
 * mode locks. The completion tests build a partial campaign and compare the returned settings,
 * once by identity as well. The lock tests walk `fieldGroups` and collect labels, so the expected
 * lists also pin the order of the fields.
 */
import type { Campaign } from '@data/campaigns/campaign.model';
import {
  completeDialerSettings,
  type DialingSettings,
  fieldGroups,
  findLockReason,
} from './dialing-fields.model';

/**
 * The base is a campaign in the "Ready" state with no settings, so a test names only what matters
 * to it. The cast hides all other campaign properties, which stay undefined.
 */
const campaignWith = (changes: Partial<Campaign>) =>
  ({ mode: 'Progressive', state: 'Ready', dialerSettings: {}, ...changes }) as Campaign;

it('adds only the settings that the mode lacks', () => {
  // `autoAnswerTimeSecs` belongs to no field group, so it must stay undefined instead of getting
  // its default of 2.
  const progressiveDialingSettings = { wrapUpTimeSecs: 10, autoAnswerTimeSecs: undefined };
  const predictiveDialingSettings = { abandonRate: 7 };
  const dialerSettings = { progressiveDialingSettings, predictiveDialingSettings };
  const completed = completeDialerSettings(campaignWith({ dialerSettings }));
  expect(completed).toEqual({
    predictiveDialingSettings,
    progressiveDialingSettings: {
      autoAnswerTimeSecs: undefined,
      defaultRetryPeriodSecs: 1800,
      maxAttemptsPerRecord: 3,
      maxRingTimeSecs: 25,
      ringingAgentTimeSecs: 30,
      wrapUpTimeSecs: 10,
    },
  });
  // A complete object must come back as the same reference, not as an equal copy. The absent
  // detection flag doesn't count here, because the state isn't "Draft".
  expect(completeDialerSettings(campaignWith({ dialerSettings: completed }))).toBe(completed);
});

it.each([
  ['a new automatic campaign', { state: 'Draft' }, true],
  ['a new preview campaign', { state: 'Draft', mode: 'Preview' }, undefined],
  [
    'a new campaign that has it off',
    { state: 'Draft', dialerSettings: { answeringMachineDetection: false } },
    false,
  ],
  ['an older campaign', {}, undefined],
] as const)(
  'sets the default of the answering machine detection for %s',
  (_, changes, expected) => {
    const { answeringMachineDetection } = completeDialerSettings(campaignWith(changes));
    expect(answeringMachineDetection).toBe(expected);
  },
);

describe('locked fields', () => {
  const listLockedFields = (
    mode: Campaign['mode'],
    isInProgress: boolean,
    settings: DialingSettings = {},
  ) =>
    fieldGroups[mode]
      .flatMap(({ fields }) => fields)
      .filter((field) => findLockReason(field, { mode, isInProgress, settings }) !== null)
      .map(({ label }) => label);
  // These labels follow the order of the groups, with timing before attempts. "Ringing agent time"
  // therefore comes before them when it is locked too.
  const fieldsLockedOnStart = [
    'Wrap-up time',
    'Max ring time',
    'Default retry period',
    'Max att-s per record',
  ];

  it.each([
    ['Preview', true, {}, []],
    ['Progressive', false, {}, []],
    ['Progressive', true, {}, fieldsLockedOnStart],
    [
      'Progressive',
      true,
      { autoAnswerTimeSecs: 2 },
      ['Ringing agent time', ...fieldsLockedOnStart],
    ],
    ['Predictive', true, {}, [...fieldsLockedOnStart, 'Abandon rate']],
    ['Predictive', false, { fixedDialingRate: 5 }, ['Abandon rate']],
  ] as const)('%s, started: %s, %o', (mode, isInProgress, settings, expected) => {
    expect(listLockedFields(mode, isInProgress, settings)).toEqual(expected);
  });
});
