/** Maps each scope, such as "user:agent:profile", to the actions that are granted on it. */
export type ScopeMap = ReadonlyMap<string, ReadonlySet<string>>;

export class InvalidScopeError extends Error {
  override readonly name = 'InvalidScopeError';

  constructor(item: string) {
    super(`Invalid scope source: ${item}`);
  }
}

/**
 * Parses rights such as "user:agent.edit", separated by white space. Throws if a right is invalid.
 */
export function parseScope(source: string): ScopeMap {
  const scopeMap = new Map<string, Set<string>>();
  const rights = source.split(/\s+/).filter((right) => right !== '');
  for (const right of rights) {
    const [scope, action, ...extraParts] = right.split('.');
    if (!scope || !action || extraParts.length > 0) throw new InvalidScopeError(right);
    const actions = scopeMap.get(scope);
    if (actions) actions.add(action);
    else scopeMap.set(scope, new Set([action]));
  }
  return scopeMap;
}

/**
 * A right on the scope "user" also applies to "user:agent". The action "full" includes all other
 * actions.
 */
export function hasRight(scopeMap: ScopeMap, action: string, scope: string): boolean {
  const actions = scopeMap.get(scope);
  if (actions?.has(action) || actions?.has('full')) return true;
  const parentEnd = scope.lastIndexOf(':');
  return parentEnd >= 0 && hasRight(scopeMap, action, scope.slice(0, parentEnd));
}

/** Returns whether two texts list the same rights in the same order, ignoring white space. */
export const isSameScope = (a: string, b: string): boolean =>
  a === b || a.split(/\s+/).join(' ') === b.split(/\s+/).join(' ');
