/*
 * Turns the text of an expression into a tree of `Expression` nodes without computing anything.
 * The text is first split into tokens, and `Parser` then reads them from left to right, with
 * `position` as its only changing state. Its methods call each other recursively: operations
 * consist of operands, and operands can contain whole expressions in parentheses, arguments or
 * lambdas. Text that doesn't fit the grammar is refused with status 400, so a caller never gets a
 * partial tree.
 */
import { Refusal } from '../http/router.ts';

/** A parsed expression in the query language of the statistics service, which is similar to SQL. */
export type Expression =
  | { kind: 'value'; value: string | number | boolean | null }
  | { kind: 'name'; name: string }
  | { kind: 'call'; name: string; args: Expression[] }
  | { kind: 'lambda'; parameter: string; body: Expression }
  | { kind: 'operation'; operator: string; left: Expression; right: Expression }
  | { kind: 'window'; value: Expression; partition: Expression[]; order: Expression[] };

/** Operators with a higher number are applied first. */
const precedences: Record<string, number> = {
  or: 1,
  and: 2,
  in: 3,
  '=': 3,
  '==': 3,
  '!=': 3,
  '<': 3,
  '>': 3,
  '<=': 3,
  '>=': 3,
  '+': 4,
  '-': 4,
  '*': 5,
  '/': 5,
  '%': 5,
};
/**
 * Lower than the precedence of every operator, so a new expression accepts whichever operator
 * comes first.
 */
const LOWEST_PRECEDENCE = 0;
/**
 * Literals are recognized only in capitals. A lowercase `null` is read as a name.
 */
const literals = new Map<string, boolean | null>([
  ['NULL', null],
  ['TRUE', true],
  ['FALSE', false],
]);

/**
 * The kinds are the names of the groups in the pattern below. "text" is a string in single quotes,
 * and "quoted" is a name in backticks.
 */
type Token = { kind: 'number' | 'text' | 'quoted' | 'word' | 'sign' | 'end'; text: string };

/**
 * Keeps the character after each backslash, so `\'` becomes a plain quote.
 */
const removeBackslashes = (text: string): string => text.replace(/\\(.)/g, '$1');

function splitIntoTokens(source: string): Token[] {
  // Longer signs are listed before their first characters, because otherwise ">=" would be split
  // into ">" and "=". The sticky flag makes each match start exactly where the last one ended, so
  // an unknown character causes an error instead of being skipped.
  const pattern =
    /\s*(?:(?<number>\d+(?:\.\d+)?)|'(?<text>(?:[^'\\]|\\.)*)'|`(?<quoted>[^`]+)`|(?<word>[A-Za-z_]\w*)|(?<sign>->|==|!=|<=|>=|[-+*/%(),=<>])|(?<end>$))/y;
  const tokens: Token[] = [];
  while (tokens.at(-1)?.kind !== 'end') {
    // Has to be saved before the match, because a failed match resets `lastIndex` to 0.
    const tokenStart = pattern.lastIndex;
    const groups = pattern.exec(source)?.groups ?? {};
    // Compares with undefined because an empty string literal and the end of the source both match
    // as empty text.
    const matchedGroup = Object.entries(groups).find(([, text]) => text !== undefined);
    if (!matchedGroup) {
      throw new Refusal(400, { message: `"${source.slice(tokenStart)}" can't be read` });
    }
    const [kind, text] = matchedGroup as [Token['kind'], string];
    tokens.push({ kind, text: kind === 'text' ? removeBackslashes(text) : text });
  }
  return tokens;
}

class Parser {
  private readonly tokens: Token[];
  private readonly source: string;
  private position = 0;

  constructor(source: string) {
    this.source = source;
    this.tokens = splitIntoTokens(source);
  }

  parse(): Expression {
    const expression = this.readExpression();
    // Without this check, "a b" would be read as "a" and the rest would be ignored.
    if (this.next.kind !== 'end') this.refuse();
    return expression;
  }

