/*
 * Plays through calls in the softphone: ringing, dialling, holding, consulting, merging,
 * supervising and losing the connection. Each test logs in and uses `waitForLine` before the first
 * call, because an unregistered softphone can't receive one. It then lets the cloud place a call
 * or dials itself, and presses buttons on the active card. The result is judged mainly by who
 * hears whom, not just by labels. That measurement covers the last second and lags behind a click,
 * so it is usually polled.
 */
import type { Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { toast } from './controls.ts';
import { expect, test } from './page.ts';
import { card, isHeard, press, softphone, waitForLine } from './softphone.ts';

const businessNumber = '+15125550100';
const [ann, bob, cid] = ['+15125558001', '+15125558002', '+15125558003'];

for (const place of ['agent', 'reports']) {
  test(`a call rings on the page "${place}" while the softphone is closed`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const { guid: userGuid } = await logIn();
    // The login leads to the agent page, so only the other case has to navigate.
    if (place !== 'agent') await page.getByRole('link', { name: 'Reports' }).click();
    await waitForLine(cloud);
    const guid = cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
    await expect(card(page)).toContainText('+1 512 555 8001');
    await press(page, 'Answer');
    // `isHeard` returns a function, which is passed on without being called so that each poll
    // measures anew.
    await expect.poll(isHeard(cloud, guid, ann)).toBe(true);

    await press(page, 'Mute');
    await expect.poll(isHeard(cloud, guid, ann)).toBe(false);
    await press(page, 'Unmute');
    await expect.poll(isHeard(cloud, guid, ann)).toBe(true);
    // A slow double click. At the second click, the call is already on hold.
    await card(page).getByRole('button', { name: 'Hold' }).dblclick({ delay: 300 });
    await expect.poll(isHeard(cloud, guid, ann)).toBe(false);
    // Works only if the call is still on hold. Had the second click resumed it, there would be no
    // "Resume" button to press.
    await press(page, 'Resume');
    await expect.poll(isHeard(cloud, guid, ann)).toBe(true);

    await press(page, 'Hang up');
    await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
    if (place === 'agent') await expect(page.locator('app-call-record')).toBeVisible();
  });
}

test("a saved client's call shows the name before the client list has loaded", async ({
  page,
  cloud,
  logIn,
}) => {
  // Holds back the matching requests for a minute, so the name on the card can't come from them.
  // The rule has to exist before the login, which may already send such requests.
  cloud.control.addRule({ path: '*/interactions*', delayInMs: 60_000 });
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const [client] = cloud.scenario.contacts
    .all()
    .filter(({ lastName }) => lastName === 'Ravenscroft');
  const from = client?.channels[0]?.phone ?? '';
  cloud.telephony.placeCall({ userGuid, from, businessNumber });
  await expect(card(page)).toContainText('Ravenscroft');
});

test('a number can be typed on the dial pad or pasted, and tones reach the other side', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await waitForLine(cloud);
  await press(page, 'Dial pad');
  const field = softphone(page).getByRole('textbox', { name: 'Phone number' });
  for (const key of '512555') await press(page, key);
  await expect(field).toHaveValue('512 555');
  const dialpad = page.locator('app-webphone-dialpad');
  // Six digits are too few for a phone number, so the call can't be started yet.
  await expect(dialpad.getByRole('button', { name: 'Call' })).toBeDisabled();
  // `fill` sets the whole text at once, as pasting does. The punctuation is dropped and the
  // country code is added to the ten digits.
  await field.fill('(512) 555-8001');
  await expect(field).toHaveValue('+1 512 555 8001');
  await field.press('Enter');

  // "Dialpad" belongs to the active call and "Dial pad" to the idle card. `press` matches names
  // exactly, so the two can't be confused.
  await press(page, 'Dialpad');
  for (const key of '1#') await press(page, key);
  // The agent dialled this call, so no guid was returned for it. It is found by the number that
  // was called.
  const call = cloud.scenario.journal.liveCalls().find(({ clientNumber }) => clientNumber === ann);
  const listTones = () =>
    cloud.telephony.listen(call?.guid ?? '')[0]?.tones.map(({ digit }) => digit);
  // Compares the complete list, so a tone that is missing, doubled or out of order fails the test.
  await expect.poll(listTones).toEqual(['1', '#']);
});

