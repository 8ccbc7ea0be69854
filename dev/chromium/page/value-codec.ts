/**
 * Turns a value into one JSON string and rebuilds it from that string. Encoding flattens the value
 * into a list of nodes, each a kind followed by its data, in which arrays and objects refer to
 * their children by index. Decoding starts at node 0 and follows these indexes. Both directions
 * record an array or object before they visit its children, which is what lets circular references
 * survive.
 */
type Node = [kind: string, ...rest: unknown[]];

export type ValueCodec = { encode: (value: unknown) => string; decode: (text: string) => unknown };

/**
 * Creates functions that convert values to JSON and back, like Electron's structured clone. Dates,
 * errors, undefined and circular values are preserved, but functions cause an error. The code of
 * `createValueCodec` is also sent to the page as text, so it can't use imports or outer variables.
 */
export function createValueCodec(): ValueCodec {
  const encode = (source: unknown): string => {
    const nodes: Node[] = [];
    const nodeIndexes = new Map<unknown, number>();
    const toNode = (value: unknown): Node => {
      if (value === undefined) return ['undefined'];
      if (typeof value === 'bigint') return ['bigint', String(value)];
      // JSON would write NaN and the infinities as null, so they travel as text.
      if (typeof value === 'number' && !Number.isFinite(value)) return ['number', String(value)];
      if (value === null || typeof value !== 'object') return ['plain', value];
      if (value instanceof Date) return ['date', value.getTime()];
      if (value instanceof Error) return ['error', value.name, value.message, value.stack];
      if (Array.isArray(value)) return ['array', ...value.map(addNode)];
      // After the clone, a class instance is a plain object and passes. A Map or Set doesn't pass,
      // because Object.entries would find nothing in it and its content would vanish silently.
      if (Object.prototype.toString.call(value) === '[object Object]') {
        return ['object', ...Object.entries(value).map(([key, item]) => [key, addNode(item)])];
      }
      throw new Error(`The bridge of the development build carries no ${value.constructor.name}.`);
    };
    // Equal primitives and repeated references share one node. For example, { a: 1, b: 1 } becomes
    // [["object",["a",1],["b",1]],["plain",1]], where the 1 after each key is an index, not the
    // value.
    const addNode = (value: unknown): number => {
      const existingIndex = nodeIndexes.get(value);
      if (existingIndex !== undefined) return existingIndex;
      const index = nodes.length;
      nodeIndexes.set(value, index);
      nodes.push(['undefined']); // Reserves the index, because `toNode` adds more nodes.
      nodes[index] = toNode(value);
      return index;
    };
    // The clone throws on functions. The source gets index 0, where decoding starts, because the
    // list is still empty here.
    addNode(structuredClone(source));
    return JSON.stringify(nodes);
  };

  const decode = (text: string): unknown => {
    const nodes: Node[] = JSON.parse(text);
    const decodedValues = new Map<number, unknown>();
    const storeValue = <Value>(index: number, value: Value): Value => {
      decodedValues.set(index, value);
      return value;
    };
    const decodeNode = (index: number): unknown => {
      if (decodedValues.has(index)) return decodedValues.get(index);
      const [kind, ...rest] = nodes[index] ?? ['undefined'];
      switch (kind) {
        case 'plain':
          return rest[0];
        case 'bigint':
          return BigInt(String(rest[0]));
        case 'number':
          return Number(rest[0]);
        case 'date':
          return storeValue(index, new Date(Number(rest[0])));
        case 'error': {
          const [name, message, stack] = rest;
          // The class isn't restored: a TypeError comes back as a plain Error whose name is
          // TypeError.
          return storeValue(index, Object.assign(new Error(String(message)), { name, stack }));
        }
        case 'array': {
          // Stored while still empty, so that an item that points back to this index gets this
          // same list instead of recursing forever.
          const list: unknown[] = storeValue(index, []);
          for (const item of rest) list.push(decodeNode(Number(item)));
          return list;
        }
        case 'object': {
          const record: Record<string, unknown> = storeValue(index, {});
          for (const [key, item] of rest as [string, number][]) record[key] = decodeNode(item);
          return record;
        }
        default:
          return undefined;
      }
    };
    return decodeNode(0);
  };

  return { encode, decode };
}