  private get next(): Token {
    return this.tokens[this.position] ?? { kind: 'end', text: '' };
  }

  private refuse(): never {
    throw new Refusal(400, { message: `"${this.next.text}" is unexpected in "${this.source}"` });
  }

  /** Skips the next token if it is this word or sign, and returns whether it was skipped. */
  private takeIfNext(text: string): boolean {
    // A string literal such as '(' has the same text as a sign but must not act as one. The
    // comparison is case-sensitive, so keywords like OVER must be in capitals.
    const isNext = this.next.text === text && this.next.kind !== 'text';
    if (isNext) this.position += 1;
    return isNext;
  }

  private expect(text: string): void {
    if (!this.takeIfNext(text)) this.refuse();
  }

  /**
   * Reads an operation. Stops at the first operator whose precedence isn't higher than
   * `outerPrecedence`.
   */
  private readOperation(outerPrecedence: number): Expression {
    // The right side is read with the precedence of its own operator. In "a - b - c" it stops at
    // the second minus, which gives (a - b) - c. In "a + b * c" the 5 of "*" is higher than the 4
    // of "+", so the right side becomes b * c.
    let left = this.readOperand();
    for (;;) {
      // Unlike other keywords, operators such as AND can be written in either case.
      const operator = this.next.text.toLowerCase();
      // A string literal 'and' isn't an operator.
      const isString = this.next.kind === 'text';
      const precedence = isString ? undefined : precedences[operator];
      if (precedence === undefined || precedence <= outerPrecedence) return left;
      this.position += 1;
      left = { kind: 'operation', operator, left, right: this.readOperation(precedence) };
    }
  }

  private readExpression(): Expression {
    return this.readOperation(LOWEST_PRECEDENCE);
  }

  private readOperand(): Expression {
    const { kind, text } = this.next;
    if (this.takeIfNext('(')) {
      const expression = this.readExpression();
      this.expect(')');
      return expression;
    }
    if (kind === 'sign' || kind === 'end') return this.refuse();
    this.position += 1;
    if (kind === 'number') return { kind: 'value', value: Number(text) };
    if (kind === 'text') return { kind: 'value', value: text };
    if (kind === 'quoted') return { kind: 'name', name: text };
    // NULL is stored as null, so only undefined means that the word isn't a literal.
    const literal = literals.get(text);
    if (literal !== undefined) return { kind: 'value', value: literal };
    // A lambda has exactly one parameter, without parentheses. Its body extends as far as an
    // expression can, up to a comma or a closing parenthesis, for example.
    if (this.takeIfNext('->')) {
      return { kind: 'lambda', parameter: text, body: this.readExpression() };
    }
    if (this.takeIfNext('(')) return this.readCall(text);
    return { kind: 'name', name: text };
  }

  private readArguments(): Expression[] {
    if (this.takeIfNext(')')) return [];
    const args = this.readList();
    this.expect(')');
    return args;
  }

  /**
   * The opening parenthesis has already been skipped. A call followed by OVER becomes a window
   * around that call. PARTITION BY and ORDER BY are both optional but must come in this order.
   */
  private readCall(name: string): Expression {
    const call: Expression = { kind: 'call', name, args: this.readArguments() };
    if (!this.takeIfNext('OVER')) return call;
    this.expect('(');
    const partition = this.takeIfNext('PARTITION') ? this.readAfterBy() : [];
    const order = this.takeIfNext('ORDER') ? this.readAfterBy() : [];
    this.expect(')');
    return { kind: 'window', value: call, partition, order };
  }

  private readAfterBy(): Expression[] {
    this.expect('BY');
    return this.readList();
  }

  /**
   * Requires at least one item, so `readArguments` handles empty parentheses itself.
   */
  private readList(): Expression[] {
    const list = [this.readExpression()];
    while (this.takeIfNext(',')) list.push(this.readExpression());
    return list;
  }
}

export const parseExpression = (source: string): Expression => new Parser(source).parse();
