/*
 * Checks how the softphone copes with overlapping calls, hasty clicks, reloads and campaign calls.
 * Tests start calls through `cloud.telephony`, act on the card in front, and compare the page with
 * the audio, wrap-ups and do-not-call entries that the cloud holds. The guid of a call links the
 * two sides: `isHeard` turns it into a probe that `expect.poll` repeats until the audio is as
 * expected. These waits keep the calls in a known order, since a new call changes which card is in
 * front.
 */
import type { Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { findTwoClients, openClient } from './clients.ts';
import { toast } from './controls.ts';
import { expect, test } from './page.ts';
import { card, isHeard, press, softphone, waitForLine } from './softphone.ts';

const businessNumber = '+15125550100';
/**
 * The numbers differ in their last digits, so "8001", "8002" and "8003" are enough to tell the
 * cards apart.
 */
const [ann, bob, cid] = ['+15125558001', '+15125558002', '+15125558003'];

/** Calls the agent, and waits until the call's card is in front. Returns the call's guid. */
async function ring(page: Page, cloud: Cloud, userGuid: string, from: string): Promise<string> {
  const guid = cloud.telephony.placeCall({ userGuid, from, businessNumber });
  // Compares only the last four digits, for example "8002" for +15125558002, so the check doesn't
  // depend on how the card formats a number.
  await expect(card(page)).toContainText(from.slice(-4));
  return guid;
}

/** Returns the centre of a button, to click there even after the button has changed. */
async function findCentre(page: Page, name: string) {
  // Measures the button once. The result is null if the button isn't visible, and it isn't updated
  // when the card changes later.
  const box = await card(page).getByRole('button', { name, exact: true }).boundingBox();
  if (!box) throw new Error(`There is no button "${name}"`);
  // A button at x = 100 with a width of 40 gives 120. `as const` makes the result a pair, which
  // can be spread into `page.mouse.click`.
  return [box.x + box.width / 2, box.y + box.height / 2] as const;
}

test('when a third caller hangs up, the buttons control the call with the current client', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const waiting = await ring(page, cloud, userGuid, ann);
  await press(page, 'Answer');
  // Waits until the call is connected. Otherwise, its card could cover the card of the next call.
  await expect.poll(isHeard(cloud, waiting, ann)).toBe(true);
  const talking = await ring(page, cloud, userGuid, bob);
  // Puts Ann on hold, so from here on there is one waiting and one active call.
  await press(page, 'Hold & Answer');
  await expect.poll(isHeard(cloud, talking, bob)).toBe(true);
  await ring(page, cloud, userGuid, cid);
  cloud.telephony.leave(cid);

  // Waits until the third caller's card has gone and Bob's is in front again. Otherwise, "Mute"
  // could be pressed too early.
  await expect(card(page)).toContainText('8002');
  await press(page, 'Mute');
  // Checks the audio and not the button, because the button could change while the command went to
  // another call.
  await expect.poll(isHeard(cloud, talking, bob)).toBe(false);
  await press(page, 'Hang up');
  await expect(card(page)).toContainText('8001');
  // Ann isn't connected again by herself when Bob's call ends; the agent has to resume her call.
  await press(page, 'Resume');
  await expect.poll(isHeard(cloud, waiting, ann)).toBe(true);
});

