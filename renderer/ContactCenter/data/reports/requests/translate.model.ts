/**
 * Translates the values of a filter for a service. One that the service doesn't know fails the
 * request, since leaving it out would change what the filter means.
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
