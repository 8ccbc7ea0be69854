export type Change<Value> = Partial<Value> | ((value: Value) => Partial<Value>);

export const resolveChange = <Value>(change: Change<Value>, value: Value): Partial<Value> =>
  typeof change === 'function' ? change(value) : change;

/** Returns the same object if nothing has changed, so that subscribers are not notified. */
export function mergeChange<Value extends object>(value: Value, change: object): Value {
  const isChanged = Object.keys(change).some(
    (key) => !Object.is(Reflect.get(value, key), Reflect.get(change, key)),
  );
  // Uses `Object.assign`, because the build compiles spread syntax to a loop that is slow for large
  // entities.
  return isChanged ? Object.assign({}, value, change) : value;
}
