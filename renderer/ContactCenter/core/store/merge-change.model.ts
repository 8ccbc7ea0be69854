export type Change<Value> = Partial<Value> | ((value: Value) => Partial<Value>);

export const resolveChange = <Value>(change: Change<Value>, value: Value): Partial<Value> =>
  typeof change === 'function' ? change(value) : change;

/** Returns the same object if nothing has changed, so that subscribers are not notified. */
export function mergeChange<Value extends object>(value: Value, change: object): Value {
  const isChanged = Object.keys(change).some(
    (key) => !Object.is(Reflect.get(value, key), Reflect.get(change, key)),
  );
  // No spread syntax, because the build compiles it to a loop that is slow for large entities.
  return isChanged ? Object.assign({}, value, change) : value;
}
