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
  /** The path of the report at the statistics service. */
  readonly source: string;
  readonly availableModes: readonly ReportMode[];
  readonly defaultMode: ReportMode;
  readonly description?: string;
  /** The hint that presents the report as new. */
  readonly onboardingId?: string;
  readonly export?: readonly ReportExportType[];
  /** Decides which right opens the report. The logs have none. */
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

/** In seconds. */
type ThresholdFilter = {
  /** False if resetting the filters leaves it alone. */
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
  /** What the offered numbers are used for. "calls" offers all current numbers, "call" deleted ones too. */
  'business-number': { allowed?: 'call' | 'calls' | 'message' };
  employee: {
    hideNoEmployeeOption?: boolean;
    noEmployeeCustomDesc?: TooltipContent;
    showAnyPhoneOption?: boolean;
    anyPhoneDesc?: TooltipContent;
    showGvmOption?: boolean;
    gvmDesc?: TooltipContent;
    /** Without it the filter is for supervisors. */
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
  /** Whether a report can do without a breakdown. */
  readonly allowedNone?: boolean;
  /** Only one column of the group is shown at a time. */
  readonly multiSelectDisabled: boolean;
  /** Columns that stand for a whole catalog appear once, with their placeholders. */
  readonly columns: readonly Pick<ReportColumn, 'id' | 'name' | 'description' | 'breakdownType'>[];
};

export type ReportColumn = {
  readonly id: string;
  readonly name: string;
  /** Shown in the header of the table. */
  readonly shortName?: string;
  /** Markup. */
  readonly description?: string;
  readonly type: ReportColumnType;
  readonly groupId: string;
  readonly groupType: ReportGroupType;
  /** The rows are grouped by this column, or lead with it. */
  readonly primary?: boolean;
  /** Shown by default, or the default breakdown of that rank. */
  readonly selected?: boolean | 'primary' | 'secondary';
  /** The column chooser neither removes nor moves it. */
  readonly disabled?: boolean;
  /** A period of time, or a figure that makes sense only with one. */
  readonly breakdownType?: 'time';
  /** The logs request their columns by id. */
  readonly request?: ReportColumnRequest;
  readonly ordering: readonly ReportColumnOrdering[];
  readonly tooltipStyle?: ReportTooltipStyle;
  readonly trend?: ReportTrend;
  readonly typeParams?: {
    readonly alwaysShowSign?: boolean;
    /** A click copies the text. */
    readonly copy?: boolean;
  };
  /** Marks the column as new while that feature is presented. */
  readonly onboardingFeatureId?: string;
};

export type ReportTooltipStyle = {
  /** A token of the palette, such as "accent-130--150". */
  readonly color?: string;
  /** Markup. */
  readonly note?: string;
  readonly options?: Pick<TooltipOptions, 'subText' | 'iconColor' | 'iconText'>;
};

type TrendMeaning = 'positive' | 'negative' | 'neutral';
/** Whether more is better, for columns with a figure and a percentage. */
type ReportTrend = { readonly up: TrendMeaning; readonly down: TrendMeaning };

/** "Alias: expression". The statistics service computes it. */
export type WorkColumn = string;
/** The first column is for the rows of a second breakdown, the second one for the totals above them. */
export type WorkColumnPair = readonly [
  details: readonly WorkColumn[],
  totals: readonly WorkColumn[],
];
type WorkColumnVariant = {
  /**
   * The breakdowns that it is for, one pattern a line: ids, "*" for any, or "any-time-breakdown".
   * The last variant has none and is for all others.
   */
  readonly breakdownIds?: readonly (readonly string[])[];
  readonly value: readonly WorkColumn[] | WorkColumnPair;
};

/** The column's part of the request to the statistics service. */
export type ReportColumnRequest = {
  readonly workColumns: readonly WorkColumn[] | readonly WorkColumnVariant[];
  /** The aliases whose values the cells get. */
  readonly showColumns: readonly string[];
  readonly showExportColumns?: readonly string[];
  readonly groupBy?: readonly string[];
  readonly orderBy?: readonly ReportColumnOrdering[];
};

export type ReportBreakdowns = {
  /** From a primary breakdown to the secondary ones that it goes with. */
  readonly combinations: Readonly<Record<string, readonly string[]>>;
  readonly primary: readonly string[];
  readonly secondary: readonly string[];
  /** The longest period for which a breakdown can be chosen. */
  readonly limitsInDays: Readonly<Record<string, number>>;
  /** The user can't choose them. */
  readonly hidden?: boolean;
  /** The table shows the details of one row at a time. */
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

/** Returns the ids of the table columns that are shown unless the user chooses others. */
export const getDefaultColumnIds = ({ reportStructure }: ReportProfile): string[] =>
  reportStructure.columns
    .filter((column) => column.selected && isTableColumn(column))
    .map(({ id }) => id);

/** Returns the breakdowns that a report has unless the user chooses others. */
export function getDefaultBreakdowns({ reportStructure }: ReportProfile): {
  primary?: string;
  secondary?: string;
} {
  const find = (rank: 'primary' | 'secondary') =>
    reportStructure.columns.find((column) => isBreakdownColumn(column) && column.selected === rank)
      ?.id;
  return { primary: find('primary'), secondary: find('secondary') };
}

/** Returns the type of the first column among these that the rows are grouped by. */
export const getPrimaryColumnType = (
  { reportStructure }: ReportProfile,
  columnIds: readonly string[],
): ReportColumnType | undefined =>
  reportStructure.columns.find(({ id, primary }) => primary && columnIds.includes(id))?.type;

/** A chart shows only the columns of its groups. */
export const isModeCompatibleWithColumn = (
  columnId: string,
  profile: ReportProfile | null | undefined,
  mode: ReportMode,
): boolean =>
  mode === 'table' ||
  !!profile?.reportStructure.chartGroups.some(({ columns }) =>
    columns.some((column) => column.columnId === columnId),
  );

/** A stored mode that the report doesn't offer any more would have no way back. */
export const getReportMode = (
  mode: ReportMode | null | undefined,
  { availableModes, defaultMode }: Pick<ReportProfile, 'availableModes' | 'defaultMode'>,
): ReportMode => (mode && availableModes.includes(mode) ? mode : defaultMode);

/** An analysis can be announced before it is there. */
export const isReportProfileDisabled = (
  { id, disabled }: ReportProfile,
  isUpcoming: boolean,
): boolean => !!disabled || (isUpcoming && isAnalyticsReportProfileId(id));

export type ReportAccessRights = {
  mayViewBasicReports: boolean;
  mayViewAdvancedReports: boolean;
};

/** Returns whether the user may open the report. Unknown features are for nobody. */
export function isReportProfileAvailable(
  { feature = 'log', disabled }: ReportProfile,
  { mayViewBasicReports, mayViewAdvancedReports }: ReportAccessRights,
): boolean {
  if (disabled) return false;
  if (feature === 'log' || feature === 'auto-dialer') return mayViewBasicReports;
  return ['call-volume', 'team-productivity'].includes(feature) && mayViewAdvancedReports;
}
