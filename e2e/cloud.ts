import { test as base, type Page } from '@playwright/test';
import { startCloud, type Cloud } from '../dev/cloud/index.ts';

export type User = Cloud['scenario']['users'] extends Map<string, infer Value> ? Value : never;

export type Login = Pick<User, 'email' | 'password'>;

function findUser({ scenario }: Cloud, who: string | Login): User {
  const user = [...scenario.users.values()].find(({ email, roleId, hasTwoFactor, isDeleted }) =>
    typeof who === 'string' ? roleId === who && !hasTwoFactor && !isDeleted : email === who.email,
  );
  if (!user) throw new Error(`There is no ${typeof who === 'string' ? who : who.email}`);
  return user;
}

/** Signs in on the console's login page: with the given login, or as the first user with a role. */
export async function signIn(
  page: Page,
  cloud: Cloud,
  who: string | Login = 'TenantAdmin',
): Promise<User> {
  const user = findUser(cloud, who);
  const { email, password } = typeof who === 'string' ? user : who;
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
  cloud: async ({}, use) => {
    const cloud = await startCloud();
    await use(cloud);
    await cloud.stop();
  },
});