test('a click never ends a call that appeared just before it', async ({ page, cloud, logIn }) => {
  // A new call card ignores clicks for a moment. That must also work with reduced motion.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const count = () => page.locator('app-webphone-call').count();

  // A double click on one of two ringing calls.
  await ring(page, cloud, userGuid, ann);
  await ring(page, cloud, userGuid, bob);
  // The delay stretches the double click, so its second half can land after Bob's card has gone
  // and Ann's has come up in the same place. Ann's call must survive that.
  await card(page).getByRole('button', { name: 'Transfer to Voicemail' }).dblclick({ delay: 200 });
  await expect(card(page)).toContainText('8001');
  expect(await count()).toBe(1);

  // Another client calls just before the agent clicks "Hang up".
  await press(page, 'Answer');
  // Hovering waits until the button has stopped moving, so the centre measured next is its final
  // position.
  await card(page).getByRole('button', { name: 'Hang up' }).hover();
  const hangUp = await findCentre(page, 'Hang up');
  await ring(page, cloud, userGuid, bob);
  // A raw mouse click hits whatever is at that point now, while a locator's click would look for
  // the button again. Here it lands on the card that has just appeared.
  await page.mouse.click(...hangUp);
  await expect(card(page).getByRole('button', { name: 'Hold & Answer' })).toBeVisible();
  await press(page, 'Hold & Answer');
  // Puts the pointer on Bob's "Hang up" before he leaves. The click below then reuses the point
  // measured on Ann's card.
  await card(page).getByRole('button', { name: 'Hang up' }).hover();

  // The client hangs up just before the agent does.
  cloud.telephony.leave(bob);
  await expect(card(page)).toContainText('8001');
  await page.mouse.click(...hangUp);
  // "Resume" shows that Ann is still on hold, so the late click neither ended her call nor was
  // passed on to it.
  await expect(card(page).getByRole('button', { name: 'Resume' })).toBeEnabled();
  expect(await count()).toBe(1);
});

test('a double click on "Mute" doesn’t unmute the agent again', async ({ page, cloud, logIn }) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  await ring(page, cloud, userGuid, ann);
  await press(page, 'Answer');
  // The second click comes when the button may already say "Unmute", and it must have no effect.
  await card(page).getByRole('button', { name: 'Mute' }).dblclick();
  await expect(card(page).getByRole('button', { name: 'Unmute' })).toBeVisible();
});

test('a second click on "Hold" causes no error while the first is in progress', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  await ring(page, cloud, userGuid, ann);
  await press(page, 'Answer');
  await expect(card(page).getByRole('button', { name: 'Hold' })).toBeEnabled();
  // Slows the service only now, so that answering isn't delayed. With 1500 ms to react and a pause
  // of 800 ms, the second click comes about 700 ms before the first command takes effect.
  cloud.telephony.setReactionMs(1500);
  await press(page, 'Hold');
  await page.waitForTimeout(800);
  await press(page, 'Hold');
  await expect(card(page).getByRole('button', { name: 'Resume' })).toBeVisible();
  await page.waitForTimeout(1000); // Long enough for a second command to fail.
  await expect(toast(page)).toHaveCount(0);
});

test('a campaign call is not answered automatically during another call', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const offer = (campaignName: string) =>
    cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
  const talk = await ring(page, cloud, userGuid, ann);
  await press(page, 'Answer');
  await expect.poll(isHeard(cloud, talk, ann)).toBe(true);

  // Calls of this campaign are answered automatically when the agent is free, whereas those of the
  // other one below wait for "Call".
  offer('Spring AC tune-up');
  await expect(card(page).getByRole('button', { name: 'Hold & Answer' })).toBeVisible();
  await expect(card(page)).not.toContainText('Auto answer');
  await page.waitForTimeout(3000); // The automatic answer comes after 2 s.
  // The button is still there after the pause only if the call has kept ringing.
  await press(page, 'Transfer to Voicemail');
  await expect(card(page)).toContainText('8001');

  const preview = offer('Maintenance plan renewals');
  await press(page, 'Call');
  // Counts the participants who hear the agent at a level above 0.02. Before the call is connected
  // there is no data, which counts as 0, so polling goes on. A participant without a level for the
  // agent counts as silent.
  const listListeners = () => {
    const heard = Object.values(cloud.telephony.listen(preview)[0]?.heard ?? {});
    return heard.filter(({ agent = 0 }) => agent > 0.02).length;
  };
  await expect.poll(listListeners).toBe(1);
  // Starting the campaign call must put Ann on hold; otherwise, she would hear the agent's talk
  // with the other client.
  await expect.poll(isHeard(cloud, talk, ann)).toBe(false);
  await expect(softphone(page).getByRole('button', { name: 'Resume' })).toHaveCount(1);
});

