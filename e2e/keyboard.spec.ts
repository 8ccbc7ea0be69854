/*
 * Checks that the pages can be used from the keyboard and that the focus never gets lost when the
 * element holding it changes, closes or is deleted. The first two tests walk through whole tasks
 * with keys alone, mostly through `moveFocusTo`, which limits how far away a target may be. In
 * them, F6 jumps between the parts of the page and Tab moves inside a part. Every step starts from
 * where the previous one left the focus, so their order can't be changed freely. The other tests
 * set up a situation more directly, and look at what has the focus or its outline afterwards.
 */
import type { Locator, Page } from '@playwright/test';
import { findTwoClients, openClient } from './clients.ts';
import { expect, test } from './page.ts';
import { card, waitForLine } from './softphone.ts';

/** Users should reach every button with at most this many key presses. */
const MAX_KEY_PRESSES = 12;

/** Presses the key until the element has the focus. */
async function moveFocusTo(wanted: Locator, key = 'Tab'): Promise<void> {
  // Taken from the locator, so that callers don't have to pass the page too.
  const page = wanted.page();
  const passed: (string | null)[] = [];
  // Each miss adds one entry, so the list is also the counter, and the loop ends after 12 presses.
  while (passed.length < MAX_KEY_PRESSES) {
    // Pressed before the first check, so an element that already has the focus isn't accepted
    // without moving.
    await page.keyboard.press(key);
    // The locator may match several elements, and any of them will do. `count` doesn't wait, so
    // the target has to exist before this function is called.
    if (await wanted.and(page.locator(':focus')).count()) return;
    // The start of each element passed on the way goes into the error message, to show what was in
    // between.
    passed.push(await page.evaluate(() => document.activeElement?.outerHTML.slice(0, 80) ?? null));
  }
  throw new Error(`${wanted} is too far away: ${passed.join('\n')}`);
}
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
/** Not found by name, because the card of an ended call has the same name until it disappears. */
const idleCard = (page: Page) => page.locator('app-webphone-item.idle');

test('an agent searches, writes, calls and adds a client without a mouse', async ({
  page,
  cloud,
  logIn,
}) => {
  const { keyboard } = page;
  await logIn('TenantAgent');
  await waitForLine(cloud);
  const [client] = findTwoClients(cloud);
  const message = page.getByRole('textbox', { name: 'Message' });

  await moveFocusTo(page.getByRole('link', { name: 'Home' }));
  await moveFocusTo(button(page, 'More actions'));
  await keyboard.press('Enter');
  await expect(page.getByRole('menuitem', { name: 'Search' })).toBeFocused();
  await keyboard.press('Enter');
  await expect(page.getByRole('searchbox')).toBeFocused();
  await keyboard.type(client.name);
  const result = button(page, client.name);
  // The results have to be there first, because `moveFocusTo` gives up after a fixed number of
  // presses, however quickly they happen.
  await result.first().waitFor();
  await moveFocusTo(result);
  await keyboard.press('Enter');
  await expect(message).toHaveAttribute('placeholder', `Write a message to ${client.name}`);
  await keyboard.press('F6');
  await expect(message).toBeFocused();
  await keyboard.type('We come at nine');
  await expect(button(page, 'Send')).toBeEnabled(); // Tab skips a disabled button.
  await moveFocusTo(button(page, 'Send'));
  await keyboard.down('Enter');
  await keyboard.down('Enter'); // A held key repeats itself.
  await keyboard.up('Enter');
  await expect(page.locator('app-communication-item').last()).toContainText('We come at nine');
  // Sending moves the focus to the message field while Enter is still held. The repeated key must
  // not leave a line break there, so the field has to be empty.
  await expect(message).toBeFocused();
  await expect(message).toHaveValue('');

  await moveFocusTo(card(page), 'F6');
  await moveFocusTo(button(page, 'Dial pad'));
  await keyboard.press('Enter');
  const number = card(page).getByRole('textbox', { name: 'Phone number' });
  await expect(number).toBeFocused();
  await keyboard.type('12');
  // With digits already typed, two presses are needed to get from the number field back to the
  // card.
  await keyboard.press('Escape');
  await keyboard.press('Escape');
  await expect(card(page)).toBeFocused();
  // From the card, a single Tab must reach the button that opens the number field again.
  await keyboard.press('Tab');
  await keyboard.press('Enter');
  await expect(number).toBeFocused();
  await keyboard.type(client.phone);
  await keyboard.press('Enter');
  // Dialing removes the number field, so the focus has to move on to the call instead of getting
  // lost.
  await expect(page.getByRole('group', { name: 'Call' })).toBeFocused();
  await button(page, 'Hang up').waitFor(); // The client has answered.
  await moveFocusTo(button(page, 'Mute'));
  await keyboard.press('Enter');
  // The name changes with the state, but the focus must stay, so that the same key can undo the
  // action.
  await expect(button(page, 'Unmute')).toBeFocused();
  await moveFocusTo(button(page, 'Hang up'));
  await keyboard.press('Enter');
  // "Hang up" disappears with the call, and the card that takes its place has to receive the
  // focus.
  await expect(idleCard(page)).toBeFocused();

  await moveFocusTo(page.locator('app-contacts-list [aria-current=true]'), 'F6');
  // "Close" comes before the selected row, so the way there is backwards. Closing then hands the
  // focus to the tabs of the list.
  await moveFocusTo(button(page, 'Close'), 'Shift+Tab');
  await keyboard.press('Enter');
  await expect(page.locator('app-contacts-list').getByRole('tablist')).toBeFocused();
  await moveFocusTo(button(page, 'More actions'));
  await keyboard.press('Enter');
  await expect(page.getByRole('menuitem', { name: 'Search' })).toBeFocused();
  // "Search" has the focus when the menu opens, so one press down selects the item after it, which
  // opens the form for a new client.
  await keyboard.press('ArrowDown');
  await keyboard.press('Enter');
  await expect(page.getByRole('textbox', { name: 'Last name' })).toBeFocused();
  await keyboard.type('Byron');
  await keyboard.press('Enter');
  // Enter saves the name and must lead straight on to the next field to fill in.
  await expect(page.getByRole('textbox', { name: 'Phone number' })).toBeFocused();
});

