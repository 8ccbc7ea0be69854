import { type LocalPresenceCoverage, type RecordList } from './campaigns.ts';

/** Overlapping area codes: a number of one covers the others. */
const overlays = [
  ['512', '737'],
  ['214', '469', '972', '945'],
  ['713', '281', '832', '346'],
  ['210', '726'],
  ['817', '682'],
];

/** "+15125550100" has the area code 512. */
export const areaCodeOf = (number: string): string => number.replace(/\D/g, '').slice(-10, -7);

/** How many of the list's numbers each area code has. */
export function countAreaCodes({ rows }: RecordList): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const code of rows.flatMap(({ phones }) => phones.map(areaCodeOf))) {
    counts[code] = (counts[code] ?? 0) + 1;
  }
  return counts;
}

export const areaCodesOf = (list: RecordList): string[] => Object.keys(countAreaCodes(list));

export const isServedBy = (areaCode: string, number: string): boolean => {
  const own = areaCodeOf(number);
  return (
    own === areaCode || overlays.some((codes) => codes.includes(own) && codes.includes(areaCode))
  );
};

/** How many of the list's area codes the numbers serve. */
export function scoreCoverage(list: RecordList, numbers: string[]): LocalPresenceCoverage {
  const areaCodes = areaCodesOf(list);
  const covered = areaCodes.filter((code) => numbers.some((number) => isServedBy(code, number)));
  const percent = areaCodes.length > 0 ? (covered.length / areaCodes.length) * 100 : 0;
  return {
    coveredTotal: covered.length,
    coveredPercent: Math.round(percent * 10) / 10,
    uncoveredTotal: areaCodes.length - covered.length,
    uncoveredPercent: Math.round((100 - percent) * 10) / 10,
  };
}
