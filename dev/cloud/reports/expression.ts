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
const precedence: Record<string, number> = {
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
const literals = new Map<string, boolean | null>([
  ['NULL', null],
  ['TRUE', true],
  ['FALSE', false],
]);

type Token = { kind: 'number' | 'text' | 'quoted' | 'word' | 'sign' | 'end'; text: string };

function tokenize(source: string): Token[] {
  const pattern =
    /\s*(?:(?<number>\d+(?:\.\d+)?)|'(?<text>(?:[^'\\]|\\.)*)'|`(?<quoted>[^`]+)`|(?<word>[A-Za-z_]\w*)|(?<sign>->|==|!=|<=|>=|[-+*/%(),=<>])|(?<end>$))/y;
  const tokens: Token[] = [];
  while (tokens.at(-1)?.kind !== 'end') {
    const place = pattern.lastIndex;
    const groups = pattern.exec(source)?.groups;
    const [found] = Object.entries(groups ?? {}).filter(([, text]) => text !== undefined);
    if (!found) throw new Refusal(400, { message: `"${source.slice(place)}" can't be read` });
    const [kind, text] = found as [Token['kind'], string];
    tokens.push({ kind, text: kind === 'text' ? text.replace(/\\(.)/g, '$1') : text });
  }
  return tokens;
}

class Parser {
  private readonly tokens: Token[];
  private readonly source: string;
  private place = 0;

  constructor(source: string) {
    this.source = source;
    this.tokens = tokenize(source);
  }

  parse(): Expression {
    const expression = this.readOperation(0);
    if (this.next.kind !== 'end') this.refuse();
    return expression;
  }

  private get next(): Token {
    return this.tokens[this.place] ?? { kind: 'end', text: '' };
  }

  private refuse(): never {
    throw new Refusal(400, { message: `"${this.next.text}" is unexpected in "${this.source}"` });
  }

  private take(text: string): boolean {
    const isNext = this.next.text === text && this.next.kind !== 'text';
    if (isNext) this.place += 1;
    return isNext;
  }

  private expect(text: string): void {
    if (!this.take(text)) this.refuse();
  }

  private readOperation(weakest: number): Expression {
    let left = this.readOperand();
    for (;;) {
      const operator = this.next.text.toLowerCase();
      const strength = this.next.kind === 'text' ? undefined : precedence[operator];
      if (strength === undefined || strength <= weakest) return left;
      this.place += 1;
      left = { kind: 'operation', operator, left, right: this.readOperation(strength) };
    }
  }

  private readOperand(): Expression {
    const { kind, text } = this.next;
    if (this.take('(')) {
      const inner = this.readOperation(0);
      this.expect(')');
      return inner;
    }
    this.place += 1;
    if (kind === 'number') return { kind: 'value', value: Number(text) };
    if (kind === 'text') return { kind: 'value', value: text };
    if (kind === 'quoted') return { kind: 'name', name: text };
    if (kind !== 'word') {
      this.place -= 1;
      return this.refuse();
    }
    const literal = literals.get(text);
    if (literal !== undefined) return { kind: 'value', value: literal };
    if (this.take('->')) return { kind: 'lambda', parameter: text, body: this.readOperation(0) };
    return this.take('(') ? this.readCall(text) : { kind: 'name', name: text };
  }

  private readCall(name: string): Expression {
    const call: Expression = { kind: 'call', name, args: this.take(')') ? [] : this.readList() };
    if (call.args.length > 0) this.expect(')');
    if (!this.take('OVER')) return call;
    this.expect('(');
    const partition = this.take('PARTITION') ? this.readAfterBy() : [];
    const order = this.take('ORDER') ? this.readAfterBy() : [];
    this.expect(')');
    return { kind: 'window', value: call, partition, order };
  }

  private readAfterBy(): Expression[] {
    this.expect('BY');
    return this.readList();
  }

  private readList(): Expression[] {
    const list = [this.readOperation(0)];
    while (this.take(',')) list.push(this.readOperation(0));
    return list;
  }
}

export const parseExpression = (source: string): Expression => new Parser(source).parse();
