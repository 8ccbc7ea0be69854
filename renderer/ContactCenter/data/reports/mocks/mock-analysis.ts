import { randomItem } from '@core/utils/array-utils.model';
import { getRandomInt } from '@core/utils/number-utils.model';
import { DateTime } from 'luxon';
import { EMPTY_GUID } from '../../interactions/request.model';
import { isTimeColumn, type ReportColumn } from '../report-profile.model';
import { type AnalyticsCell, type ReportNode, TEAM_PRODUCTIVITY_ID } from '../report.model';
import type { ReportQueryParams } from '../requests/report-query-params.model';
import type { MockCompany } from './mock-call-log';

const primaryRows: Record<string, number> = { campaigns: 60, dispositions: 60, 'call-volume': 5 };
const sessionsPerEmployee = 30;

const randomDay = () => DateTime.now().minus({ days: getRandomInt(0, 1000) });

/** The maximum duration of a session, in seconds. */
const sessionLimit = 36_000;

function createSession(): AnalyticsCell {
  const duration = getRandomInt(0, sessionLimit);
  const start = randomDay();
  const truncated = randomItem(['Not', 'Head', 'Tail']);
  return [start.toISO(), start.plus({ seconds: duration }).toISO(), duration, truncated];
}

function createCell(column: ReportColumn, company: MockCompany): AnalyticsCell {
  const { type, id } = column;
  switch (type) {
    case 'employee':
      return [randomItem([EMPTY_GUID, ...company.userGuids])];
    case 'employee-session':
      return createSession();
    case 'campaign':
    case 'campaignExt':
      return [
        randomItem([...company.campaignIds, ...company.archivedCampaignIds, EMPTY_GUID]),
        'Former campaign',
      ];
    case 'queue': {
      const group = randomItem([...company.workgroups, { guid: EMPTY_GUID, name: 'Night shift' }]);
      return [group.guid, group.name];
    }
    case 'businessNumber':
      return [randomItem([...company.businessNumbers, '+12025550143'])];
    case 'weekDay':
      return [getRandomInt(0, 7)];
    case 'quarter':
    case 'weekPeriod':
      return [randomDay().toISODate()];
    case 'string':
      return [id.startsWith('hour') ? `${getRandomInt(1, 12)} PM` : randomDay().toFormat('MMMM d')];
    case 'duration':
      return createFigure(getRandomInt(0, 3600), column);
    case 'percent':
      return [getRandomInt(0, 100)];
    default:
      return createFigure(getRandomInt(0, 1000), column);
  }
}

/**
 * A column's second value is a percentage: the share of the total, or the change since the previous
 * period.
 */
function createFigure(value: number, column: ReportColumn): AnalyticsCell {
  if ((column.request?.showColumns.length ?? 0) < 2) return [value];
  return isTimeColumn(column)
    ? [value - 500, getRandomInt(-100, 100)]
    : [value, getRandomInt(0, 100)];
}

/** Returns the totals, each followed by its detail rows. */
export function generateReport(
  { profile, breakdowns, columns }: ReportQueryParams,
  company: MockCompany,
): ReportNode[] {
  const isProductivity = profile.id === TEAM_PRODUCTIVITY_ID;
  const count = isProductivity ? company.userGuids.length : primaryRows[profile.id];
  if (count === undefined) {
    throw new Error(`generateReport: unsupported profile id ${profile.id}`);
  }
  const byId = new Map(profile.reportStructure.columns.map((column) => [column.id, column]));
  const createRow = (ids: readonly string[]): Record<string, AnalyticsCell> =>
    Object.fromEntries(
      ids.flatMap((id) => {
        const column = byId.get(id);
        return column ? [[id, createCell(column, company)]] : [];
      }),
    );
  const { primary, secondary } = breakdowns ?? {};
  return Array.from({ length: count }, (_, index) => {
    const total = createRow([...(primary ? [primary] : []), ...columns]);
    const userGuid = company.userGuids[index];
    const key = isProductivity && userGuid ? [userGuid] : total[primary ?? ''];
    const primaryCell = primary && key ? { [primary]: key } : {};
    const details = Array.from(
      { length: secondary ? (isProductivity ? sessionsPerEmployee : 3) : 0 },
      () => ({ ...createRow([...(secondary ? [secondary] : []), ...columns]), ...primaryCell }),
    );
    return [{ ...total, ...primaryCell }, ...details];
  }).flat();
}
