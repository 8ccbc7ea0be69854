import { isGuid } from '@core/utils/guid-utils.model';
import { isDigits } from '@core/utils/text-utils.model';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import type { ReportColumnRequest, ReportTooltipStyle, WorkColumn } from '../report-profile.model';
import { type CatalogEntry, makeUnique } from './column-sources.model';
import type { ReportColumnDefinition } from './profile-definition.model';

type FillTemplate = (template: string) => string;

/**
 * Returns a function that replaces placeholders such as "$name$" with the entry's fields. Removes
 * colons from these fields, because a colon separates a work column's alias from its expression.
 */
const createFiller =
  (entry: CatalogEntry, prepare: (value: string) => string = (value) => value): FillTemplate =>
  (template) =>
    template.replace(/\$([a-z]+)\$/gi, (_, key: string) => {
      const value = entry[key];
      const isPrintable = typeof value === 'string' || typeof value === 'number';
      return isPrintable ? prepare(String(value).replaceAll(':', '')) : '';
    });

/** Removes quotes from a name, because they could change the expression that contains the name. */
const removeQuotes = (value: string) => value.replace(/[`'"\\]/g, '');

/** Replaces the placeholders in all strings of a value, including nested ones. */
function fillTemplates<Value>(value: Value, fill: FillTemplate): Value {
  if (typeof value === 'string') return fill(value) as Value;
  if (Array.isArray(value)) return value.map((item) => fillTemplates(item, fill)) as Value;
  if (typeof value !== 'object' || value === null) return value;
  const filledEntries = Object.entries(value).map(([key, item]) => [
    key,
    fillTemplates(item, fill),
  ]);
  return Object.fromEntries(filledEntries) as Value;
}

const listWorkColumns = ({ workColumns }: ReportColumnRequest): readonly WorkColumn[] =>
  workColumns.flatMap((item) => (typeof item === 'string' ? item : item.value.flat()));

/** Returns the aliases of all work columns in a request. */
export const listAliases = (request: ReportColumnRequest): string[] =>
  listWorkColumns(request).map((workColumn) => workColumn.slice(0, workColumn.indexOf(':')));

/**
 * Creates the column for a disposition or a status, with aliases that aren't in `takenAliases`.
 * Returns null if the entry's id is invalid, because an invalid id could change the request.
 */
export function createEntryColumn(
  { resolve: _, ...template }: ReportColumnDefinition,
  entry: CatalogEntry,
  takenAliases: ReadonlySet<string>,
): ReportColumnDefinition | null {
  if (!isGuid(entry.id) && !isDigits(entry.id)) return null;
  const createRequest = (entryName: string) =>
    fillTemplates(template.request, createFiller({ ...entry, name: entryName }, removeQuotes));
  // The aliases in a request contain the entry's name.
  const givesFreeAliases = (entryName: string) =>
    listAliases(createRequest(entryName)).every((alias) => !takenAliases.has(alias));
  const nameWithFreeAliases = makeUnique(entry.name, givesFreeAliases);
  return { ...fillColumnTexts(template, entry), request: createRequest(nameWithFreeAliases) };
}

function fillColumnTexts(
  template: ReportColumnDefinition,
  entry: CatalogEntry,
): ReportColumnDefinition {
  const { shortName, description, tooltipStyle = {} } = template;
  const { note, ...plainTooltipStyle } = tooltipStyle;
  const fill = createFiller(entry);
  const fillMarkup = createFiller(entry, escapeHtml);
  return {
    ...template,
    id: fill(template.id),
    name: fill(template.name),
    shortName: shortName && fill(shortName),
    description: description && fillMarkup(description),
    tooltipStyle: {
      ...fillTemplates<ReportTooltipStyle>(plainTooltipStyle, fill),
      note: note && fillMarkup(note),
    },
  };
}