test('a half-typed number is kept during a call', async ({ page, cloud, logIn }) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  await press(page, 'Dial pad');
  const field = softphone(page).getByRole('textbox', { name: 'Phone number' });
  // Types key by key and leaves the number incomplete, without sending it.
  await field.pressSequentially('51255');
  cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
  await press(page, 'Answer');
  await expect(field).toBeHidden();
  await press(page, 'Hang up');
  await expect(field).toHaveValue('512 55');
});

// `isHeld` tells whether the first call should survive the button, waiting on hold, or be gone.
for (const { button, isHeld } of [
  { button: 'Hold & Answer', isHeld: true },
  { button: 'Hang up & Answer', isHeld: false },
]) {
  test(`"${button}" connects only the right caller when several calls ring`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const { guid: userGuid } = await logIn();
    await waitForLine(cloud);
    const ring = (from: string) => cloud.telephony.placeCall({ userGuid, from, businessNumber });
    const first = ring(ann);
    await press(page, 'Answer');
    await expect.poll(isHeard(cloud, first, ann)).toBe(true);

    // The third client calls while the second call is still ringing.
    const second = ring(bob);
    // Waiting for the second caller to appear fixes the order of arrival before the third one
    // calls.
    await expect(card(page)).toContainText('+1 512 555 8002');
    const third = ring(cid);
    // The newest ringing call is now in front, so the button has to connect this caller and not
    // the one before.
    await expect(card(page)).toContainText('+1 512 555 8003');
    await press(page, button);
    await expect.poll(isHeard(cloud, third, cid)).toBe(true);
    await expect.poll(isHeard(cloud, first, ann)).toBe(false);
    // Read once instead of polled: at the moment when the third caller is connected, the second
    // must not hear the agent. The second pair of parentheses calls the function that `isHeard`
    // returns.
    expect(isHeard(cloud, second, bob)()).toBe(false);
    // The first client hears nothing in both cases. Only the "Resume" button tells a held call
    // from one that was hung up.
    await expect(softphone(page).getByRole('button', { name: 'Resume' })).toHaveCount(
      isHeld ? 1 : 0,
    );
  });
}

test('an agent consults a colleague, switches between the calls, merges them, and leaves the others connected', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const guid = cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
  await press(page, 'Answer');
  // The result keeps the order of this array, so the comparisons below don't depend on who joined
  // first. People who are added later belong to the same call and are found under its `guid`.
  const listListeners = () => [ann, bob, cid].filter((client) => isHeard(cloud, guid, client)());
  const consult = async (number: string) => {
    await press(page, 'Add to Call');
    await softphone(page).getByRole('textbox', { name: 'Phone number' }).fill(number);
    await page.keyboard.press('Enter');
    // During the consultation only the colleague hears the agent, while the client waits.
    await expect.poll(listListeners).toEqual([number]);
  };
  // Clicks near the upper edge, where the card has no button.
  const switchCalls = () => page.locator('.inactive').click({ position: { x: 60, y: 6 } });
  /** Repeats the click, because the card ignores it while the previous switch is in progress. */
  const switchTo = (number: string) =>
    expect(async () => {
      await switchCalls();
      // If a click was ignored, this fails after 4 seconds and the click is repeated, which allows
      // about five attempts in 20 seconds. A shorter wait would be risky, because a second click
      // after a slow switch would switch back.
      await expect.poll(listListeners, { timeout: 4000 }).toEqual([number]);
    }).toPass({ timeout: 20_000 });

  await consult(bob);
  await switchTo(ann);
  await switchTo(bob);
  await press(page, 'Merge');
  await expect.poll(listListeners).toEqual([ann, bob]);

  await press(page, 'Hang up');
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  // A second call shows the other way to leave: "Transfer" connects the client with the colleague
  // without merging first.
  const next = cloud.telephony.placeCall({ userGuid, from: cid, businessNumber });
  await press(page, 'Answer');
  await press(page, 'Add to Call');
  await softphone(page).getByRole('textbox', { name: 'Phone number' }).fill(bob);
  await page.keyboard.press('Enter');
  await expect.poll(isHeard(cloud, next, bob)).toBe(true);
  await press(page, 'Transfer');
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  // The agent has left by now, so this measures whether the colleague hears the client.
  const areTogether = () => (cloud.telephony.listen(next)[0]?.heard[bob]?.[cid] ?? 0) > 0.02;
  await expect.poll(areTogether).toBe(true);
});

