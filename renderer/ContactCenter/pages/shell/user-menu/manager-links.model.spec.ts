/*
 * Checks both links for three manager roles and for a user without a manager.
 */
import type { AuthInfo } from '@core/config/config-document.model';
import { getManagerLinks } from './manager-links.model';

/**
 * The cast is enough because the links use only the tenant id.
 */
const authInfo = { tenantId: 'T7' } as AuthInfo;
const quitUser = 'https://console.test/Panel/Manage/AuthRedirect';

it.each([
  ['SuperAdmin', 'https://console.test/Panel', `${quitUser}?InstanceId=T7`],
  ['ResellerUser', '', `${quitUser}?InstanceId=T7`],
  ['TenantAdmin', '', quitUser],
  [undefined, '', ''],
])('returns the links that end a session of %s', (managerRole, tenantLink, userLink) => {
  // An undefined role means no manager at all, which must give two empty links.
  const managerInfo = managerRole
    ? { managerRole, managerUserId: '1', managerName: 'Ann' }
    : undefined;
  expect(getManagerLinks({ managerInfo, authInfo }, 'https://console.test/Panel')).toEqual({
    quitTenantManagementLink: tenantLink,
    quitUserManagementLink: userLink,
  });
});
