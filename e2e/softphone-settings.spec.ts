/*
 * Drives the softphone in a browser page against a simulated cloud and checks its settings, its
 * error banners and the link to the classic web phone. Sound is measured at both ends: `listen`
 * analyses what the page plays, while `cloud.telephony.listen` reports what each party of a call
 * hears. Settings are changed through `openSettings` and `choose`, which find their buttons by the
 * visible labels. Values that arrive with a delay are polled instead of read once.
 */
import type { Locator, Page } from '@playwright/test';
import { button } from './controls.ts';
import { expect, test } from './page.ts';
import { softphone } from './softphone.ts';

const client = '+15125557001';
const businessNumber = '+15125550100';

const banner = (page: Page) => page.locator('app-webphone-error');
const slider = (page: Page, name: string) => page.getByRole('slider', { name, exact: true });

/** Expands the idle softphone first, because only the expanded one has a "Settings" button. */
async function openSettings(page: Page): Promise<void> {
  await page.locator('app-webphone-item').hover();
  await button(page, 'Expand').click();
  await button(page, 'Settings').click();
}

/** Selects another option in the menu whose button shows the current option. */
async function choose(
  page: Page,
  from: string | RegExp,
  to: string | RegExp,
  scope: Page | Locator = page,
): Promise<void> {
  await button(scope, from).click();
  // The menu is looked up in the whole page even if `scope` narrows the search for the button, so
  // a menu that opens outside that element is found too.
  await page.getByRole('menuitemradio', { name: to }).click();
  // The button takes the chosen option as its new label. Waiting for it makes sure that the
  // selection has arrived before the caller goes on.
  await expect(button(scope, to)).toBeVisible();
}

/** Returns whether the page plays audible sound, and on which speaker. */
const listen = (page: Page) =>
  page.evaluate(async () => {
    // Takes the first audio element that has a stream attached, and skips elements without one.
    const player = [...document.querySelectorAll('audio')].find(({ srcObject }) => srcObject);
    const stream = player?.srcObject;
    // Null matches none of the expected objects, so a caller's poll goes on until a call has sound
    // attached.
    if (!(stream instanceof MediaStream)) return null;
    const context = new AudioContext();
    const analyser = new AnalyserNode(context);
    // The source is connected only to the analyser and not to the context's output, so measuring
    // doesn't play the sound a second time.
    new MediaStreamAudioSourceNode(context, { mediaStream: stream }).connect(analyser);
    // The default window is 2048 samples, about 43 ms at 48 kHz. With a reading roughly every 20
    // ms, the windows normally overlap and leave no gap.
    const samples = new Float32Array(analyser.fftSize);
    let level = 0;
    for (const end = performance.now() + 1500; performance.now() < end;) {
      await new Promise((resolve) => setTimeout(resolve, 20));
      analyser.getFloatTimeDomainData(samples);
      // Samples swing around zero, so the absolute value counts. The loudest one in 1.5 seconds is
      // kept, which also catches sound that comes with pauses.
      level = Math.max(level, ...samples.map(Math.abs));
    }
    // Each poll creates a new context. Closing it keeps open ones from piling up.
    await context.close();
    const devices = await navigator.mediaDevices.enumerateDevices();
    const speaker = devices.find(({ deviceId }) => deviceId === player?.sinkId)?.label;
    return { isHeard: level > 0.02, speaker };
  });

test('a call uses the speaker that was selected before it, and a microphone that is selected during it', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await openSettings(page);
  await choose(page, 'Fake Default Audio Output', 'Fake Audio Output 2');
  await button(page, 'Settings').click();

  const guid = cloud.telephony.placeCall({ userGuid, from: client, businessNumber });
  await button(page, 'Answer').click();
  await expect.poll(() => listen(page)).toEqual({ isHeard: true, speaker: 'Fake Audio Output 2' });

  // `heard` is indexed first by the listener and then by the speaker. A missing entry counts as 0,
  // which means silence.
  const isAgentHeard = () =>
    (cloud.telephony.listen(guid)[0]?.heard[client]?.['agent'] ?? 0) > 0.02;
  await expect.poll(isAgentHeard).toBe(true);
  await button(page, 'Settings').click();
  // The wait has to start before the microphone is changed, because `waitForEvent` doesn't see
  // messages that were logged earlier.
  const isChanged = page.waitForEvent('console', (line) =>
    line.text().includes('Renegotiation is done'),
  );
  await choose(page, 'Fake Default Audio Input', 'Fake Audio Input 1');
  await isChanged;
  await button(page, 'Close').click();
  // The cloud measures the sound of the last second. Muting first makes sure that the measured
  // sound comes from the new microphone.
  await button(page, 'Mute').click();
  await expect.poll(isAgentHeard).toBe(false);
  await button(page, 'Unmute').click();
  await expect.poll(isAgentHeard).toBe(true);
});