test('a supervisor joins a call, opens an agent and reads a report without a mouse', async ({
  page,
  cloud,
  logIn,
}) => {
  const { keyboard } = page;
  await logIn();
  await waitForLine(cloud);
  const rows = page.locator('app-realtime-call-item');
  const main = page.getByRole('main');

  // Supervisors start on their own page. If that page has appeared before the agent's page, the
  // focus is no longer at the top.
  await moveFocusTo(page.getByRole('link', { name: 'Home' }), 'F6');
  await moveFocusTo(button(page, 'Workspace'));
  await keyboard.press('Enter');
  await expect(page.getByRole('menuitem', { name: 'Agent' })).toBeFocused();
  // The menu opens on "Agent", and the wanted page is the item below it.
  await keyboard.press('ArrowDown');
  await keyboard.press('Enter');
  await expect(main).toBeFocused();
  await rows.first().waitFor();
  // Any row's "Listen" button is accepted here. Tab arrives at the first row, and the arrow key
  // then moves to the same button of the second row, which has index 1.
  await moveFocusTo(button(page, 'Listen'));
  await keyboard.press('ArrowDown');
  await keyboard.press('Enter');
  const listen = rows.nth(1).getByRole('button', { name: 'Listen' });
  await expect(listen).toHaveAttribute('aria-pressed', 'true');
  // Pressing the button changes its state, but must not take the focus from it, because "Barge" is
  // reached from here.
  await expect(listen).toBeFocused();
  await moveFocusTo(rows.nth(1).getByRole('button', { name: 'Barge' }));
  await keyboard.press('Enter');
  await button(page, 'Leave call').waitFor(); // The supervisor is connected.
  await moveFocusTo(page.getByRole('group', { name: 'Call' }), 'F6');
  await moveFocusTo(button(page, 'Leave call'));
  await keyboard.press('Enter');
  await expect(idleCard(page)).toBeFocused();

  await moveFocusTo(page.locator('app-realtime-dashboard-widget').getByRole('tablist'), 'F6');
  // The arrow only moves between the tabs, and Enter then opens the one that has the focus.
  await keyboard.press('ArrowLeft');
  await keyboard.press('Enter');
  await page.locator('app-agent-statuses-item').first().waitFor();
  await moveFocusTo(page.locator('app-agent-statuses-item').getByRole('button'));
  await keyboard.press('Enter');
  const closeCard = page.locator('app-user-status-card').getByRole('button', { name: 'Close' });
  // The card has to be on the page before F6 is pressed, or the presses would run out while it
  // loads.
  await closeCard.waitFor();
  await moveFocusTo(closeCard, 'F6');

  await moveFocusTo(page.getByRole('link', { name: 'Home' }), 'F6');
  await moveFocusTo(page.getByRole('link', { name: 'Reports' }));
  await keyboard.press('Enter');
  await expect(main).toBeFocused();
  const period = page.locator('app-date-filter [aria-haspopup]');
  await period.waitFor();
  await moveFocusTo(period);
  // Kept for the comparison at the end. That works only while the report doesn't start with
  // "Today" as its period.
  const before = await period.innerText();
  await keyboard.press('Enter');
  // The focus goes to the picker as a whole, and Tab continues from there to its buttons.
  await expect(page.locator('app-date-range-picker')).toBeFocused();
  await moveFocusTo(button(page, 'Today'));
  await keyboard.press('Enter');
  await moveFocusTo(button(page, 'Apply'));
  await keyboard.press('Enter');
  // The picker closes on "Apply", so the focus returns to the button that opened it.
  await expect(period).toBeFocused();
  await expect(period).not.toHaveText(before);
});

