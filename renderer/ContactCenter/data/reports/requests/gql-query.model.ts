export type GqlQuery = { query: string; variables: Record<string, unknown> };

export type GqlVariable = { type: string; value: unknown };

/** Converts paths such as "callInfo.origin" to a field selection in a GraphQL query. */
function selectFields(paths: readonly string[]): string {
  const subpathsByField = new Map<string, string[]>();
  for (const path of paths) {
    const [field = '', ...subfields] = path.split('.');
    const subpaths = subpathsByField.get(field) ?? [];
    if (subfields.length) subpaths.push(subfields.join('.'));
    subpathsByField.set(field, subpaths);
  }
  const selections = Array.from(subpathsByField, ([field, subpaths]) =>
    subpaths.length ? `${field} ${selectFields(subpaths)}` : field,
  );
  return `{ ${selections.join(', ')} }`;
}

/** Builds a query for one field of the API. The variables become the arguments of that field. */
export function buildQuery(
  field: string,
  variables: Record<string, GqlVariable>,
  paths: readonly string[],
): GqlQuery {
  const variableEntries = Object.entries(variables);
  const declarations = variableEntries.map(([name, { type }]) => `$${name}: ${type}`).join(', ');
  const fieldArguments = variableEntries.map(([name]) => `${name}: $${name}`).join(', ');
  return {
    query: `query (${declarations}) { ${field}(${fieldArguments}) ${selectFields(paths)} }`,
    variables: Object.fromEntries(variableEntries.map(([name, { value }]) => [name, value])),
  };
}
