import { isGuid } from '@core/utils/guid-utils.model';
import { isDigits } from '@core/utils/text-utils.model';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import type { ReportColumnRequest, ReportTooltipStyle, WorkColumn } from '../report-profile.model';
import { type CatalogEntry, makeUnique } from './column-sources.model';
import type { ReportColumnDefinition } from './profile-definition.model';

type Fill = (template: string) => string;

/**
 * Returns a function that replaces placeholders such as "$name$" with the entry's fields. Removes
 * colons from these fields, because a colon separates a work column's alias from its expression.
 */
const fillFrom =
  (entry: CatalogEntry, prepare: (value: string) => string = (value) => value): Fill =>
  (template) =>
    template.replace(/\$([a-z]+)\$/gi, (_, key: string) => {
      const value = entry[key];
      const isPrintable = typeof value === 'string' || typeof value === 'number';
      return isPrintable ? prepare(String(value).replaceAll(':', '')) : '';
    });

/** Removes quotes from a name. Otherwise, the name could change the expression that contains it. */
const removeQuotes = (value: string) => value.replace(/[`'"\\]/g, '');

/** Replaces the placeholders in all strings of a value, including nested ones. */
function fillTexts<Value>(value: Value, fill: Fill): Value {
  if (typeof value === 'string') return fill(value) as Value;
  if (Array.isArray(value)) return value.map((item) => fillTexts(item, fill)) as Value;
  if (typeof value !== 'object' || value === null) return value;
  const entries = Object.entries(value).map(([key, item]) => [key, fillTexts(item, fill)]);
  return Object.fromEntries(entries) as Value;
}

export const listWorkColumns = ({ workColumns }: ReportColumnRequest): readonly WorkColumn[] =>
  workColumns.flatMap((item) => (typeof item === 'string' ? item : item.value.flat()));

export const getAlias = (workColumn: WorkColumn): string =>
  workColumn.slice(0, workColumn.indexOf(':'));

/**
 * Creates the column for a disposition or a status, with aliases that aren't in `takenAliases`.
 * Returns null if the entry's id is invalid, because an invalid id could change the request.
 */
export function expandColumn(
  { resolve: _, ...column }: ReportColumnDefinition,
  entry: CatalogEntry,
  takenAliases: ReadonlySet<string>,
): ReportColumnDefinition | null {
  if (!isGuid(entry.id) && !isDigits(entry.id)) return null;
  const fillRequest = (name: string) =>
    fillTexts(column.request, fillFrom({ ...entry, name }, removeQuotes));
  const name = makeUnique(entry.name, (name) =>
    listWorkColumns(fillRequest(name)).every(
      (workColumn) => !takenAliases.has(getAlias(workColumn)),
    ),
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
      ...fillTexts<ReportTooltipStyle>(style, fill),
      ...(note !== undefined && { note: fillMarkup(note) }),
    },
    request: fillRequest(name),
  };
}
