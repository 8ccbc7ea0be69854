/*
 * Computes the lines of a report from raw rows, using column expressions sent in the request. The
 * constructor of `Query` parses the columns, refuses unknown names and groups the rows; values are
 * computed only when a line is read. Evaluation passes a scope along: without a row, a name stands
 * for the whole group, and inside an aggregate it stands for one row. Group values are cached by
 * alias, and the previous lines for window expressions are cached by window. `sortLines` then
 * orders the finished lines by reading their columns.
 */
import { DateTime } from 'luxon';
import { Refusal } from '../http/router.ts';
import { type Expression, parseExpression } from './expression.ts';
import { compare, functions, Moment, operators, type Value } from './functions.ts';

export type Row = Record<string, Value>;
/** A line of a report. `read` returns the value in the column with the given alias. */
export type Line = { read: (alias: string) => Value };

/**
 * Becomes one line of the report. Groups also serve as map keys by identity, so they must not be
 * copied once they are made.
 */
type Group = { rows: Row[]; cachedValues: Map<string, Value> };
type WindowExpression = Extract<Expression, { kind: 'window' }>;
type LambdaExpression = Extract<Expression, { kind: 'lambda' }>;
/**
 * `row` is set while an aggregate or a condition goes through the rows. `parameters` holds the
 * current items of the enclosing lambdas, by parameter name.
 */
type Scope = { group: Group; row?: Row; parameters?: Row };

/**
 * Without any values, `sum` gives 0, while the others give null.
 */
const aggregates: Record<string, (values: Value[]) => Value> = {
  sum: (values) => values.reduce<number>((sum, value) => sum + Number(value), 0),
  avg: (values) =>
    values.length > 0
      ? values.reduce<number>((sum, value) => sum + Number(value), 0) / values.length
      : null,
  min: (values) => values.toSorted(compare)[0] ?? null,
  max: (values) => values.toSorted(compare).at(-1) ?? null,
};

/**
 * Takes the place of a first argument that was left out, so `countIf()` finds no true condition
 * and counts 0 rows.
 */
const missingArg: Expression = { kind: 'value', value: null };

/** Splits names like "sumIf", which computes "sum" only for rows that match a condition. */
const splitAggregate = (name: string): string[] => /^(\w+?)(If)?$/.exec(name) ?? [];
/**
 * Must accept the same names as `callFunction` and `evaluatePreviousLine`. A name handled there
 * but absent here is refused before it can run. Aggregates are found in any case, so "SUM" works
 * like "sum".
 */
const isFunction = (name: string): boolean =>
  ['if', 'countIf', 'arrayExists', 'lagInFrame'].includes(name) ||
  name in functions ||
  (splitAggregate(name)[1]?.toLowerCase() ?? '') in aggregates;

/** Refuses misspelt column and function names. Otherwise, their values would silently be null. */
function refuseUnknownNames(expression: Expression, names: ReadonlySet<string>): void {
  const check = (...parts: Expression[]) =>
    parts.forEach((part) => refuseUnknownNames(part, names));
  switch (expression.kind) {
    case 'value':
      return;
    case 'name':
      if (names.has(expression.name)) return;
      throw new Refusal(400, { message: `There is no "${expression.name}"` });
    case 'call':
      if (isFunction(expression.name)) return check(...expression.args);
      throw new Refusal(400, { message: `There is no function "${expression.name}"` });
    case 'operation':
      return check(expression.left, expression.right);
    case 'window':
      return check(expression.value, ...expression.partition, ...expression.order);
    case 'lambda':
      // The parameter is known only inside the lambda's body. The copied set keeps it from leaking
      // into the expressions around it.
      return refuseUnknownNames(expression.body, new Set([...names, expression.parameter]));
  }
}

/**
 * JSON keeps types apart, so 1 and "1" make different keys. Dates become numbers first, so that
 * one instant written in two time zones gives the same key.
 */
const keyOf = (values: Value[]): string => JSON.stringify(values.map(toKey));
const toKey = (value: Value) =>
  value instanceof Moment || value instanceof DateTime ? Number(value) : value;

/** Groups rows, and computes the columns from the expressions in the request. */
export class Query {
  private readonly columns = new Map<string, { source: string; expression: Expression }>();
  private readonly groups: Group[];
  /**
   * Keyed by the parsed window expression itself, so the groups are sorted once per window and not
   * once per line.
   */
  private readonly previousGroupsByWindow = new Map<Expression, Map<Group, Group>>();

