import { isGuid } from '@core/utils/guid-utils.model';
import { isDigits } from '@core/utils/text-utils.model';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import type { ReportColumnRequest, ReportTooltipStyle, WorkColumn } from '../report-profile.model';
import { type CatalogEntry, makeUnique } from './column-sources.model';
import type { ReportColumnDefinition } from './profile-definition.model';

type Fill = (template: string) => string;

/** Replaces "$name$" by the name, and so on. A colon would end the alias of a work column. */
const fillFrom =
  (entry: CatalogEntry, prepare: (value: string) => string = (value) => value): Fill =>
  (template) =>
    template.replace(/\$([a-z]+)\$/gi, (_, key: string) => {
      const value = entry[key];
      const isPrintable = typeof value === 'string' || typeof value === 'number';
      return isPrintable ? prepare(String(value).replaceAll(':', '')) : '';
    });

/** Names are data: in an expression they must not end the quotes around them. */
const removeQuotes = (value: string) => value.replace(/[`'"\\]/g, '');

/** Fills every text of a value, at any depth. */
function fillAll<Value>(value: Value, fill: Fill): Value {
  if (typeof value === 'string') return fill(value) as Value;
  if (Array.isArray(value)) return value.map((item) => fillAll(item, fill)) as Value;
  if (typeof value !== 'object' || value === null) return value;
  const entries = Object.entries(value).map(([key, item]) => [key, fillAll(item, fill)]);
  return Object.fromEntries(entries) as Value;
}

export const listWorkColumns = ({ workColumns }: ReportColumnRequest): readonly WorkColumn[] =>
  workColumns.flatMap((item) => (typeof item === 'string' ? item : item.value.flat()));

export const getAlias = (workColumn: WorkColumn): string =>
  workColumn.slice(0, workColumn.indexOf(':'));

/**
 * Makes the column for one entry of a catalog. Its aliases are new to the profile, whose aliases so
 * far are in `taken`. An entry whose id could change the request gets no column.
 */
export function expandColumn(
  { resolve: _, ...column }: ReportColumnDefinition,
  entry: CatalogEntry,
  taken: ReadonlySet<string>,
): ReportColumnDefinition | null {
  if (!isGuid(entry.id) && !isDigits(entry.id)) return null;
  const fillRequest = (name: string) =>
    fillAll(column.request, fillFrom({ ...entry, name }, removeQuotes));
  const name = makeUnique(entry.name, (name) =>
    listWorkColumns(fillRequest(name)).every((workColumn) => !taken.has(getAlias(workColumn))),
  );
  const fill = fillFrom(entry);
  const fillMarkup = fillFrom(entry, escapeHtml);
  const { description, shortName, tooltipStyle = {} } = column;
  const { note, ...style } = tooltipStyle;
  return {
    ...column,
    id: fill(column.id),
    name: fill(column.name),
    ...(shortName !== undefined && { shortName: fill(shortName) }),
    ...(description !== undefined && { description: fillMarkup(description) }),
    tooltipStyle: {
      ...fillAll<ReportTooltipStyle>(style, fill),
      ...(note !== undefined && { note: fillMarkup(note) }),
    },
    request: fillRequest(name),
  };
}
