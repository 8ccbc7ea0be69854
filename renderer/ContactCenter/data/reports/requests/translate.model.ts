/**
 * Translates filter values for a service. Throws if a value has no translation, because leaving it
 * out would change the result.
 */
export const translate = <Value extends string, Result>(
  values: readonly Value[] | undefined,
  table: Readonly<Partial<Record<Value, Result>>>,
  noun: string,
): Result[] | undefined =>
  values?.map((value) => {
    const result = table[value];
    if (result === undefined) throw new Error(`unsupported ${noun}: ${value}`);
    return result;
  });
