import { isResellerRole } from '../users/user-rules.model';
import { UserRole } from '../users/user.model';

/** How scopes name a role: "user:agent:profile". */
export type RoleScope = 'admin' | 'manager' | 'agent' | 'custom';
export const roleScopes: readonly RoleScope[] = ['admin', 'manager', 'agent', 'custom'];

const defaultRoleScopes: Partial<Record<string, RoleScope>> = {
  [UserRole.TenantAdmin]: 'admin',
  [UserRole.TenantManager]: 'manager',
  [UserRole.TenantAgent]: 'agent',
};

/** Roles that stand above the tenant have none. */
export function toRoleScope(role: string): RoleScope {
  if (isResellerRole(role)) throw new Error(`not eligible role for scope ${role}`);
  return defaultRoleScopes[role] ?? 'custom';
}
