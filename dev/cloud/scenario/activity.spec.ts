/*
 * Checks that simulated calls keep producing events when the only users left are those already on
 * calls.
 */
import { expect, it, vi } from 'vitest';
import { Activity } from './activity.ts';
import { createScenario } from './scenarios.ts';

it('keeps simulating calls while every agent is busy', () => {
  // Must come before `setPace`, which would otherwise start a real interval.
  vi.useFakeTimers();
  const scenario = createScenario('company');
  const atWork = new Set(
    scenario.journal.liveCalls().flatMap(({ agents }) => agents.map(({ guid }) => guid)),
  );
  for (const [guid, user] of scenario.users) {
    scenario.users.set(guid, { ...user, isDeleted: !atWork.has(guid) });
  }
  const events = vi.fn();
  scenario.events.on('communication', events);
  new Activity(scenario).setPace(100);
  // 20 seconds at 100 events per second are 2000 ticks, which leaves ample room for ticks that
  // emit nothing.
  vi.advanceTimersByTime(20_000);
  expect(events.mock.calls.length).toBeGreaterThan(500);
});