test("Enter in a message doesn't discard files when a campaign call opens another client", async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  await openClient(page, findTwoClients(cloud)[0]);
  const thread = page.locator('app-communication-thread');
  const file = { name: 'offer.png', mimeType: 'image/png', buffer: Buffer.from('offer') };
  await thread.locator('input[type=file]').setInputFiles(file);
  await expect(thread).toContainText('1 of 10 attachments');
  await page.getByRole('textbox', { name: 'Message' }).click();
  const question = page.getByRole('dialog', { name: 'Attachments will be lost' });
  cloud.telephony.placeCampaignCall({ userGuid, campaignName: 'Spring AC tune-up', record: 3 });
  // Keeps typing until the question opens, because the risk lies in keys pressed at that very
  // moment. "b" and Enter then arrive while it is open and must not confirm the loss of the files.
  while (!(await question.isVisible())) await page.keyboard.press('a');
  await page.keyboard.press('b');
  await page.keyboard.press('Enter');
  // The button can be clicked only if Enter has left the question open.
  await question.getByRole('button', { name: 'Go back' }).click();
  await expect(thread).toContainText('1 of 10 attachments');
});

test('a reload before "Confirm" still saves the selected outcome of a campaign call', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const campaignName = 'Maintenance plan renewals';
  const guid = cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
  await press(page, 'Call');
  await press(page, 'Hang up');
  await card(page).getByRole('radio', { name: 'Wrong number' }).check();
  await card(page).getByRole('checkbox', { name: 'Do not call list' }).check();
  // The page asks whether to leave, because the outcome isn't confirmed yet.
  page.on('dialog', (dialog) => dialog.accept());
  // The listener above must exist before this line: without one, Playwright dismisses dialogs, and
  // the page would stay open.
  await page.reload();
  const outcome = { RequestGuid: guid, Final: true, AgentDisposition: expect.any(String) };
  // Polls because the outcome may reach the service after the reload has finished. The array must
  // match in length too, so a second wrap-up for the call would fail the test.
  await expect.poll(() => cloud.telephony.wrapUps()).toMatchObject([outcome]);
  const listNumbers = () => [...cloud.scenario.dialer.campaignDoNotCall.values()].flat();
  await expect.poll(listNumbers).toHaveLength(1);
});

test('a reload during a campaign call still saves the selected outcome', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const campaignName = 'Maintenance plan renewals';
  const guid = cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
  await press(page, 'Call');
  // Selects the outcome while the client is still connected, without "Hang up". The reload alone
  // has to make it final.
  await card(page).getByRole('tab', { name: 'Call outcome' }).click();
  await card(page).getByRole('radio', { name: 'Wrong number' }).check();
  page.on('dialog', (dialog) => dialog.accept());
  await page.reload();
  const outcome = { RequestGuid: guid, Final: true, AgentDisposition: expect.any(String) };
  await expect.poll(() => cloud.telephony.wrapUps()).toMatchObject([outcome]);
});

test('a do-not-call request is retried until the service has saved it', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  // Takes a campaign call from the offer to a closed card. Calls with different records keep the
  // retried and the refused request apart.
  const confirm = async (record: number) => {
    const campaignName = 'Maintenance plan renewals';
    cloud.telephony.placeCampaignCall({ userGuid, campaignName, record });
    await press(page, 'Call');
    await press(page, 'Hang up');
    await card(page).getByRole('radio', { name: 'Wrong number' }).check();
    await card(page).getByRole('checkbox', { name: 'Do not call list' }).check();
    await press(page, 'Confirm');
    // Waits for the card only, not for the do-not-call entry, which may still be on its way.
    await expect(card(page).getByRole('button', { name: 'Confirm' })).toHaveCount(0);
  };
  const path = '*/dnc/items';
  const listNumbers = () => [...cloud.scenario.dialer.campaignDoNotCall.values()].flat();
  // The card closes at once, although the service is slow and refuses the first request.
  const slow = cloud.control.addRule({ path, delayInMs: 60_000, answer: { status: 429 } });
  await confirm(3);
  // Lifted only after the card has closed, so that closing is proved to be independent of the
  // service. A later attempt can then succeed.
  cloud.control.removeRules([slow]);
  await expect.poll(listNumbers).toHaveLength(1);
  await expect(page.getByRole('alert')).toHaveCount(0);

  // Unlike status 429, which is retried without troubling the agent, status 400 must be reported
  // along with the number concerned.
  cloud.control.addRule({ path, answer: { status: 400 } });
  await confirm(4);
  await expect(page.getByRole('alert')).toContainText(/The phone number \+\d+ couldn't be added/);
});

