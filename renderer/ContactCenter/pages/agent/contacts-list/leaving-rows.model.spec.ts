/*
 * Tests how long answered rows stay in the list, using fake timers. Each letter stands for one
 * row, so a list is written as a string such as "abc", and `list` and `wait` return what is shown
 * afterwards.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import type { InteractionsTab } from '@data/interactions/interactions-tab.model';
import { Subject } from 'rxjs';
import { keepLeavingRows } from './leaving-rows.model';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setUp() {
  const lists = new Subject<{ tab: InteractionsTab; interactions: Interaction[] }>();
  const deleted = new Set<string>();
  let shown = '';
  // Deleted rows can no longer be found, which is how the operator learns to drop them.
  lists
    .pipe(keepLeavingRows((id) => (deleted.has(id) ? undefined : { id })))
    .subscribe(({ interactions }) => (shown = interactions.map(({ id }) => id).join('')));
  const list = (ids: string, tab: InteractionsTab = 'Unanswered') => {
    lists.next({ tab, interactions: [...ids].map((id) => ({ id })) });
    return shown;
  };
  const wait = (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    return shown;
  };
  return { list, wait, deleted };
}

it('lets each answered row stay for three seconds of its own', () => {
  const { list, wait } = setUp();
  list('abc');
  // The rows have no request times and tie when sorted, so the kept row stays behind the present
  // ones.
  expect(list('ac')).toBe('acb');
  wait(1);
  expect(list('a')).toBe('abc');
  // Row b left at 0 s and c at 1 s. At 2.9 s both are shown, at 3 s b goes, and at 4 s c goes.
  expect(wait(1.9)).toBe('abc');
  expect(wait(0.1)).toBe('ac');
  expect(wait(1)).toBe('a');
});

it('shows once who comes back, and nobody who was deleted', () => {
  const { list, wait, deleted } = setUp();
  list('abc');
  list('a');
  deleted.add('c');
  expect(list('ab')).toBe('ab');
  expect(wait(3)).toBe('ab');
});

it('forgets them when the user leaves the tab', () => {
  const { list, wait } = setUp();
  list('ab');
  list('a');
  expect(list('x', 'Recent')).toBe('x');
  expect(list('a')).toBe('a');
  expect(wait(3)).toBe('a');
});