test('the focus stays nearby when a campaign changes or is deleted', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await page.goto(`${cloud.address}/ContactCenter/#/dialer`);
  // Matches only rows that still have a "Pause" button. The paused row drops out of it, so the
  // later steps find that row by its focus.
  const row = page.getByRole('row').filter({ has: button(page, 'Pause') });
  // After an immediate answer, the button might never have been disabled, and would keep the focus.
  const path = '/v4/autodialer/campaigns/*/state';
  const slowAnswer = cloud.control.addRule({ path, delayInMs: 60_000 });
  await row.getByRole('button', { name: 'Pause' }).first().press('Enter');
  const focusedRow = page.locator('[role=row]:focus');
  // While the answer is delayed the button can't keep the focus, so its row must hold it.
  await expect(focusedRow).toBeVisible();
  // Lets the delayed answer through. The row must keep the focus when its text changes to
  // "Paused".
  cloud.control.removeRules([slowAnswer]);
  await expect(focusedRow).toContainText('Paused');
  await moveFocusTo(button(page, 'Resume'));

  const ready = page.getByRole('row', { name: 'Heat pump rebate' });
  // The menu and the dialog are looked up on the whole page, and only the button that opens them
  // inside the given block.
  const remove = async (block: Locator, action: string, answer: string) => {
    await block.getByRole('button', { name: 'More actions' }).press('Enter');
    await page.getByRole('menuitem', { name: action }).press('Enter');
    await page.getByRole('dialog').getByRole('button', { name: answer }).press('Enter');
  };
  await remove(ready, 'Delete', 'Delete');
  await expect(ready).toHaveCount(0);
  // The deleted row had the focus. It must pass to something else in the list, not back to the
  // start of the page.
  await expect(page.locator('app-campaigns-list :focus')).toBeVisible();
  const numbers = page.locator('app-tdnc');
  await remove(numbers, 'Delete all', 'Confirm');
  await expect(numbers).toContainText('There is no DNC list yet');
  await expect(numbers.locator(':focus')).toBeVisible();
});

test('Tab moves from each field of a form to the next', async ({ page, cloud, logIn }) => {
  const { keyboard } = page;
  // Names otherwise match in part and regardless of case, so `exact` keeps similarly named fields
  // out.
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });
  await logIn();
  await page.goto(`${cloud.address}/ContactCenter/#/members/invite`);
  // Only the first field is clicked. The other two get their texts through Tab alone, so a wrong
  // order or an extra stop would put a text into the wrong field.
  await field('First & Middle name').click();
  await keyboard.type('Ida');
  await keyboard.press('Tab');
  await keyboard.type('Brand');
  await keyboard.press('Tab');
  await keyboard.type('ida@cedarfinch.example');
  await expect(field('First & Middle name')).toHaveValue('Ida');
  await expect(field('Last name')).toHaveValue('Brand');
  await expect(field('Email')).toHaveValue('ida@cedarfinch.example');
});

test('when a field closes, the focus outline moves to its panel', async ({
  page,
  cloud,
  logIn,
}) => {
  // Returns the tag names of all elements inside `main` that currently have an outline. Comparing
  // the whole list also catches a second outline left behind elsewhere. The callers poll it,
  // because the outline can change a moment after the key press.
  const listOutlined = () =>
    page
      .locator('main *')
      .evaluateAll((elements) =>
        elements
          .filter((element) => getComputedStyle(element).outlineStyle !== 'none')
          .map(({ localName }) => localName),
      );
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  await openClient(page, findTwoClients(cloud)[0]);
  await page.locator('app-name-input').getByRole('button', { name: 'Edit' }).press('Enter');
  await page.getByRole('textbox', { name: 'Last name' }).fill('Byron');
  await page.keyboard.press('Enter');
  await expect(page.locator('app-name-input')).toContainText('Byron');
  await expect.poll(listOutlined).toEqual(['section']); // This section is the client's card.

  await page.getByRole('tab', { name: 'Comment' }).click();
  const comment = page.getByRole('textbox', { name: 'Comment' });
  await comment.click();
  await comment.fill('Has a dog');
  await page.keyboard.press('Enter');
  // Enter saves the comment and makes the field read-only, but it must not lose the focus.
  await expect(comment).toHaveAttribute('readonly');
  await expect(comment).toBeFocused();
  await expect.poll(listOutlined).toEqual([]); // Read-only fields show the focus as a bar instead.

  const message = page.getByRole('textbox', { name: 'Message' });
  // This draft belongs to the first client. The field becoming empty is the sign that another
  // client has been opened.
  await message.pressSequentially('On my way');
  cloud.telephony.placeCampaignCall({ userGuid, campaignName: 'Spring AC tune-up', record: 3 });
  // The call was answered automatically, and has opened its client on the page.
  await expect(message).toHaveValue('');
  // The message field had the focus before the call. Afterwards the outline has to be on the
  // thread of the new client, and nowhere else.
  await expect.poll(listOutlined).toEqual(['app-communication-thread']);
});
