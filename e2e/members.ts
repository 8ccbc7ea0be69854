import type { Locator, Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import type { User } from './cloud.ts';
import { button, toast } from './controls.ts';
import { expect } from './page.ts';

export const nameOf = ({ firstName, lastName }: User): string => `${firstName} ${lastName}`;

export const row = (page: Page, user: User): Locator =>
  page.locator('app-user-list-item', { hasText: nameOf(user) });

/** Clicks and waits for a toast. The wait starts first, because toasts soon disappear. */
export async function clickFor(target: Locator, text: string): Promise<void> {
  await Promise.all([expect(toast(target.page(), text)).toBeVisible(), target.click()]);
}

export async function openMembers(page: Page): Promise<void> {
  await button(page, 'Team').click();
  await page.getByRole('menuitem', { name: 'Members' }).click();
  await expect(page.locator('app-user-list-item').first()).toBeVisible();
}

/** Filters the list so that it only contains this member. */
export async function filterByName(page: Page, user: User): Promise<void> {
  await page.getByRole('searchbox').first().fill(nameOf(user));
  await expect(page.locator('app-user-list-item')).toHaveCount(1);
}

export async function chooseAction(page: Page, user: User, action: string): Promise<void> {
  await row(page, user).hover();
  await button(row(page, user), action).click();
}

export const selectUser = (page: Page, user: User): Promise<void> =>
  page.getByRole('checkbox', { name: `Select ${nameOf(user)}` }).check();

export const openSection = (page: Page, name: string): Promise<void> =>
  page.getByRole('navigation', { name: 'Sections' }).getByRole('button', { name }).click();

/** Returns the member's current data in the cloud. */
export function readUser(cloud: Cloud, { guid }: User): User {
  const user = cloud.scenario.users.get(guid);
  if (!user) throw new Error('There is no such member');
  return user;
}

/** Returns `count` members who pass `isWanted`. Leaves out members with unusual settings. */
export function findMembers<Count extends number>(
  cloud: Cloud,
  count: Count,
  isWanted: (user: User) => boolean,
): User[] & { length: Count } {
  const members = [...cloud.scenario.users.values()].filter(
    (user) => hasUsualSettings(user) && isWanted(user),
  );
  if (members.length < count) throw new Error(`Only ${members.length} members are so`);
  return members.slice(0, count) as User[] & { length: Count };
}

const hasUsualSettings = (user: User): boolean =>
  !user.isDeleted &&
  !user.isLegacy &&
  user.mayChangePassword &&
  user.passwordHelp === 'SetPassword' &&
  !!user.emergencyAddress;

/** Whether the member is an agent who has signed in before and may use some business numbers. */
export const isAgent = ({ roleId, access, lastLogin }: User): boolean =>
  roleId === 'TenantAgent' && access.calls.length > 0 && !!lastLogin;
