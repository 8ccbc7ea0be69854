import type { Page } from '@playwright/test';
import { expect, test } from './page.ts';
import { card as call, press, softphone, waitForLine } from './softphone.ts';

const card = (page: Page) => page.locator('app-contact-info');
const field = (page: Page, name: string) => card(page).getByRole('textbox', { name });
const button = (page: Page, name: string) => card(page).getByRole('button', { name, exact: true });
const openRow = (page: Page) => page.locator('[aria-current=true]');

test('an unknown caller becomes a client while the call goes on', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: '+13125559876', businessNumber: '+15125550100' });
  await press(page, 'Answer');
  await expect(openRow(page)).toContainText('+1 312 555 9876');

  await card(page).getByRole('button', { name: 'Add name & save' }).click();
  await field(page, 'First name').fill('Abby');
  await press(page, 'Hold');
  await expect(openRow(page)).toContainText('on hold');
  await button(page, 'Save').click();
  await expect(openRow(page)).toContainText('Abby');

  await button(page, 'Add number').click();
  await expect(field(page, 'Phone number').last()).toBeFocused();
  await field(page, 'Phone number').last().fill('312 555 9877');
  await press(page, 'Resume');
  await expect(openRow(page)).not.toContainText('on hold');
  await button(page, 'Save').click();
  await expect(button(page, 'Add number')).toBeEnabled();
  await expect(field(page, 'Phone number')).toHaveCount(2);
  await press(page, 'Hang up');
  await expect(call(page)).not.toContainText('Abby');

  await page.getByRole('tab', { name: 'Clients' }).click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Abby' })).toBeVisible();
});

test('a number that somebody else has leads to them', async ({ page, cloud, logIn }) => {
  await logIn();
  const owner = cloud.scenario.contacts.all().find(({ firstName }) => firstName === 'Rosalind');
  await page.locator('app-options-menu button').click();
  await page.getByRole('menuitem', { name: 'Add client' }).click();
  await field(page, 'First name').fill('Lena');
  await button(page, 'Save').first().click();
  await field(page, 'Phone number').fill(owner?.channels[0]?.phone ?? '');
  await button(page, 'Save').click();
  await button(page, 'Add').click();
  await expect(card(page)).toContainText('Number already exists');
  await button(page, 'Open contact').click();
  await expect(openRow(page)).toContainText('Rosalind Sevenoaks');
  await expect(openRow(page)).toBeInViewport();
  await expect(card(page)).toContainText('Rosalind Sevenoaks');
});

test('a manager sets the service level, and an agent has no figures', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  const strip = page.locator('app-supervisor-statistics');
  await strip.getByRole('button', { name: '15 min' }).click();
  await page.getByRole('menuitem', { name: '60 min' }).click();
  await strip.getByRole('button', { name: 'Threshold setting' }).click();
  await strip.getByRole('spinbutton').fill('45');
  await strip.getByRole('button', { name: 'Save' }).click();
  await expect(strip).toContainText(/\d%/);
  cloud.control.forgetRequests();
  await page.reload();
  await expect(strip).toContainText(/\d%/);
  await expect(strip.getByRole('button', { name: '60 min' })).toBeVisible();
  const [request, ...others] = cloud.control.requests('*/supervisor/statistics');
  expect(request?.url).toContain('serviceLevelThreshold=45&serviceLevelPeriodInMin=60');
  expect(others).toEqual([]);

  cloud.control.changeRole({ userGuid, roleId: 'TenantAgent' });
  await page.reload();
  await expect(softphone(page)).toBeVisible();
  await expect(strip).toBeHidden();
});