test("the keyboard can't reach buttons that are hidden behind an expanded card", async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const waiting = await ring(page, cloud, userGuid, ann);
  await press(page, 'Answer');
  await expect.poll(isHeard(cloud, waiting, ann)).toBe(true);
  const talking = await ring(page, cloud, userGuid, bob);
  await press(page, 'Hold & Answer');
  await expect.poll(isHeard(cloud, talking, bob)).toBe(true);
  // Matches the card that isn't in front, here Ann's call on hold.
  const hangUpWaiting = page.locator('.inactive').getByRole('button', { name: 'Hang up' });
  await expect(hangUpWaiting).toBeVisible();

  await press(page, 'Transfer');
  // Playwright still regards a covered or fully transparent element as visible, so this requires
  // the button to be really hidden, which also takes it out of the tab order.
  await expect(hangUpWaiting).toBeHidden();
  await expect(card(page).getByRole('textbox', { name: 'Phone number' })).toBeFocused();
  const switchCall = softphone(page).getByRole('button', { name: 'Switch call' });
  await expect(switchCall).toBeVisible();
  await card(page).getByRole('button', { name: 'Collapse' }).focus();
  // Stepping back from "Collapse" must lead straight to "Switch call", with no stop at a hidden
  // button in between.
  await page.keyboard.press('Shift+Tab');
  await expect(switchCall).toBeFocused();
  await press(page, 'Collapse');
  await expect(hangUpWaiting).toBeVisible();
});

test('an agent can return to a client on hold before selecting the outcome of a campaign call', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const talk = await ring(page, cloud, userGuid, ann);
  await press(page, 'Answer');
  await expect.poll(isHeard(cloud, talk, ann)).toBe(true);
  const campaignName = 'Maintenance plan renewals';
  cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
  await press(page, 'Call');
  await press(page, 'Hang up');
  await expect(card(page)).toContainText('Select call outcome');
  // The end of the campaign call doesn't resume Ann's call. She stays on hold until the agent
  // switches to her.
  await expect.poll(isHeard(cloud, talk, ann)).toBe(false);
  await softphone(page).getByRole('button', { name: 'Switch call' }).press('Enter');
  await expect.poll(isHeard(cloud, talk, ann)).toBe(true);
  await expect(card(page)).toContainText('8001');
  await expect(page.locator('app-contact-info')).toBeVisible();

  // After the switch, the campaign call is the inactive card, still waiting for its outcome.
  const behind = softphone(page).locator('.inactive');
  await behind.getByRole('button', { name: 'Expand' }).click();
  await behind.getByText('Wrong number').click();
  await behind.getByRole('button', { name: 'Confirm' }).click();
  await expect(behind).toHaveCount(0);
  // Calls the probe directly instead of polling: confirming the outcome must not have interrupted
  // Ann even for a while.
  expect(isHeard(cloud, talk, ann)()).toBe(true);
});

test('a campaign call uses the preview time that a colleague has just changed', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const campaignName = 'Maintenance plan renewals';
  const offer = () => cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
  offer();
  // Matches any remaining time from 00:10 to 00:19, because the countdown is already running.
  await expect(card(page)).toContainText('00:1');
  await press(page, 'Skip');
  const { campaigns } = cloud.scenario.dialer;
  const campaign = [...campaigns.values()].find(({ uniqueName }) => uniqueName === campaignName);
  const settings = campaign?.dialerSettings?.previewDialingSettings;
  if (!settings) throw new Error('The campaign has no preview');
  // Changes the scenario while the page stays open, so the new time appears only if the page gets
  // the settings again for the next call. 95 s is 01:35, and "01:3" matches down to 01:30.
  settings.previewTimeSecs = 95;
  offer();
  await expect(card(page)).toContainText('01:3');
});
