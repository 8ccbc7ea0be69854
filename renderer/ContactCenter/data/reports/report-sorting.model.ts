export type SortOrder = 'asc' | 'desc';
const DEFAULT_SORT_ORDER: SortOrder = 'desc';

/** One way to sort by a column. */
export type ReportColumnOrdering = {
  id: string;
  /** Shown in the column's menu if the column can be sorted in several ways. */
  name?: string;
  /** The aliases that the service sorts by. */
  columns?: readonly string[];
  /** Whether this ordering applies until the user chooses one. */
  default?: boolean;
  defaultOrder?: SortOrder;
};

/** The chosen ordering of a column. */
export type ReportColumnSorting = { id: string; order: SortOrder };
/** Maps column ids to their sorting. Columns that aren't sorted are missing. */
export type ReportSorting = Readonly<Record<string, ReportColumnSorting>>;

export const getDefaultOrdering = (
  orderings: readonly ReportColumnOrdering[],
): ReportColumnOrdering | null => orderings.find((ordering) => ordering.default) ?? null;

export const getDefaultSorting = ({
  id,
  defaultOrder = DEFAULT_SORT_ORDER,
}: ReportColumnOrdering): ReportColumnSorting => ({ id, order: defaultOrder });

export const toggleSorting = (sorting: ReportColumnSorting): ReportColumnSorting => ({
  ...sorting,
  order: sorting.order === 'asc' ? 'desc' : 'asc',
});
