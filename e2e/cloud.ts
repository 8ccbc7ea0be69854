/*
 * Starts a fresh local cloud for a test and signs users in through the login page. The user is
 * looked up in the cloud's scenario first, so an unknown role or e-mail throws before anything is
 * typed.
 */
import { test as base, type Page } from '@playwright/test';
import { startCloud, type Cloud } from '../dev/cloud/index.ts';

export type User = Cloud['scenario']['users'] extends Map<string, infer Value> ? Value : never;

export type Login = Pick<User, 'email' | 'password'>;

function findUserByRole({ scenario }: Cloud, wantedRoleId: string): User {
  // Takes the first match in the map's order. Users with two-factor sign-in are skipped because
  // signIn fills in only an e-mail and a password.
  const user = [...scenario.users.values()].find(
    ({ roleId, hasTwoFactor, isDeleted }) => roleId === wantedRoleId && !hasTwoFactor && !isDeleted,
  );
  if (!user) throw new Error(`There is no ${wantedRoleId}`);
  return user;
}

function findUserByEmail({ scenario }: Cloud, wantedEmail: string): User {
  const user = [...scenario.users.values()].find(({ email }) => email === wantedEmail);
  if (!user) throw new Error(`There is no ${wantedEmail}`);
  return user;
}

/** Signs in on the console's login page, by default as the first administrator. */
export async function signIn(
  page: Page,
  cloud: Cloud,
  roleIdOrLogin: string | Login = 'TenantAdmin',
): Promise<User> {
  const isRoleId = typeof roleIdOrLogin === 'string';
  const user = isRoleId
    ? findUserByRole(cloud, roleIdOrLogin)
    : findUserByEmail(cloud, roleIdOrLogin.email);
  // A given login is typed as it stands, even if its password differs from the stored one.
  const { email, password } = isRoleId ? user : roleIdOrLogin;
  await page.getByLabel('E-mail').fill(email);
  await page.getByLabel('Password').fill(password);
  await page.keyboard.press('Enter');
  return user;
}

export async function logOut(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'User menu' }).click();
  await page.getByRole('menuitem', { name: 'Log out' }).click();
}

export const test = base.extend<{
  /** A new local cloud for each test. */
  cloud: Cloud;
}>({
  // Whatever follows use() runs once the test has ended.
  cloud: async ({}, use) => {
    const cloud = await startCloud();
    await use(cloud);
    await cloud.stop();
  },
});
