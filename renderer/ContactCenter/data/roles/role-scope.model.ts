import { isResellerRole } from '../users/user-rules.model';
import { UserRole } from '../users/user.model';

/** The part of a scope that names a role, as in "user:agent:profile". */
export type RoleScope = 'admin' | 'manager' | 'agent' | 'custom';
export const roleScopes: readonly RoleScope[] = ['admin', 'manager', 'agent', 'custom'];

const defaultRoleScopes: Partial<Record<string, RoleScope>> = {
  [UserRole.TenantAdmin]: 'admin',
  [UserRole.TenantManager]: 'manager',
  [UserRole.TenantAgent]: 'agent',
};

/** Throws for reseller roles, because they don't belong to the tenant. */
export function toRoleScope(role: string): RoleScope {
  if (isResellerRole(role)) throw new Error(`not eligible role for scope ${role}`);
  return defaultRoleScopes[role] ?? 'custom';
}
