/*
 * Turns a report definition into the profile that the reports use. Filters, groups and breakdowns
 * are reshaped one by one, but columns depend on each other: they share one set of taken aliases,
 * which grows as entries are expanded. The order of groups, definitions and entries therefore
 * decides which column keeps its plain alias and which gets a number.
 */
import { unique } from '@core/utils/array-utils.model';
import { objectEntries } from '@core/utils/object-utils.model';
import type {
  ReportBreakdowns,
  ReportColumn,
  ReportColumnGroup,
  ReportFilter,
  ReportProfile,
} from '../report-profile.model';
import { listCatalogEntries, type ReportCatalogs } from './column-sources.model';
import { createEntryColumn, listAliases } from './expand-column.model';
import type {
  ReportColumnDefinition,
  ReportColumnGroupDefinition,
  ReportProfileDefinition,
} from './profile-definition.model';

/**
 * The settings of these filters go into an `options` field; those of other filters are placed next
 * to the `id`.
 */
const filtersWithOptionsField = ['date', 'effective-duration', 'service-level', 'workgroups'];

function mapFilters(filters: ReportProfileDefinition['filters']): ReportFilter[] {
  // A filter that is set to a falsy value is left out. One set to `true` passes and becomes just
  // its `id`.
  const visibleFilters = objectEntries(filters).filter(([, settings]) => !!settings);
  return visibleFilters.map(([id, settings]) => {
    if (typeof settings !== 'object') return { id } as ReportFilter;
    const hasOptionsField = filtersWithOptionsField.includes(id);
    if (!hasOptionsField) return { ...settings, id } as ReportFilter;
    const { resettable } = settings as { resettable?: boolean };
    return { id, resettable, options: settings } as ReportFilter;
  });
}

const mapGroup = ({
  columns,
  multiSelectDisabled = false,
  ...group
}: ReportColumnGroupDefinition): ReportColumnGroup => ({ ...group, multiSelectDisabled, columns });

/**
 * For example, the combinations `{ a: ['x', 'y'], b: ['x'] }` give the primary breakdowns `a` and
 * `b`, and the secondary ones `x` and `y`.
 */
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
  const definitions = groups.flatMap((group) => group.columns);
  const fixedColumns = definitions.filter(({ resolve }) => !resolve);
  // Collected from all groups before anything is expanded, so that an entry's column also avoids
  // the alias of a fixed column that comes after it. Columns hidden by a permission reserve their
  // aliases too.
  const takenAliases = new Set(fixedColumns.flatMap(({ request }) => listAliases(request)));
  const isPermitted = ({ permission }: ReportColumnDefinition) =>
    !permission || (permission === 'only-superadmin' && catalogs.managerRole === 'SuperAdmin');

  const columns: ReportColumn[] = [];
  for (const group of groups) {
    for (const definition of group.columns.filter(isPermitted)) {
      const groupColumns = definition.resolve
        ? createEntryColumns(definition, definition.resolve, catalogs, takenAliases)
        : [definition];
      columns.push(...groupColumns.map((column) => addGroup(column, group)));
    }
  }
  return columns;
}

/** Creates a column for each disposition or status. Adds the columns' aliases to `takenAliases`. */
function createEntryColumns(
  definition: ReportColumnDefinition,
  source: NonNullable<ReportColumnDefinition['resolve']>,
  catalogs: ReportCatalogs,
  takenAliases: Set<string>,
): ReportColumnDefinition[] {
  const columns: ReportColumnDefinition[] = [];
  for (const entry of listCatalogEntries(source, catalogs)) {
    const column = createEntryColumn(definition, entry, takenAliases);
    // The entry's id is neither a GUID nor digits, so it is skipped and the other entries still
    // get their columns.
    if (!column) continue;
    // Later entries, including those of other definitions and groups, must see these aliases.
    for (const alias of listAliases(column.request)) takenAliases.add(alias);
    columns.push(column);
  }
  return columns;
}

/**
 * `disabled` is set last, so it replaces the definition's own value, even with `undefined` outside
 * table groups.
 */
const addGroup = (
  column: ReportColumnDefinition,
  group: ReportColumnGroupDefinition,
): ReportColumn => ({
  ...column,
  groupId: group.id,
  groupType: group.type,
  ordering: column.request.orderBy ?? [],
  disabled: group.type === 'table' ? column.primary : undefined,
});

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