  /** Each column is written as "Alias: expression". */
  constructor(columns: string[], groupBy: string[], rows: Row[], fields: string[]) {
    for (const column of columns) {
      // The alias ends at the first colon followed by a space: "Total: sum(duration)" gives
      // "Total" and "sum(duration)". The `s` flag lets an expression span several lines.
      const [, alias = '', source = ''] = /^(.+?): (.+)$/s.exec(column) ?? [];
      const existing = this.columns.get(alias);
      // Repeating a column word for word is harmless, but one alias can't stand for two
      // expressions.
      if (source === '' || (existing && existing.source !== source)) {
        throw new Refusal(400, { message: `"${column}" has no alias of its own` });
      }
      this.columns.set(alias, { source, expression: parseExpression(source) });
    }
    // Names are checked after all columns are parsed, so a column may refer to one that comes
    // later. Grouping has to wait as well, because it evaluates columns.
    const names = new Set([...fields, ...this.columns.keys()]);
    this.columns.forEach(({ expression }) => refuseUnknownNames(expression, names));
    this.groups = this.groupRows(rows, groupBy);
  }

  lines(): Line[] {
    return this.groups.map((group) => ({ read: (alias) => this.valueOf(alias, { group }) }));
  }

  /** Whether the column is always NULL, for example a column with details in a query for totals. */
  isNull(alias: string): boolean {
    // Compares the source text, so an expression that merely turns out to be null doesn't count.
    return this.columns.get(alias)?.source === 'NULL';
  }

  isField(alias: string, field: string): boolean {
    return this.columns.get(alias)?.source === field;
  }

  private groupRows(rows: Row[], groupBy: string[]): Group[] {
    // Totals always make one line, even without rows. With `groupBy`, no rows means no lines.
    if (groupBy.length === 0) return [{ rows, cachedValues: new Map() }];
    const groups = new Map<string, Group>();
    for (const row of rows) {
      // Evaluates the key as if the row were a group of its own. The real group starts with an
      // empty cache, because values computed from this one row would be wrong once more rows join.
      const temporaryGroup: Group = { rows: [row], cachedValues: new Map() };
      const key = keyOf(groupBy.map((alias) => this.valueOf(alias, { group: temporaryGroup })));
      const existingGroup = groups.get(key);
      if (existingGroup) existingGroup.rows.push(row);
      else groups.set(key, { rows: [row], cachedValues: new Map() });
    }
    return [...groups.values()];
  }

  private valueOf(name: string, scope: Scope): Value {
    const { group, row, parameters } = scope;
    const parameter = parameters?.[name];
    // Parameters come before columns, and columns before fields. A null item is still a parameter,
    // so only undefined moves on to the next step.
    if (parameter !== undefined) return parameter;
    const column = this.columns.get(name);
    if (!column) {
      // Outside an aggregate, a field comes from the group's first row. That stands for the whole
      // group only if the rows agree on it, as they do for a field in `groupBy`. An empty group
      // gives null.
      const rowWithField = row ?? group.rows[0];
      return rowWithField?.[name] ?? null;
    }
    // A value computed for one row must not enter the cache of the group, since the next row may
    // give another.
    return row
      ? this.evaluate(column.expression, scope)
      : this.computeOncePerGroup(name, column.expression, scope);
  }

  private computeOncePerGroup(alias: string, expression: Expression, scope: Scope): Value {
    const { cachedValues } = scope.group;
    const cachedValue = cachedValues.get(alias);
    // Null is a valid cached result; undefined means that nothing has been computed yet.
    if (cachedValue !== undefined) return cachedValue;
    const value = this.evaluate(expression, scope);
    cachedValues.set(alias, value);
    return value;
  }

  private evaluate(expression: Expression, scope: Scope): Value {
    switch (expression.kind) {
      case 'value':
        return expression.value;
      case 'name':
        return this.valueOf(expression.name, scope);
      case 'operation': {
        const left = this.evaluate(expression.left, scope);
        const right = this.evaluate(expression.right, scope);
        // Null on either side makes the result null, whatever the operator, so operators never
        // receive null.
        const isUnknown = left === null || right === null;
        return isUnknown ? null : (operators[expression.operator]?.(left, right) ?? null);
      }
      case 'call':
        return this.callFunction(expression.name, expression.args, scope);
      // Drops the row and the parameters, because a window compares whole lines.
      case 'window':
        return this.evaluatePreviousLine(expression, scope.group);
      // `callFunction` takes the lambda of `arrayExists` before evaluating arguments, so one that
      // arrives here is misplaced.
      case 'lambda':
        throw new Refusal(400, { message: 'A function stands where a value should' });
    }
  }

