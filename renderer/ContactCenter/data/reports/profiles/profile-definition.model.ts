import type { ReportFilterKey } from '../report.model';
import type {
  ReportBreakdowns,
  ReportChartGroup,
  ReportColumn,
  ReportColumnGroup,
  ReportProfile,
} from '../report-profile.model';

/** The lists of dispositions and statuses that can have their own columns. */
export type ReportColumnSource =
  | 'agent-dispositions'
  | 'system-dispositions'
  | 'available-system-statuses'
  | 'out-only-system-statuses'
  | 'available-custom-statuses'
  | 'on-a-call-system-statuses'
  | 'wrap-up-statuses'
  | 'on-a-call-custom-statuses'
  | 'non-call-activities-system-statuses'
  | 'non-call-activities-custom-statuses'
  | 'available-former-statuses'
  | 'on-a-call-former-statuses'
  | 'dnd-former-statuses';

/** A column in the profiles file. Its strings can contain placeholders such as "$name$". */
export type ReportColumnDefinition = Omit<
  ReportColumn,
  'groupId' | 'groupType' | 'ordering' | 'disabled' | 'request' | 'onboardingFeatureId'
> & {
  readonly request: NonNullable<ReportColumn['request']>;
  /**
   * Creates one column for each disposition or status in the list `from`. If `options` is the id of
   * a disposition, only that disposition gets a column.
   */
  readonly resolve?: { readonly from: ReportColumnSource; readonly options?: string };
  readonly permission?: 'only-superadmin';
};

export type ReportColumnGroupDefinition = Omit<
  ReportColumnGroup,
  'multiSelectDisabled' | 'columns'
> & {
  readonly multiSelectDisabled?: boolean;
  readonly columns: readonly ReportColumnDefinition[];
};

/** A report in the profiles file. */
export type ReportProfileDefinition = Omit<ReportProfile, 'reportStructure'> & {
  /** The filters, in display order. False hides a filter, true shows it without settings. */
  readonly filters: Readonly<Partial<Record<ReportFilterKey, boolean | object>>>;
  readonly breakdowns?: Omit<ReportBreakdowns, 'primary' | 'secondary' | 'limitsInDays'> &
    Partial<Pick<ReportBreakdowns, 'limitsInDays'>>;
  readonly columnGroups: readonly ReportColumnGroupDefinition[];
  readonly chartGroups?: readonly ReportChartGroup[];
};
