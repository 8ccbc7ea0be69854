import { unique } from '@core/utils/array-utils.model';
import { objectEntries } from '@core/utils/object-utils.model';
import type {
  ReportBreakdowns,
  ReportColumn,
  ReportColumnGroup,
  ReportFilter,
  ReportProfile,
} from '../report-profile.model';
import { listEntries, type ReportCatalogs } from './column-sources.model';
import { expandColumn, getAlias, listWorkColumns } from './expand-column.model';
import type {
  ReportColumnDefinition,
  ReportColumnGroupDefinition,
  ReportProfileDefinition,
} from './profile-definition.model';

const filtersWithOptions = ['date', 'effective-duration', 'service-level', 'workgroups'];

function mapFilters(filters: ReportProfileDefinition['filters']): ReportFilter[] {
  const visibleFilters = objectEntries(filters).filter(([, settings]) => settings);
  return visibleFilters.map(([id, settings]) => {
    if (typeof settings !== 'object') return { id } as ReportFilter;
    const { resettable } = settings as { resettable?: boolean };
    return (
      filtersWithOptions.includes(id) ? { id, resettable, options: settings } : { ...settings, id }
    ) as ReportFilter;
  });
}

const mapGroup = ({
  columns,
  multiSelectDisabled = false,
  ...group
}: ReportColumnGroupDefinition): ReportColumnGroup => ({ ...group, multiSelectDisabled, columns });

const mapBreakdowns = ({
  combinations,
  limitsInDays = {},
  ...flags
}: NonNullable<ReportProfileDefinition['breakdowns']>): ReportBreakdowns => ({
  ...flags,
  combinations,
  limitsInDays,
  primary: Object.keys(combinations),
  secondary: unique(Object.values(combinations).flat()),
});

function mapColumns(
  groups: readonly ReportColumnGroupDefinition[],
  catalogs: ReportCatalogs,
): ReportColumn[] {
  const fixedColumns = groups.flatMap(({ columns }) => columns).filter(({ resolve }) => !resolve);
  const aliasesOf = ({ request }: ReportColumnDefinition) => listWorkColumns(request).map(getAlias);
  const takenAliases = new Set(fixedColumns.flatMap(aliasesOf));
  const isPermitted = ({ permission }: ReportColumnDefinition) =>
    !permission || (permission === 'only-superadmin' && catalogs.managerRole === 'SuperAdmin');

  const expand = (column: ReportColumnDefinition): ReportColumnDefinition[] => {
    if (!column.resolve) return [column];
    return listEntries(column.resolve, catalogs).flatMap((entry) => {
      const expanded = expandColumn(column, entry, takenAliases);
      if (!expanded) return [];
      for (const alias of aliasesOf(expanded)) takenAliases.add(alias);
      return expanded;
    });
  };
  return groups.flatMap((group) =>
    group.columns
      .filter(isPermitted)
      .flatMap(expand)
      .map((column) => ({
        ...column,
        groupId: group.id,
        groupType: group.type,
        ordering: column.request.orderBy ?? [],
        ...(group.type === 'table' && { disabled: column.primary }),
      })),
  );
}

/**
 * Creates the profile of an analysis. A column definition can expand into several columns, one for
 * each disposition or status.
 */
export function mapReportProfile(
  { filters, breakdowns, columnGroups, chartGroups = [], ...profile }: ReportProfileDefinition,
  catalogs: ReportCatalogs,
): ReportProfile {
  return {
    ...profile,
    reportStructure: {
      filters: mapFilters(filters),
      groups: columnGroups.map(mapGroup),
      breakdowns: breakdowns && mapBreakdowns(breakdowns),
      columns: mapColumns(columnGroups, catalogs),
      chartGroups,
    },
  };
}
