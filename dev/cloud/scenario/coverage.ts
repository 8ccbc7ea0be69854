import { type LocalPresenceCoverage, type RecordList } from './campaigns.ts';

/**
 * Groups of area codes that serve the same region. A business number with one of these area codes
 * covers the whole group.
 */
const overlays = [
  ['512', '737'],
  ['214', '469', '972', '945'],
  ['713', '281', '832', '346'],
  ['210', '726'],
  ['817', '682'],
];

/** "+15125550100" has the area code 512. */
export const areaCodeOf = (number: string): string => number.replace(/\D/g, '').slice(-10, -7);

/** Counts the list's phone numbers per area code. */
export function countAreaCodes({ rows }: RecordList): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const code of rows.flatMap(({ phones }) => phones.map(areaCodeOf))) {
    counts[code] = (counts[code] ?? 0) + 1;
  }
  return counts;
}

export const areaCodesOf = (list: RecordList): string[] => Object.keys(countAreaCodes(list));

export const isCoveredBy = (areaCode: string, number: string): boolean => {
  const own = areaCodeOf(number);
  return (
    own === areaCode || overlays.some((codes) => codes.includes(own) && codes.includes(areaCode))
  );
};

/** Calculates how many of the record list's area codes are covered by the business numbers. */
export function scoreCoverage(list: RecordList, numbers: string[]): LocalPresenceCoverage {
  const areaCodes = areaCodesOf(list);
  const covered = areaCodes.filter((code) => numbers.some((number) => isCoveredBy(code, number)));
  const percent = areaCodes.length > 0 ? (covered.length / areaCodes.length) * 100 : 0;
  return {
    coveredTotal: covered.length,
    coveredPercent: Math.round(percent * 10) / 10,
    uncoveredTotal: areaCodes.length - covered.length,
    uncoveredPercent: Math.round((100 - percent) * 10) / 10,
  };
}
