import { expect, test } from './page.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

test('a client is called from the search, and the members of the conference are listed', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await waitForLine(cloud);
  const clients = [...cloud.scenario.contacts.all()].filter(({ isAutomatic }) => !isAutomatic);
  const [first, second] = clients.map(({ firstName, lastName, channels }) => ({
    name: `${firstName} ${lastName}`,
    phone: channels[0]?.phone?.replace('+1', '') ?? '',
  }));
  const find = async (client: typeof first, action: string) => {
    const field = softphone(page).getByRole('textbox', { name: 'Phone number' });
    await field.fill(client?.phone ?? '');
    const row = softphone(page).getByRole('listitem').filter({ hasText: client?.name });
    await row.hover();
    await row.getByRole('button', { name: action }).click();
  };
  await press(page, 'Dial pad');
  await find(first, 'Call');
  await expect(card(page)).toContainText(first?.name ?? '');
  await press(page, 'Add to Call');
  await find(second, 'Add to Call');
  await press(page, 'Merge');
  await card(page).getByRole('button', { name: first?.name }).click();
  await expect(page.getByRole('menu')).toContainText('3 members');
});

test('a campaign call is skipped, and another one closed with its outcome', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const campaignName = 'Maintenance plan renewals';
  cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 1 });
  await expect(card(page)).toContainText(campaignName);
  await press(page, 'Skip');
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();

  cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 2 });
  await press(page, 'Call');
  await press(page, 'Hang up');
  const confirm = card(page).getByRole('button', { name: 'Confirm' });
  await expect(confirm).toBeDisabled();
  await card(page).getByRole('radio', { name: 'Plan renewed' }).check();
  await card(page).getByRole('checkbox', { name: 'Do not call list' }).check();
  await confirm.click();
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();

  const { agentDispositions, campaignDoNotCall } = cloud.scenario.dialer;
  const outcome = agentDispositions.find(({ name }) => name === 'Plan renewed');
  const wrapUps = () => cloud.telephony.wrapUps().map((wrapUp) => wrapUp.AgentDisposition);
  await expect.poll(wrapUps).toEqual([outcome?.guid]);
  expect(campaignDoNotCall.size).toBe(1);
});
