type Node = [kind: string, ...rest: unknown[]];

export type ValueCodec = { encode: (value: unknown) => string; decode: (text: string) => unknown };

/**
 * Creates functions that convert values to JSON and back, like Electron's structured clone. Dates,
 * errors, undefined and circular values are preserved, but functions cause an error. The page gets
 * this function as text, so it can't use anything from outside itself.
 */
export function createValueCodec(): ValueCodec {
  const encode = (source: unknown): string => {
    const nodes: Node[] = [];
    const known = new Map<unknown, number>();
    const describe = (value: unknown): Node => {
      if (value === undefined) return ['undefined'];
      if (typeof value === 'bigint') return ['bigint', String(value)];
      if (typeof value === 'number' && !Number.isFinite(value)) return ['number', String(value)];
      if (value === null || typeof value !== 'object') return ['plain', value];
      if (value instanceof Date) return ['date', value.getTime()];
      if (value instanceof Error) return ['error', value.name, value.message, value.stack];
      if (Array.isArray(value)) return ['array', ...value.map(add)];
      if (Object.prototype.toString.call(value) === '[object Object]') {
        return ['object', ...Object.entries(value).map(([key, item]) => [key, add(item)])];
      }
      throw new Error(`The bridge of the development build carries no ${value.constructor.name}.`);
    };
    const add = (value: unknown): number => {
      const index = known.get(value) ?? nodes.length;
      if (index < nodes.length) return index;
      known.set(value, index);
      // The entry must exist before its parts are added, because they may refer to it.
      nodes.push(['undefined']);
      nodes[index] = describe(value);
      return index;
    };
    add(structuredClone(source));
    return JSON.stringify(nodes);
  };

  const decode = (text: string): unknown => {
    const nodes: Node[] = JSON.parse(text);
    const done = new Map<number, unknown>();
    const keep = <Value>(index: number, value: Value): Value => {
      done.set(index, value);
      return value;
    };
    const read = (index: number): unknown => {
      if (done.has(index)) return done.get(index);
      const [kind, ...rest] = nodes[index] ?? ['undefined'];
      switch (kind) {
        case 'plain':
          return rest[0];
        case 'bigint':
          return BigInt(String(rest[0]));
        case 'number':
          return Number(rest[0]);
        case 'date':
          return keep(index, new Date(Number(rest[0])));
        case 'error': {
          const [name, message, stack] = rest;
          return keep(index, Object.assign(new Error(String(message)), { name, stack }));
        }
        case 'array': {
          const list: unknown[] = keep(index, []);
          for (const item of rest) list.push(read(Number(item)));
          return list;
        }
        case 'object': {
          const record: Record<string, unknown> = keep(index, {});
          for (const [key, item] of rest as [string, number][]) record[key] = read(item);
          return record;
        }
        default:
          return undefined;
      }
    };
    return read(0);
  };

  return { encode, decode };
}
