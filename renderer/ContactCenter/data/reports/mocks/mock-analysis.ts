/*
 * Generates random analytics rows in the flat order that `mapReportNode` groups. `generateReport`
 * derives the number of totals from the profile and chooses the columns, `createGroup` makes a
 * total with its details, and `createRow` fills a row through `createCell`, which picks values by
 * column type. The breakdown cells tie the rows together: details repeat the primary value of
 * their total, and totals have no secondary value.
 */
import { keyBy, randomItem } from '@core/utils/array-utils.model';
import { getRandomInt } from '@core/utils/number-utils.model';
import { isDefined } from '@core/utils/value-utils.model';
import { DateTime } from 'luxon';
import { EMPTY_GUID } from '../../interactions/request.model';
import { isTimeColumn, type ReportColumn } from '../report-profile.model';
import { type AnalyticsCell, type ReportNode, TEAM_PRODUCTIVITY_ID } from '../report.model';
import type { ReportQueryParams } from '../requests/report-query-params.model';
import type { MockCompany } from './mock-call-log';

/**
 * Looked up by profile id. Team productivity is absent because its count is the number of users.
 * Another id that is missing here makes `generateReport` throw.
 */
const totalCounts: Record<string, number> = { campaigns: 60, dispositions: 60, 'call-volume': 5 };
const detailsPerTotal = 3;
const sessionsPerEmployee = 30;

const randomDay = () => DateTime.now().minus({ days: getRandomInt(0, 1000) });

const maxSessionSeconds = 36_000;

/**
 * The end is computed from the start and the duration so that the three agree: 5400 seconds from
 * 08:00 gives 09:30.
 */
function createSession(): AnalyticsCell {
  const durationSeconds = getRandomInt(0, maxSessionSeconds);
  const start = randomDay();
  const end = start.plus({ seconds: durationSeconds });
  const truncatedPart = randomItem(['Not', 'Head', 'Tail']);
  return [start.toISO(), end.toISO(), durationSeconds, truncatedPart];
}

function createCell(column: ReportColumn, company: MockCompany): AnalyticsCell {
  const { type, id } = column;
  switch (type) {
    case 'employee':
      // `EMPTY_GUID` also keeps the list from being empty when the company has no users.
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
      // Guid and name come from the same item, so they belong together.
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
      return createNumberCell(getRandomInt(0, 3600), column);
    case 'percent':
      return [getRandomInt(0, 100)];
    default:
      return createNumberCell(getRandomInt(0, 1000), column);
  }
}

/**
 * The number of requested `showColumns` decides the shape. With fewer than two, or without a
 * request, the cell has one value. Otherwise a second value follows.
 */
function createNumberCell(value: number, column: ReportColumn): AnalyticsCell {
  const valueCount = column.request?.showColumns.length ?? 0;
  if (valueCount < 2) return [value];
  if (isTimeColumn(column)) {
    const previousValue = 500;
    const changeInPercent = getRandomInt(-100, 100);
    // The first value is a difference and can be negative: 700 gives 200, and 300 gives -200.
    return [value - previousValue, changeInPercent];
  }
  const percentOfTotal = getRandomInt(0, 100);
  return [value, percentOfTotal];
}

const createRow = (
  columns: readonly ReportColumn[],
  company: MockCompany,
): Record<string, AnalyticsCell> =>
  Object.fromEntries(columns.map((column) => [column.id, createCell(column, company)]));

/** Returns the totals, each followed by its detail rows. */
export function generateReport(
  { profile, breakdowns, columns }: ReportQueryParams,
  company: MockCompany,
): ReportNode[] {
  const hasTotalPerEmployee = profile.id === TEAM_PRODUCTIVITY_ID;
  const totalCount = hasTotalPerEmployee ? company.userGuids.length : totalCounts[profile.id];
  if (totalCount === undefined) {
    throw new Error(`generateReport: unsupported profile id ${profile.id}`);
  }
  const { primary = '', secondary = '' } = breakdowns ?? {};
  const columnsById = keyBy(profile.reportStructure.columns, ({ id }) => id);
  // Ids without a column in the profile are dropped, which also covers a breakdown that isn't set.
  const findColumns = (ids: readonly string[]) =>
    ids.map((id) => columnsById.get(id)).filter(isDefined);
  const totalColumns = findColumns([primary, ...columns]);
  const detailColumns = findColumns([secondary, ...columns]);
  const detailCount = hasTotalPerEmployee ? sessionsPerEmployee : detailsPerTotal;

  const createGroup = (employeeGuid: string | undefined): ReportNode[] => {
    const total = createRow(totalColumns, company);
    // Replaces the random employee, so that each user gets exactly one total.
    if (primary && employeeGuid) total[primary] = [employeeGuid];
    if (!secondary) return [total];
    const details = Array.from({ length: detailCount }, () => ({
      ...createRow(detailColumns, company),
      [primary]: total[primary],
    }));
    return [total, ...details];
  };
  // `campaigns` with two breakdowns gives 60 × (1 + 3) = 240 rows. Team productivity with two
  // users gives 2 × (1 + 30) = 62.
  return Array.from({ length: totalCount }, (_, index) =>
    createGroup(hasTotalPerEmployee ? company.userGuids[index] : undefined),
  ).flat();
}
