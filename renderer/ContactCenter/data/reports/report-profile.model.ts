import type { DatePeriodPresetId } from '@ui-kit/date-time/date-period-presets.model';
import type { TooltipContent, TooltipOptions } from '@ui-kit/tooltip/tooltip.model';
import {
  isAnalyticsReportProfileId,
  type ReportColumnType,
  type ReportExportType,
  type ReportFilterKey,
  type ReportGroupType,
  type ReportMode,
} from './report.model';
import type { ReportSearchType } from './report-search.model';
import type { ReportColumnOrdering } from './report-sorting.model';

/** What a report shows, and how it can be filtered and grouped. */
export type ReportProfile = {
  readonly id: string;
  readonly name: string;
  /** The path of the report in the statistics service. */
  readonly source: string;
  readonly availableModes: readonly ReportMode[];
  readonly defaultMode: ReportMode;
  readonly description?: string;
  /** The id of the hint that presents the report as new. */
  readonly onboardingId?: string;
  readonly export?: readonly ReportExportType[];
  /**
   * Determines which right the user needs for the report. The logs have no feature, and only need
   * the right to view basic reports.
   */
  readonly feature?: string;
  readonly disabled?: boolean;
  readonly reportStructure: ReportStructure;
};

export type ReportStructure = {
  readonly filters: readonly ReportFilter[];
  readonly groups: readonly ReportColumnGroup[];
  readonly breakdowns?: ReportBreakdowns;
  readonly columns: readonly ReportColumn[];
  readonly chartGroups: readonly ReportChartGroup[];
};

/** A filter with a threshold in seconds. */
type ThresholdFilter = {
  /** Whether a reset of the filters includes this filter. The default is true. */
  resettable?: boolean;
  options?: { defaultValue?: number; min?: number; max?: number };
};

type ReportFilterSettings = {
  date: {
    options?: {
      presets?: readonly (readonly DatePeriodPresetId[])[];
      defaultPreset?: DatePeriodPresetId;
    };
  };
  'effective-duration': ThresholdFilter;
  'service-level': ThresholdFilter;
  search: { acceptableProperties?: readonly ReportSearchType[] };
  directions: { hideCampaignAndInternalOptions?: boolean };
  /**
   * "message" offers only numbers that can send messages. "call" offers deleted numbers to all
   * users, the other values only to managers.
   */
  'business-number': { allowed?: 'call' | 'calls' | 'message' };
  employee: {
    hideNoEmployeeOption?: boolean;
    noEmployeeCustomDesc?: TooltipContent;
    showAnyPhoneOption?: boolean;
    anyPhoneDesc?: TooltipContent;
    showGvmOption?: boolean;
    gvmDesc?: TooltipContent;
    /** The default is "supervisor". */
    availableForRole?: 'all' | 'supervisor';
  };
  workgroups: { options?: { directCalls?: boolean } };
  results: object;
  campaigns: object;
  'agent-dispositions': object;
  'system-dispositions': object;
  'message-type': object;
  media: object;
};

type ReportFilterOf<Key extends ReportFilterKey> = {
  readonly id: Key;
  readonly resettable?: boolean;
} & Readonly<ReportFilterSettings[Key]>;
export type ReportFilter = { [Key in ReportFilterKey]: ReportFilterOf<Key> }[ReportFilterKey];

export type ReportColumnGroup = {
  readonly id: string;
  readonly name: string;
  readonly description?: string;
  readonly type: ReportGroupType;
  /** Whether the user can choose to have no breakdown. */
  readonly allowedNone?: boolean;
  /** Whether only one column of the group can be shown at a time. */
  readonly multiSelectDisabled: boolean;
  /**
   * The column definitions of the group. One definition can create several columns, for example one
   * for each status.
   */
  readonly columns: readonly Pick<ReportColumn, 'id' | 'name' | 'description' | 'breakdownType'>[];
};

export type ReportColumn = {
  readonly id: string;
  readonly name: string;
  /** Replaces the name in the table header. */
  readonly shortName?: string;
  /** Can contain HTML. */
  readonly description?: string;
  readonly type: ReportColumnType;
  readonly groupId: string;
  readonly groupType: ReportGroupType;
  /** True for columns that group the rows, and for the first column of a log. */
  readonly primary?: boolean;
  /**
   * Whether a table column is shown by default. "primary" and "secondary" mark the default
   * breakdowns.
   */
  readonly selected?: boolean | 'primary' | 'secondary';
  /** Whether the column is locked: the user can't remove or move it. */
  readonly disabled?: boolean;
  /** Marks time breakdowns, such as months, and columns that need a time breakdown. */
  readonly breakdownType?: 'time';
  /** Missing in the logs, because they request their columns by id. */
  readonly request?: ReportColumnRequest;
  readonly ordering: readonly ReportColumnOrdering[];
  readonly tooltipStyle?: ReportTooltipStyle;
  readonly trend?: ReportTrend;
  readonly typeParams?: {
    readonly alwaysShowSign?: boolean;
    /** Whether a click copies the text. */
    readonly copy?: boolean;
  };
  /** While this feature is being introduced to users, the column is marked as new. */
  readonly onboardingFeatureId?: string;
};

export type ReportTooltipStyle = {
  /** The name of a colour, such as "accent-130--150". */
  readonly color?: string;
  /** Can contain HTML. */
  readonly note?: string;
  readonly options?: Pick<TooltipOptions, 'subText' | 'iconColor' | 'iconText'>;
};

