import { toCsv } from '../http/csv.ts';
import { type CloudAnswer } from '../http/router.ts';
import { type RecordList } from '../scenario/campaigns.ts';
import { areaCodesOf, isCoveredBy } from '../scenario/coverage.ts';

/** Returns a CSV file with the record list's area codes that no business number covers. */
export function createAreaCodesFile(
  campaignName: string,
  list: RecordList | undefined,
  numbers: string[],
): CloudAnswer {
  const areaCodes = list ? areaCodesOf(list) : [];
  const uncoveredAreaCodes = areaCodes.filter(
    (areaCode) => !numbers.some((number) => isCoveredBy(areaCode, number)),
  );
  return {
    status: 200,
    headers: {
      'content-type': 'text/csv',
      'content-disposition': `attachment; filename="${campaignName} - area codes.csv"`,
    },
    body: toCsv([['Area code'], ...uncoveredAreaCodes.map((areaCode) => [areaCode])]),
  };
}
