export type SortOrder = 'asc' | 'desc';
const DEFAULT_SORT_ORDER: SortOrder = 'desc';

/** One way to sort by a column. */
export type ReportColumnOrdering = {
  id: string;
  /** Names it in the menu of a column that has several. */
  name?: string;
  /** The aliases that the service orders by. */
  columns?: readonly string[];
  /** Used while the user has chosen none. */
  default?: boolean;
  defaultOrder?: SortOrder;
};

/** The chosen ordering of a column. */
export type ReportColumnSorting = { id: string; order: SortOrder };
/** By column id. A column that is not sorted is absent. */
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
