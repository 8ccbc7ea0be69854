/*
 * Performs random softphone actions with up to four client calls and checks after each one that
 * the people who hear the agent are the ones on display. `performRandomAction` reads the possible
 * actions off the screen, picks one with dice made from a fixed seed, and carries it out.
 * `findContradiction` then compares the cloud's sound measurements with the card in front and with
 * the page, and is polled until they agree.
 */
import type { Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { Dice } from '../dev/cloud/scenario/company/dice.ts';
import { expect, test } from './page.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

const businessNumber = '+15125550100';
const clients = [1, 2, 3, 4].map((place) => `+1512555800${place}`);
const consultant = '+15125558005';
/**
 * Only these buttons are ever pressed. "Mute" has to stay out, because `findContradiction` expects
 * somebody to hear the agent whenever "Hold" is visible.
 */
const buttons = [
  'Answer',
  'Hold & Answer',
  'Hang up & Answer',
  'Transfer to Voicemail',
  'Hold',
  'Resume',
  'Add to Call',
  'Merge',
  'Hang up',
];
/**
 * Makes a displayed number comparable: "+1 512 555 8001" becomes "+15125558001".
 */
const withoutBlanks = (text: string) => text.replace(/\s/g, '');

/**
 * Returns an empty string if the softphone and the page both show the client who hears the agent,
 * and an error message otherwise.
 */
async function findContradiction(page: Page, cloud: Cloud): Promise<string> {
  const listeners = [...clients, consultant].filter((client) =>
    cloud.scenario.journal
      .liveCalls()
      .some(({ guid }) =>
        cloud.telephony.listen(guid).some(({ heard }) => (heard[client]?.['agent'] ?? 0) > 0.02),
      ),
  );
  const hasButton = (name: string) => card(page).getByRole('button', { name, exact: true }).count();
  if (await card(page).locator('app-webphone-call-ringing').count()) return '';
  // Without a "Hold" button, the call in front is on hold or there is none, so nobody may hear the
  // agent.
  if (!(await hasButton('Hold'))) return listeners.length > 0 ? `${listeners} should wait` : '';
  const inFront = withoutBlanks(await card(page).innerText());
  // After a merge there can be several listeners, and the card has to show all of them.
  const isShown = listeners.length > 0 && listeners.every((client) => inFront.includes(client));
  if (!isShown) return `${listeners} hear the agent, and in front is ${inFront}`;
  // During a consultation, the page keeps showing the client.
  if (await hasButton('Merge')) return '';
  const hint = await page.getByPlaceholder('Write a message to').getAttribute('placeholder');
  const onPage = withoutBlanks(hint ?? '').replace('Writeamessageto', '');
  return inFront.includes(onPage) ? '' : `the page shows ${onPage}, the card in front ${inFront}`;
}

/** Performs a random action that is possible now, and returns its name. */
async function performRandomAction(
  page: Page,
  cloud: Cloud,
  userGuid: string,
  dice: Dice,
): Promise<string> {
  const known = withoutBlanks(await softphone(page).innerText());
  const away = clients.filter((client) => !known.includes(client));
  const there = clients.filter((client) => known.includes(client));
  const present = await card(page).getByRole('button', { disabled: false }).all();
  const labels = await Promise.all(present.map((button) => button.getAttribute('aria-label')));
  const offered = buttons.filter((name) => labels.includes(name));
  const isFull = (await page.locator('app-webphone-call').count()) > 3;
  // At most two clients are offered as callers, and none once four calls are present.
  const callers = isFull ? [] : away.slice(0, 2);
  // Repeating an entry raises its share. With two callers, one client who can leave, and "Hold"
  // and "Hang up" on offer, the list has 2 + 1 + 2 + 2 = 7 entries, two of which are "Hold".
  const action = dice.pick([
    ...callers.map((from) => `${from} calls`),
    ...there.slice(0, 1).map((client) => `${client} leaves`),
    ...offered,
    ...offered,
    ...((await page.locator('.switchable').count()) > 0 ? ['Switch call', 'Switch call'] : []),
  ]);
  // For "+15125558001 calls" this is the number. For button names the value isn't used.
  const [from = ''] = action.split(' ');
  if (action.endsWith('calls')) cloud.telephony.placeCall({ userGuid, from, businessNumber });
  else if (action.endsWith('leaves')) cloud.telephony.leave(from);
  else if (action === 'Switch call') {
    await softphone(page).getByRole('button', { name: action }).press('Enter');
  } else await press(page, action);
  // This button only opens the number field, so the consultant is dialled as part of the same
  // action.
  if (action === 'Add to Call') {
    await softphone(page).getByRole('textbox', { name: 'Phone number' }).fill(consultant);
    await page.keyboard.press('Enter');
  }
  return action;
}

for (const seed of [5, 8]) {
  test(`random actions with four calls never mix up the clients (${seed})`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const { guid: userGuid } = await logIn();
    await waitForLine(cloud);
    const dice = new Dice(seed);
    const steps: string[] = [];
    for (let count = 0; count < 16; count += 1) {
      steps.push(await performRandomAction(page, cloud, userGuid, dice));
      await page.waitForTimeout(1200); // The cloud measures the sound of the last second.
      // Brief contradictions are tolerated while the page catches up. The message lists the steps
      // so far, including the latest, so a failure can be retraced.
      await expect
        .poll(() => findContradiction(page, cloud), { message: steps.join(', ') })
        .toBe('');
    }
  });
}
