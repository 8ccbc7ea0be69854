/*
 * Tests how series get their colours and how the hidden flag of charts is toggled, including the
 * wrap of the palette and repeated indexes.
 */
import { ThemeColor } from '@ui-kit/theme/theme-constants.model';
import { colorSeries, toggleChartHidden } from './chart-data.model';

it('series without a colour get the next colour of the palette, which repeats', () => {
  const keys = Array.from({ length: 14 }, (_, index) => `series ${index}`);
  const colors = colorSeries(keys, {
    'series 0': { color: 'red' },
    'series 1': { border: 'blue' },
  });
  expect(colors.get('series 0')).toEqual({ color: 'red', border: undefined });
  expect(colors.get('series 1')).toEqual({ color: ThemeColor.SECONDARY_100, border: 'blue' });
  // Series 0 uses up no palette colour, so series 13 takes index 12, which wraps to 0 in a palette
  // of 12.
  expect(colors.get('series 13')?.color).toBe(ThemeColor.SECONDARY_100);
});

it('toggles whether charts are hidden, including charts without a descriptor', () => {
  const hidden = toggleChartHidden({ charts: [{ label: 'Sales' }] }, [0, 2]);
  // Index 1 is a gap in the array, which `toEqual` treats as undefined.
  expect(hidden.charts).toEqual([{ label: 'Sales', hidden: true }, undefined, { hidden: true }]);
  expect(toggleChartHidden(hidden, [0, 2, 2]).charts?.[0]).toEqual({
    label: 'Sales',
    hidden: false,
  });
  // The repeated index toggles twice: first to true, then back to false.
  expect(toggleChartHidden(undefined, [0, 0]).charts).toEqual([{ hidden: false }]);
});
