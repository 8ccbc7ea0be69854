/*
 * Checks where `stackBars` puts the segments of one 400 px bar, in which each value forms its own
 * series and is reduced to `[start, end, label]`.
 */
import { stackBars } from './stacked-bars.model';

const toChart = (...values: number[]) =>
  new Map([['Ann', values.map((value, index) => ({ group: `${index}`, value }))]]);
const draw = (values: number[], options: Omit<Parameters<typeof stackBars>[1], 'length'>) =>
  stackBars(toChart(...values), { length: 400, ...options }).map(({ segments }) => {
    const [segment] = segments;
    return segment && [segment.start, segment.start + segment.length, segment.label?.text];
  });

it('stacks values upwards, and leaves no gap for a segment that is too thin to be visible', () => {
  // At 4 px per unit, the 1 ends at 204 px, and 204 - 200 - 8 is negative, so it is dropped. The
  // 25 then starts from 200 and gets 96 px instead of 92.
  const options = { direction: 'up', maxValue: 100 } as const;
  expect(draw([50, 1, 0, 25], options)).toEqual([
    [4, 196, '50'],
    undefined,
    undefined,
    [204, 300, '25'],
  ]);
});

it('omits the label of a segment that is too short for it', () => {
  expect(draw([5, 12345], { direction: 'up', maxValue: 50_000 })).toEqual([
    undefined,
    [4, expect.closeTo(94.8), '12345'],
  ]);
  // 4500 is 36 px, or 28 px without the gap, but its four digits need 31.2 + 12 px.
  expect(draw([4500, 45_500], { direction: 'up', maxValue: 50_000 })[0]).toEqual([
    4,
    32,
    undefined,
  ]);
});

it('shows each value as a percentage of the total, with a gap after the last segment', () => {
  expect(draw([1, 1, 1], { direction: 'right' })).toEqual([
    [8, expect.closeTo(400 / 3), '33.33%'],
    [expect.closeTo(400 / 3 + 8), expect.closeTo(800 / 3), '33.33%'],
    [expect.closeTo(800 / 3 + 8), expect.closeTo(392), '33.33%'],
  ]);
  expect(draw([0, 0], { direction: 'right' })).toEqual([undefined, undefined]);
});
