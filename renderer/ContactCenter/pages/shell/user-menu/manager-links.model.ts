import type { ConfigDocument } from '@core/config/config-document.model';
import { isResellerRole } from '@data/users/user-rules.model';
import { UserRole } from '@data/users/user.model';

/**
 * Returns the links that let a manager leave another user's account. Both are empty for users in
 * their own account.
 */
export function getManagerLinks(
  { managerInfo, authInfo }: Partial<Pick<ConfigDocument, 'managerInfo' | 'authInfo'>>,
  webuiBaseUrl: string,
): { quitTenantManagementLink: string; quitUserManagementLink: string } {
  if (!managerInfo) return { quitTenantManagementLink: '', quitUserManagementLink: '' };
  const { managerRole } = managerInfo;
  const query = isResellerRole(managerRole) ? `?InstanceId=${authInfo?.tenantId}` : '';
  return {
    quitTenantManagementLink: managerRole === UserRole.SuperAdmin ? webuiBaseUrl : '',
    quitUserManagementLink: `${webuiBaseUrl}/Manage/AuthRedirect${query}`,
  };
}