test("a test call plays the user's own voice, and the selected volumes are saved", async ({
  page,
  logIn,
}) => {
  await logIn();
  await openSettings(page);
  for (const [name, percent] of [
    ['Ringtone', '20'],
    ['Microphone', '70'],
    ['Phone speaker', '90'],
  ] as const) {
    await slider(page, name).fill(percent);
  }
  await choose(page, 'Default', 'Marimba');
  await choose(page, /Austin main line/, /Dallas branch/, softphone(page));

  // The reload discards what the page holds in memory, so the values checked below must have been
  // stored.
  await page.reload();
  await openSettings(page);
  await expect(button(page, 'Marimba')).toBeVisible();
  await expect(button(softphone(page), /Dallas branch/)).toBeVisible();
  await expect(slider(page, 'Ringtone')).toHaveValue('20');
  await button(page, 'Test Call').click();
  await expect.poll(() => listen(page)).toMatchObject({ isHeard: true });
  await button(page, 'Settings').click();
  await expect(slider(page, 'Microphone')).toHaveValue('70');
  await expect(slider(page, 'Phone speaker')).toHaveValue('90');
  await page.keyboard.press('Escape');
  await button(page, 'Hang up').click();
  await expect(button(page, 'Hang up')).toBeHidden();
});

test("a banner explains why a call failed, and doesn't cover the buttons of an active call", async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid, extension } = await logIn();
  const [busy, unreachable] = ['+15125557003', '+15125557004'];
  cloud.telephony.setHabit({ number: busy, habit: { kind: 'busy' } });
  cloud.telephony.setHabit({ number: unreachable, habit: { kind: 'unreachable' } });
  const dialpad = page.locator('app-webphone-dialpad');
  // The last number is the agent's own extension, which makes the call fail without any habit
  // being set.
  for (const [number, text] of [
    [busy, 'The line is busy.'],
    [unreachable, 'Something going wrong. number-unreachable'],
    [extension, 'Something going wrong. call-to-self'],
  ] as const) {
    await button(dialpad, 'Dial pad').click();
    await softphone(page).getByLabel('Phone number').fill(number);
    await button(dialpad, 'Call').click();
    await expect(banner(page)).toContainText(text);
    // Nothing dismisses the banner here, so it has to disappear by itself. The next round then
    // starts without an old one.
    await expect(banner(page)).toBeHidden();
  }

  cloud.telephony.placeCall({ userGuid, from: client, businessNumber });
  await button(page, 'Answer').click();
  await expect(button(page, 'Mute')).toBeVisible();
  cloud.telephony.dropConnection(userGuid);
  await expect(banner(page)).toHaveText(/Connection lost, but your call is still active\./);
  // Playwright clicks only if the button itself would receive the click. A banner lying over it
  // would therefore fail the test here.
  await button(page, 'Mute').click();
  await expect(button(page, 'Unmute')).toBeVisible();
  await expect(banner(page)).toBeHidden();
  await button(page, 'Hang up').click();
});

test("a reseller's manager can open the classic web phone instead", async ({
  page,
  cloud,
  logIn,
}) => {
  const manager = { managerRole: 'ResellerAdmin', managerUserId: '1', managerName: 'Kim Reyes' };
  // The settings are changed before the login, so the page starts with them.
  cloud.control.changeSettings({ manager });
  await logIn();
  await expect(banner(page)).toHaveText('To make a call using the classic webphone, click here');
  // Starts waiting before the click, because a window that opens quickly could otherwise be
  // missed.
  const opened = page.waitForEvent('popup');
  await button(banner(page), 'click here').click();
  await expect((await opened).getByText(/^Signed in as/)).toBeVisible();
});