/** Starts listening in on a colleague's call. */
async function listenIn(page: Page, cloud: Cloud) {
  // Looks for a connected call that nobody supervises yet. It comes from the scenario, since the
  // supervisor tests don't place one themselves.
  const call = cloud.scenario.journal
    .liveCalls()
    .find(({ state, supervisors }) => state === 'connected' && supervisors.length === 0);
  if (!call) throw new Error('Nobody talks with a client');
  const target = { guid: call.guid, command: 'Spy', telNodeId: cloud.scenario.telephony.nodeId };
  // The number dialled below doesn't say which call is meant. The target is handed over through
  // properties of `window`, which must be set before dialling.
  await page.evaluate((globals) => Object.assign(window, globals), target);
  await press(page, 'Dial pad');
  await softphone(page).getByRole('textbox', { name: 'Phone number' }).fill('000');
  await page.keyboard.press('Enter');
  // Reads the call object found above, so it relies on the cloud updating that object in place.
  // With one supervisor the result is the mode, and a second one would make it differ from "Spy".
  const findMode = () => call.supervisors.map(({ mode }) => mode).join();
  await expect.poll(findMode).toBe('Spy');
  return { guid: call.guid, findMode };
}

test('a supervisor changes through all supervision modes in the softphone', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await waitForLine(cloud);
  const { findMode } = await listenIn(page, cloud);
  // A supervisor who only listens in must not be able to speak.
  await expect(card(page).getByRole('button', { name: 'Unmute' })).toBeDisabled();
  // The buttons and the cloud use different words for the same mode, for example "Coach" and
  // "Whisper".
  for (const [button, mode] of [
    ['Coach', 'Whisper'],
    ['Barge', 'BargeIn'],
  ] as const) {
    await press(page, button);
    await expect.poll(findMode).toBe(mode);
  }
  await press(page, 'Intercept');
  await expect(card(page).getByRole('button', { name: 'Transfer' })).toBeEnabled();
  await press(page, 'Hang up');
});

test('a supervisor sees an error when a change of mode is refused', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await waitForLine(cloud);
  const { guid } = await listenIn(page, cloud);
  await expect(card(page).getByRole('button', { name: 'Coach' })).toBeEnabled();
  // Puts the call on hold from the cloud's side, after the button was seen enabled, so that the
  // change of mode is requested but refused.
  cloud.control.stepCall({ guid, step: 'hold' });
  await press(page, 'Coach');
  await expect(toast(page)).toContainText('Something went wrong');
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
});

test('an agent sees which supervisor joins or intercepts the call', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  const guid = cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
  await press(page, 'Answer');
  await expect.poll(isHeard(cloud, guid, ann)).toBe(true);
  // Any administrator will do, except the user who is logged in and takes the call.
  const supervisor = [...cloud.scenario.users.values()].find(
    (user) => user.guid !== userGuid && user.roleId === 'TenantAdmin',
  );
  const supervisorGuid = supervisor?.guid ?? '';
  for (const [mode, text] of [
    ['Whisper', 'is now in Coach mode'],
    ['BargeIn', 'is now in Barge mode'],
    ['Intercept', 'has intercepted your Call'],
  ] as const) {
    // The supervisor acts directly in the cloud, so no second page is needed. The modes follow one
    // another on the same call.
    cloud.telephony.attendCall({ guid, supervisorGuid, mode });
    await expect(card(page)).toContainText(text);
  }
});

for (const { trouble, cause } of [
  { trouble: 'broken', cause: 'dropConnection' },
  // The softphone notices a silent connection only at its next check, up to half a minute later.
  { trouble: 'silent', cause: 'silenceConnection' },
] as const) {
  test(`a call survives a ${trouble} connection, and can be muted until the connection is back`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const { guid: userGuid } = await logIn();
    await waitForLine(cloud);
    const guid = cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
    await press(page, 'Answer');
    await expect.poll(isHeard(cloud, guid, ann)).toBe(true);
    // `cause` is the name of the method to call, so the first case runs
    // `cloud.telephony.dropConnection(userGuid)`.
    cloud.telephony[cause](userGuid);
    const hangUp = card(page).getByRole('button', { name: 'Hang up' });
    // The disabled button shows that the softphone has noticed the trouble. The timeout leaves
    // room for the half minute that a silent connection can take.
    await expect(hangUp).toBeDisabled({ timeout: 40_000 });
    await press(page, 'Mute');
    await expect.poll(isHeard(cloud, guid, ann)).toBe(false);
    await press(page, 'Unmute');
    await expect.poll(isHeard(cloud, guid, ann)).toBe(true);
    // Playwright waits until the button is enabled, so this click also waits for the connection to
    // return.
    await hangUp.click();
    await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  });
}