type TrendMeaning = 'positive' | 'negative' | 'neutral';
/** Whether an increase or a decrease of the column's value is positive for the company. */
type ReportTrend = { readonly up: TrendMeaning; readonly down: TrendMeaning };

/** A value to request from the statistics service, in the format "Alias: expression". */
export type WorkColumn = string;
/** The work columns for reports with two breakdowns. */
export type WorkColumnPair = readonly [
  details: readonly WorkColumn[],
  totals: readonly WorkColumn[],
];
type WorkColumnVariant = {
  /**
   * The combinations of breakdown ids that use this variant. "*" matches every breakdown, and
   * "any-time-breakdown" matches every time breakdown. The last variant has no list, because all
   * other combinations use it.
   */
  readonly breakdownIds?: readonly (readonly string[])[];
  readonly value: readonly WorkColumn[] | WorkColumnPair;
};

/** What the column adds to a request to the statistics service. */
export type ReportColumnRequest = {
  readonly workColumns: readonly WorkColumn[] | readonly WorkColumnVariant[];
  /** The aliases whose values are shown in the cells. */
  readonly showColumns: readonly string[];
  readonly showExportColumns?: readonly string[];
  readonly groupBy?: readonly string[];
  readonly orderBy?: readonly ReportColumnOrdering[];
};

export type ReportBreakdowns = {
  /** The possible secondary breakdowns for each primary breakdown. */
  readonly combinations: Readonly<Record<string, readonly string[]>>;
  readonly primary: readonly string[];
  readonly secondary: readonly string[];
  /** The maximum length of the period for each breakdown. */
  readonly limitsInDays: Readonly<Record<string, number>>;
  /** Whether the fields for choosing breakdowns are hidden. */
  readonly hidden?: boolean;
  /** Whether the table shows the details of only one row at a time. */
  readonly singleSelection?: boolean;
};

export type ReportChartGroup = {
  readonly id: string;
  readonly name: string;
  readonly description?: string;
  readonly columns: readonly {
    readonly columnId: string;
    readonly color?: string;
    readonly border?: string;
    readonly hidden?: boolean;
  }[];
};

export const findFilter = <Key extends ReportFilterKey>(
  { reportStructure }: ReportProfile,
  key: Key,
): ReportFilterOf<Key> | undefined =>
  reportStructure.filters.find(
    (filter): filter is ReportFilterOf<Key> & ReportFilter => filter.id === key,
  );

const isTableColumn = ({ groupType }: ReportColumn): boolean => groupType === 'table';
const isBreakdownColumn = ({ groupType }: ReportColumn): boolean => groupType === 'breakdown';
export const isTimeColumn = ({ breakdownType }: Pick<ReportColumn, 'breakdownType'>): boolean =>
  breakdownType === 'time';

/** Returns the ids of the table columns that are shown by default. */
export const getDefaultColumnIds = ({ reportStructure }: ReportProfile): string[] =>
  reportStructure.columns
    .filter((column) => column.selected && isTableColumn(column))
    .map(({ id }) => id);

export function getDefaultBreakdowns({ reportStructure }: ReportProfile): {
  primary?: string;
  secondary?: string;
} {
  const findBreakdownId = (rank: 'primary' | 'secondary') =>
    reportStructure.columns.find((column) => isBreakdownColumn(column) && column.selected === rank)
      ?.id;
  return { primary: findBreakdownId('primary'), secondary: findBreakdownId('secondary') };
}

export const getPrimaryColumnType = (
  { reportStructure }: ReportProfile,
  columnIds: readonly string[],
): ReportColumnType | undefined =>
  reportStructure.columns.find(({ id, primary }) => primary && columnIds.includes(id))?.type;

/**
 * Whether the column can be shown in this mode. A table can show every column, but a chart only the
 * columns in `chartGroups`.
 */
export const isModeCompatibleWithColumn = (
  columnId: string,
  profile: ReportProfile | null | undefined,
  mode: ReportMode,
): boolean =>
  mode === 'table' ||
  !!profile?.reportStructure.chartGroups.some(({ columns }) =>
    columns.some((column) => column.columnId === columnId),
  );

/** Returns the stored mode, or the default mode if the report no longer has the stored mode. */
export const getReportMode = (
  mode: ReportMode | null | undefined,
  { availableModes, defaultMode }: Pick<ReportProfile, 'availableModes' | 'defaultMode'>,
): ReportMode => (mode && availableModes.includes(mode) ? mode : defaultMode);

/**
 * Whether the report is listed but can't be opened. Analyses are also disabled while they are only
 * announced (`isUpcoming`).
 */
export const isReportProfileDisabled = (
  { id, disabled }: ReportProfile,
  isUpcoming: boolean,
): boolean => !!disabled || (isUpcoming && isAnalyticsReportProfileId(id));

export type ReportAccessRights = {
  mayViewBasicReports: boolean;
  mayViewAdvancedReports: boolean;
};

/**
 * Returns whether the user may open the report. Nobody may open a report with an unknown feature.
 */
export function isReportProfileAvailable(
  { feature = 'log', disabled }: ReportProfile,
  { mayViewBasicReports, mayViewAdvancedReports }: ReportAccessRights,
): boolean {
  if (disabled) return false;
  if (feature === 'log' || feature === 'auto-dialer') return mayViewBasicReports;
  return ['call-volume', 'team-productivity'].includes(feature) && mayViewAdvancedReports;
}
