/*
 * Checks the softphone where calls meet stored data: clients found by search, outcomes of campaign
 * calls, and business numbers. Tests act through the card or the dial pad, then read the result
 * from the page, the recorded wrap-ups or the dialer's lists. Results that reach the cloud with a
 * delay are polled.
 */
import { expect, test } from './page.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

test('an agent calls a client from the search, and sees the members of a conference', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await waitForLine(cloud);
  const clients = [...cloud.scenario.contacts.all()].filter(({ isAutomatic }) => !isAutomatic);
  // Drops the country code, so +15125558001 is searched for as 5125558001.
  const [first, second] = clients.map(({ firstName, lastName, channels }) => ({
    name: `${firstName} ${lastName}`,
    phone: channels[0]?.phone?.replace('+1', '') ?? '',
  }));
  // Searches by phone number but picks the row by name, so the search must connect the two. The
  // action is the name of the button in that row.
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
  // The three members are the agent and the two clients.
  await expect(page.getByRole('menu')).toContainText('3 members');
});

test('an agent skips a campaign call, and completes another one with its outcome', async ({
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
  // Waits until the skipped call has gone, so the next steps can't act on its card.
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
  // Exactly one wrap-up is expected, so the skipped call must not have produced any.
  await expect.poll(wrapUps).toEqual([outcome?.guid]);
  expect(campaignDoNotCall.size).toBe(1);
});

test('an agent must select the outcome of a campaign call even if the client left during a consultation', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const campaignName = 'Maintenance plan renewals';
  const guid = cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 1 });
  await press(page, 'Call');
  await press(page, 'Add to Call');
  const consultant = '+15125558002';
  await softphone(page).getByRole('textbox', { name: 'Phone number' }).fill(consultant);
  await page.keyboard.press('Enter');
  // Tells whether the consultant hears the agent. Missing data counts as 0, so the probe can be
  // polled before the consultant answers.
  const isConsultantSpokenTo = () =>
    (cloud.telephony.listen(guid)[0]?.heard[consultant]?.['agent'] ?? 0) > 0.02;
  await expect.poll(isConsultantSpokenTo).toBe(true);

  const call = cloud.scenario.journal.get(guid);
  // Only entries of the kind "call" are accepted here, which lets TypeScript allow `clientNumber`
  // below.
  if (call?.kind !== 'call') throw new Error('The campaign call was not recorded');
  cloud.telephony.leave(call.clientNumber);
  await expect(softphone(page).locator('app-webphone-call')).toHaveCount(1);
  // The client's departure must leave the consultation running. Only after the agent hangs up is
  // the outcome selected.
  expect(isConsultantSpokenTo()).toBe(true);
  await press(page, 'Hang up');
  await card(page).getByRole('radio', { name: 'Plan renewed' }).check();
  await card(page).getByRole('button', { name: 'Confirm' }).click();
  await expect.poll(() => cloud.telephony.wrapUps().length).toBe(1);
});

test('the softphone reports missing business numbers, but not if they only failed to load', async ({
  page,
  cloud,
  logIn,
}) => {
  const notice = softphone(page).getByText('Business number is required');
  // Set before the login, so that even the first request for the numbers fails.
  const failure = cloud.control.addRule({ path: '/v4/numbers', answer: { status: 500 } });
  await logIn();
  const countRequests = () => cloud.control.requests('/v4/numbers').length;
  // At least three requests mean that failures have been received and retried, so the hidden
  // notice below isn't just a page that hasn't asked yet.
  await expect.poll(countRequests).toBeGreaterThan(2);
  await expect(notice).toBeHidden();
  // The numbers are removed while requests still fail. In the opposite order, a retry could load
  // the old numbers first.
  cloud.control.changeNumbers({ remove: [...cloud.scenario.numbers.keys()] });
  cloud.control.removeRules([failure]);
  await expect(notice).toBeVisible({ timeout: 60_000 }); // The pauses between retries grow.
  await expect(softphone(page).getByRole('link', { name: 'select a phone number' })).toBeVisible();
});