  private callFunction(name: string, args: Expression[], scope: Scope): Value {
    const [firstArg = missingArg, secondArg, thirdArg] = args;
    // Comes before the general evaluation of arguments, so only the chosen branch is computed and
    // a null in the other does no harm. A null condition chooses the third argument, and a branch
    // that was left out gives null.
    if (name === 'if') {
      const chosenArg = this.evaluate(firstArg, scope) ? secondArg : thirdArg;
      return chosenArg ? this.evaluate(chosenArg, scope) : null;
    }
    if (name === 'arrayExists' && firstArg.kind === 'lambda' && secondArg) {
      return this.hasMatchingItem(firstArg, this.evaluate(secondArg, scope), scope);
    }
    // Handled by name because `splitAggregate` would look for "count", which is not among the
    // aggregates.
    if (name === 'countIf') return this.rowsWhere(firstArg, scope).length;
    const [, aggregateName = '', ifSuffix] = splitAggregate(name);
    const aggregate = aggregates[aggregateName.toLowerCase()];
    if (aggregate) {
      // The condition comes second, as in `sumIf(duration, answered)`. For durations 30, 50 and 20
      // where only the first and last rows match, the sum is 50.
      const condition = ifSuffix ? secondArg : undefined;
      const rows = condition ? this.rowsWhere(condition, scope) : scope.group.rows;
      return aggregate(rows.map((row) => this.evaluate(firstArg, { ...scope, row })));
    }
    const values = args.map((arg) => this.evaluate(arg, scope));
    const acceptsNull = name === 'isNull';
    // Ordinary functions are not called with null; only `isNull` has to see it.
    if (values.includes(null) && !acceptsNull) return null;
    return functions[name]?.(...values) ?? null;
  }

  private hasMatchingItem(condition: LambdaExpression, items: Value, scope: Scope): boolean {
    if (!Array.isArray(items)) return false;
    return items.some((item) => {
      // Keeps the outer parameters, so a nested lambda can use them. An inner parameter of the
      // same name hides the outer one.
      const parameters = { ...scope.parameters, [condition.parameter]: item };
      return Boolean(this.evaluate(condition.body, { ...scope, parameters }));
    });
  }

  private rowsWhere(condition: Expression, scope: Scope): Row[] {
    return scope.group.rows.filter((row) => this.evaluate(condition, { ...scope, row }));
  }

  /** Evaluates `lagInFrame`, which reads a value from the previous line of the partition. */
  private evaluatePreviousLine(window: WindowExpression, group: Group): Value {
    const { value: call } = window;
    if (call.kind !== 'call' || call.name !== 'lagInFrame' || !call.args[0]) {
      throw new Refusal(400, { message: 'Only lagInFrame looks at other lines' });
    }
    const previousGroups =
      this.previousGroupsByWindow.get(window) ?? this.findPreviousGroups(window);
    this.previousGroupsByWindow.set(window, previousGroups);
    const previousGroup = previousGroups.get(group);
    // The first line of a partition has no previous line and gets null.
    return previousGroup ? this.evaluate(call.args[0], { group: previousGroup }) : null;
  }

  /** Sorts the groups in each partition, and maps each group to the previous group. */
  private findPreviousGroups({ partition, order }: WindowExpression): Map<Group, Group> {
    const evaluateAll = (expressions: Expression[], group: Group) =>
      expressions.map((expression) => this.evaluate(expression, { group }));
    // Without partition expressions, all groups share one key and form a single partition.
    const partitions = Object.groupBy(this.groups, (group) => keyOf(evaluateAll(partition, group)));
    const previousGroups = new Map<Group, Group>();
    for (const groups of Object.values(partitions)) {
      const sorted = (groups ?? [])
        .map((group) => ({ group, sortValues: evaluateAll(order, group) }))
        .sort((a, b) => compareAll(a.sortValues, b.sortValues));
      // Each group points to its neighbour in the sorted order. For lines at hours 9, 10 and 12,
      // the line for 12 gets 10, and the line for 9 gets no entry.
      sorted.forEach(({ group }, index) => {
        const previous = sorted[index - 1];
        if (previous) previousGroups.set(group, previous.group);
      });
    }
    return previousGroups;
  }
}

/**
 * The first difference decides: for [1, 5] and [1, 3], the equal first values pass the choice on
 * to 5 and 3.
 */
const compareAll = (left: Value[], right: Value[]): number =>
  left.reduce<number>((result, value, index) => result || compare(value, right[index] ?? null), 0);

export type Direction = 'ASC' | 'DESC' | 'ASC NULLS FIRST' | 'DESC NULLS FIRST';

/** Lines without a value come last, unless the direction says "NULLS FIRST". */
export function sortLines(lines: Line[], orderBy: string[], directions: Direction[]): Line[] {
  // Returns a new array. Lines that are equal in all columns keep their order, and a column
  // without a direction is sorted as "ASC".
  return lines.toSorted((left, right) => {
    for (const [index, alias] of orderBy.entries()) {
      const direction = directions[index] ?? 'ASC';
      const order = compareInDirection(left.read(alias), right.read(alias), direction);
      if (order !== 0) return order;
    }
    return 0;
  });
}

function compareInDirection(left: Value, right: Value, direction: Direction): number {
  if (left === null && right === null) return 0;
  const areNullsFirst = direction.endsWith('NULLS FIRST');
  // Nulls are placed before the direction is applied, so "DESC" doesn't move them to the front.
  // The values 3, null and 5 become 5, 3, null with "DESC", and null, 5, 3 with "DESC NULLS
  // FIRST".
  if (left === null) return areNullsFirst ? -1 : 1;
  if (right === null) return areNullsFirst ? 1 : -1;
  return direction.startsWith('ASC') ? compare(left, right) : compare(right, left);
}
