/*
 * Tests the notes on both sides of their limits, and the errors that the steps report when the
 * chosen items no longer exist. The campaigns are partial objects cast to `Campaign`, so the
 * compiler doesn't notice missing properties: if the tested code starts to read another one, add
 * it here.
 */
import type { Campaign } from '@data/campaigns/campaign.model';
import { campaignEditorSteps, getStepMarks } from '../state/campaign-editor-steps.model';
import { findStepNote } from './step-notes.model';

const campaignWith = (mode: Campaign['mode'], fixedDialingRate?: number, localPresence = false) =>
  ({
    mode,
    generalSettings: { localPresence },
    dialerSettings: { predictiveDialingSettings: { fixedDialingRate } },
  }) as Campaign;
/**
 * With 4 agents and incomplete coverage, these counts are enough to trigger the agents and
 * coverage notes. The cases that expect no note thus depend on the mode, the settings or the one
 * count they override.
 */
const resolved = { numbers: 2, agents: 4, lists: 1, isCoverageIncomplete: true };

// The second column is the step type: 0 is the general step, 1 the dialer and 2 the agents. The
// last column is a pattern for the note, or null if there must be none.
it.each([
  ['local presence that is off', 0, campaignWith('Preview'), resolved, /^Enable/],
  ['local presence without numbers', 0, campaignWith('Preview'), { ...resolved, numbers: 0 }, null],
  [
    'missed clients without numbers',
    0,
    campaignWith('Preview', 1, true),
    { ...resolved, numbers: 0 },
    null,
  ],
  ['numbers that miss clients', 0, campaignWith('Preview', 1, true), resolved, /less effective/],
  ['many calls per agent', 1, campaignWith('Predictive', 5), resolved, /exceed 4/],
  ['four calls per agent', 1, campaignWith('Predictive', 4), resolved, null],
  ['calls per agent that the dialer decides', 1, campaignWith('Predictive'), resolved, null],
  ['many calls per agent in another mode', 1, campaignWith('Progressive', 5), resolved, null],
  ['few agents', 2, campaignWith('Predictive'), resolved, /fewer than 5/],
  ['enough agents', 2, campaignWith('Predictive'), { ...resolved, agents: 5 }, null],
  ['no agents yet', 2, campaignWith('Predictive'), { ...resolved, agents: 0 }, null],
] as const)('warns only about risky settings: %s', (_, step, campaign, counts, expected) => {
  const note = findStepNote(step, campaign, counts);
  if (expected) expect(note).toMatch(expected);
  else expect(note).toBeNull();
});

it('reports an error if none of the chosen numbers, agents or lists exists any more', () => {
  const campaign = {
    state: 'Ready',
    agents: ['left'],
    recordLists: ['deleted'],
    generalSettings: { businessNumbers: ['given up'] },
  } as Partial<Campaign> as Campaign;
  const errorsFor = (count: number) => {
    const chosen = { numbers: count, agents: count, lists: count };
    // `flatMap` drops the empty arrays of steps without an error, which leaves the messages in the
    // order of the steps.
    return campaignEditorSteps.flatMap((step) => getStepMarks(step, campaign, chosen).error ?? []);
  };
  // The campaign contains the same ids in both calls, so the errors must result from the counts
  // and not from the length of its arrays.
  expect(errorsFor(1)).toEqual([]);
  expect(errorsFor(0)).toEqual([
    'Select at least one business number',
    'Select at least one agent',
    'Select or create a new record list',
  ]);
});
