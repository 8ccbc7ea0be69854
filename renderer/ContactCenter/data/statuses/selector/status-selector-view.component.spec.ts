/*
 * Checks the timer of the status button against a fixed clock, above all around the end of a
 * wrap-up. Inputs are changed in steps and the rendered text is read after each one. The tests of
 * a countdown depend on earlier steps, because whether the timer is hidden depends on the previous
 * inputs.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { fake } from '@core/testing/fake';
import type { MainStatus } from '../main-status.model';
import { MainStatusesQuery } from '../main-statuses.query';
import { StatusSelectorViewComponent } from './status-selector-view.component';

const createStatus = (id: string, systemPresence: MainStatus['systemPresence']): MainStatus => ({
  id,
  name: id,
  systemPresence,
  selectable: 'selectable',
  isSystem: true,
  isDeleted: false,
});
const list = [createStatus('Available', 'available'), createStatus('Wrap Up', 'wrapUp')];

/**
 * `set` assigns the inputs given in one call and then moves the clock by 100 ms, so that rendering
 * and the timer can catch up. These small steps add up but stay well below a second. `readTimer`
 * returns null when the timer element is absent, which differs from an empty text.
 */
function setUp() {
  TestBed.configureTestingModule({
    providers: [
      fake(AnalyticsService, { sendEvent: () => undefined }),
      { provide: MainStatusesQuery, useValue: { selectSignal: () => signal(undefined) } },
    ],
  });
  const fixture = TestBed.createComponent(StatusSelectorViewComponent);
  const element: HTMLElement = fixture.nativeElement;
  return {
    set: async (changed: Record<string, unknown>) => {
      for (const [name, value] of Object.entries(changed)) {
        fixture.componentRef.setInput(name, value);
      }
      await vi.advanceTimersByTimeAsync(100);
    },
    readTimer: () => element.querySelector('.timer')?.textContent ?? null,
  };
}

// With the clock at 10:00:00, a start time of 09:50:00 must read as 10:00.
beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-01T10:00:00Z') });
});
afterEach(() => void vi.useRealTimers());

it('counts down the wrap-up, and then shows no time until the status changes', async () => {
  const { set, readTimer } = setUp();
  const time = '2026-03-01T09:50:00Z';
  await set({ list, activeId: 'Available', time });
  expect(readTimer()).toBe('10:00');

  // The wrap-up ends at 10:01:00. After 20 more seconds, just under 40 remain, which is shown as
  // 00:40.
  await set({ activeId: 'Wrap Up', untilTime: '2026-03-01T10:01:00Z' });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(readTimer()).toBe('00:40');
  await set({ untilTime: null });
  expect(readTimer()).toBeNull();
  // A new start time alone must not bring the timer back, because the active id is still the
  // wrap-up.
  await set({ time: '2026-03-01T10:00:10Z' });
  expect(readTimer()).toBeNull();
  // The changed id shows the timer again. It is now about 10:00:20 and the status began at
  // 10:00:10, hence 00:10.
  await set({ activeId: 'Available' });
  expect(readTimer()).toBe('00:10');
});

it('shows the time in the new status when the wrap-up ends with a change of the status', async () => {
  const { set, readTimer } = setUp();
  const untilTime = '2026-03-01T10:00:05Z';
  await set({ list, activeId: 'Wrap Up', time: '2026-03-01T09:00:00Z', untilTime });
  expect(readTimer()).toBe('00:05');
  // The end time disappears in the same step as the id changes. The change of id wins, so the
  // timer restarts at zero instead of being hidden.
  await set({ activeId: 'Available', time: '2026-03-01T10:00:00Z', untilTime: null });
  expect(readTimer()).toBe('00:00');
});
