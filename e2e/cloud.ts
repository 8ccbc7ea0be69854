import { test as base, type Page } from '@playwright/test';
import { startCloud, type Cloud } from '../dev/cloud/index.ts';

export type User = Cloud['scenario']['users'] extends Map<string, infer Value> ? Value : never;

/** Fills in the console's login page, as the first user of that role, and answers whom. */
export async function signIn(page: Page, cloud: Cloud, roleId = 'TenantAdmin'): Promise<User> {
  const user = [...cloud.scenario.users.values()].find(
    (candidate) => candidate.roleId === roleId && !candidate.hasTwoFactor && !candidate.isDeleted,
  );
  if (!user) throw new Error(`Nobody has the role ${roleId}`);
  await page.getByLabel('E-mail').fill(user.email);
  await page.getByLabel('Password').fill(user.password);
  await page.keyboard.press('Enter');
  return user;
}

export async function logOut(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Menu of' }).click();
  await page.getByRole('menuitem', { name: 'Log out' }).click();
}

export const test = base.extend<{
  /** A local cloud for this test alone. */
  cloud: Cloud;
}>({
  cloud: async ({}, use) => {
    const cloud = await startCloud();
    await use(cloud);
    await cloud.stop();
  },
});
