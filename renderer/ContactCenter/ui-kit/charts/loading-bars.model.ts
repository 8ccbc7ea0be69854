import { ThemeColor } from '@ui-kit/theme/theme-constants.model';
import type { ChartBoardData, StackedChartData } from './chart-data.model';

const shares = [
  [38, 20, 12],
  [24, 30, 26],
  [46, 18, 8],
  [20, 22, 40],
];

/** Invented values. Their bars are shown as a placeholder while the real values are loading. */
export const loadingBars: ChartBoardData<StackedChartData> = {
  self: [
    new Map(
      shares.map((values, entity) => [
        `${entity}`,
        values.map((value, group) => ({ group: `${group}`, value })),
      ]),
    ),
  ],
  meta: {
    entity: { size: 24 },
    theme: Object.fromEntries([0, 1, 2].map((group) => [group, { color: ThemeColor.PRIMARY_120 }])),
  },
};
