type Condition = Record<string, unknown>;

const isCondition = (value: unknown): value is Condition =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const toList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
const containsText = (value: unknown, part: unknown): boolean =>
  String(value ?? '').includes(String(part));
const lower = (value: unknown): string => String(value ?? '').toLowerCase();

const tests: Record<string, (value: unknown, wanted: unknown) => boolean> = {
  in: (value, wanted) => toList(wanted).length === 0 || toList(wanted).includes(value),
  eq: (value, wanted) => value === wanted,
  neq: (value, wanted) => (value ?? null) !== wanted,
  contains: containsText,
  icontains: (value, wanted) => containsText(lower(value), lower(wanted)),
  any: (value, wanted) => toList(value).length > 0 === wanted,
  some: (value, wanted) => toList(value).some((item) => matches(item, wanted)),
  and: (value, wanted) => toList(wanted).every((condition) => matches(value, condition)),
  or: (value, wanted) =>
    toList(wanted).length === 0 || toList(wanted).some((condition) => matches(value, condition)),
};

/**
 * Checks a value against a filter of the log. Names in the filter are tests, such as "eq", or fields of the
 * value. Empty lists and conditions match everything.
 */
export function matches(value: unknown, condition: unknown): boolean {
  if (!isCondition(condition)) return condition === undefined || value === condition;
  return Object.entries(condition).every(([name, wanted]) => {
    const test = tests[name];
    if (test) return test(value, wanted);
    return matches(isCondition(value) ? value[name] : undefined, wanted);
  });
}
