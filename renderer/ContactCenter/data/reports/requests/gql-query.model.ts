export type GqlQuery = { query: string; variables: Record<string, unknown> };

export type GqlVariable = { type: string; value: unknown };

/** Converts paths such as "callInfo.origin" to a field selection in a GraphQL query. */
function selectFields(paths: readonly string[]): string {
  const fields = new Map<string, string[]>();
  for (const path of paths) {
    const [name = '', ...rest] = path.split('.');
    const inner = fields.get(name) ?? [];
    if (rest.length) inner.push(rest.join('.'));
    fields.set(name, inner);
  }
  const selections = Array.from(fields, ([name, inner]) =>
    inner.length ? `${name} ${selectFields(inner)}` : name,
  );
  return `{ ${selections.join(', ')} }`;
}

/** Builds a query for one field of the API. The variables become the arguments of that field. */
export function buildQuery(
  field: string,
  variables: Record<string, GqlVariable>,
  paths: readonly string[],
): GqlQuery {
  const entries = Object.entries(variables);
  const declarations = entries.map(([name, { type }]) => `$${name}: ${type}`).join(', ');
  const parameters = entries.map(([name]) => `${name}: $${name}`).join(', ');
  return {
    query: `query (${declarations}) { ${field}(${parameters}) ${selectFields(paths)} }`,
    variables: Object.fromEntries(entries.map(([name, { value }]) => [name, value])),
  };
}
