export type Change<Value> = Partial<Value> | ((value: Value) => Partial<Value>);

export const resolveChange = <Value>(change: Change<Value>, value: Value): Partial<Value> =>
  typeof change === 'function' ? change(value) : change;

/** Keeps the object itself when the change brings nothing new, so that nobody is woken for it. */
export function mergeChange<Value extends object>(value: Value, change: object): Value {
  const isChanged = Object.keys(change).some(
    (key) => !Object.is(Reflect.get(value, key), Reflect.get(change, key)),
  );
  return isChanged ? { ...value, ...change } : value;
}
