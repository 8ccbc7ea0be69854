/** From each scope, a path such as "user:agent:profile", to the actions granted on it. */
export type ScopeMap = ReadonlyMap<string, ReadonlySet<string>>;

export class InvalidScopeError extends Error {
  override readonly name = 'InvalidScopeError';

  constructor(item: string) {
    super(`Invalid scope source: ${item}`);
  }
}

/** Reads items such as "user:agent.edit", separated by white space. One bad item fails them all. */
export function parseScope(source: string): ScopeMap {
  const scopeMap = new Map<string, Set<string>>();
  for (const item of source.split(/\s+/).filter(Boolean)) {
    const [scope, action, ...others] = item.split('.');
    if (!scope || !action || others.length) throw new InvalidScopeError(item);
    const actions = scopeMap.get(scope);
    if (actions) actions.add(action);
    else scopeMap.set(scope, new Set([action]));
  }
  return scopeMap;
}

/** What a scope grants holds below it too, and "full" stands for every action. */
export function hasRight(scopeMap: ScopeMap, action: string, scope: string): boolean {
  const actions = scopeMap.get(scope);
  if (actions?.has(action) || actions?.has('full')) return true;
  const parentEnd = scope.lastIndexOf(':');
  return parentEnd >= 0 && hasRight(scopeMap, action, scope.slice(0, parentEnd));
}

/** The order of the items counts, the white space between them doesn't. */
export const isSameScope = (a: string, b: string): boolean =>
  a === b || a.split(/\s+/).join(' ') === b.split(/\s+/).join(' ');
