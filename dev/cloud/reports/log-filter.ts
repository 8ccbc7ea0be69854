/**
 * Decides whether a value passes a nested filter. `matches` goes through the keys of a condition:
 * a key that names an operator is applied to the value itself, and any other key leads into the
 * field with that name. The operators `some`, `and` and `or` call `matches` again, so conditions
 * can be nested. All keys of one condition must match.
 */
type Condition = Record<string, unknown>;

const isRecord = (value: unknown): value is Condition =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const toList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
const containsText = (value: unknown, part: unknown): boolean =>
  String(value ?? '').includes(String(part));
const lower = (value: unknown): string => String(value ?? '').toLowerCase();

const operators: Record<string, (value: unknown, wanted: unknown) => boolean> = {
  // An empty list means that nothing was selected in this filter, so it accepts every value.
  in: (value, wanted) => toList(wanted).length === 0 || toList(wanted).includes(value),
  eq: (value, wanted) => value === wanted,
  // A missing value counts as null, so `{ neq: null }` rejects it.
  neq: (value, wanted) => (value ?? null) !== wanted,
  contains: containsText,
  icontains: (value, wanted) => containsText(lower(value), lower(wanted)),
  // `wanted` is a boolean: true requires a list with items, and false requires an empty or missing
  // one.
  any: (value, wanted) => toList(value).length > 0 === wanted,
  some: (value, wanted) => toList(value).some((item) => matches(item, wanted)),
  and: (value, wanted) => toList(wanted).every((condition) => matches(value, condition)),
  or: (value, wanted) =>
    toList(wanted).length === 0 || toList(wanted).some((condition) => matches(value, condition)),
};

/**
 * Whether a value matches a filter, such as `{ comment: { contains: 'refund' } }`, where "contains"
 * is an operator. Empty lists and conditions match everything.
 */
export function matches(value: unknown, condition: unknown): boolean {
  // A filter that is present but undefined restricts nothing.
  if (condition === undefined) return true;
  if (!isRecord(condition)) return value === condition;
  return Object.entries(condition).every(([operatorOrField, expected]) => {
    // Operators take precedence, so a field that has the name of an operator can't be filtered.
    const operator = operators[operatorOrField];
    if (operator) return operator(value, expected);
    // A field of something that isn't an object is undefined, and the operators then decide
    // whether that matches.
    const fieldValue = isRecord(value) ? value[operatorOrField] : undefined;
    return matches(fieldValue, expected);
  });
}
