/*
 * Drives the contact card in a real browser while the test controls the other side: it places
 * calls, delays or drops requests, and reads the stored contacts straight from the cloud's
 * scenario. Scenario data is prepared before logIn, and a rule is added before the action whose
 * request it should catch. Several tests type with page.keyboard, which writes to whatever has the
 * focus, so a stolen focus shows up as text in the wrong field.
 */
import type { Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { type Client, findTwoClients, openClient } from './clients.ts';
import { expect, test, waitForEvents } from './page.ts';
import { card as call, press, waitForLine } from './softphone.ts';

const card = (page: Page) => page.locator('app-contact-info');
const field = (page: Page, name: string) => card(page).getByRole('textbox', { name });
/**
 * The name must match exactly, since by default Playwright also accepts a part of it: "Add" would
 * match "Add number", and "Save" would match "Add name & save".
 */
const button = (page: Page, name: string) => card(page).getByRole('button', { name, exact: true });
const openComment = async (page: Page) => {
  await card(page).getByRole('tab', { name: 'Comment' }).click();
  await expect(field(page, 'Comment')).toBeVisible();
};
/**
 * Gives null for a client without a comment, but undefined if the contact doesn't exist.
 */
const readComment = ({ scenario }: Cloud, { id }: Client) => scenario.contacts.get(id)?.comment;
/**
 * Clears the stored comment, so that a test can compare the whole text later. Call it before the
 * page loads the client.
 */
const getClientWithoutComment = (cloud: Cloud): Client => {
  const [client] = findTwoClients(cloud);
  const contact = cloud.scenario.contacts.get(client.id);
  if (contact) cloud.scenario.contacts.put({ ...contact, comment: null });
  return client;
};
const openRow = (page: Page) => page.locator('[aria-current=true]');

test('an agent saves an unknown caller as a client during the call', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: '+13125559876', businessNumber: '+15125550100' });
  await press(page, 'Answer');
  // The row shows the number with spaces: +13125559876 becomes +1 312 555 9876.
  await expect(openRow(page)).toContainText('+1 312 555 9876');

  await card(page).getByRole('button', { name: 'Add name & save' }).click();
  await field(page, 'First name').fill('Abby');
  // The call changes its state while the name is typed but not yet saved. The name must survive
  // this, as the check for "Abby" after saving proves.
  await press(page, 'Hold');
  await expect(openRow(page)).toContainText('on hold');
  await button(page, 'Save').click();
  await expect(openRow(page)).toContainText('Abby');

  await button(page, 'Add number').click();
  await expect(field(page, 'Phone number').last()).toBeFocused();
  // The country code is left out here, unlike in the number of the caller.
  await field(page, 'Phone number').last().fill('312 555 9877');
  await press(page, 'Resume');
  await expect(openRow(page)).not.toContainText('on hold');
  await button(page, 'Save').click();
  await expect(button(page, 'Add number')).toBeEnabled();
  // One field is for the caller's number and one for the number just added.
  await expect(field(page, 'Phone number')).toHaveCount(2);
  await press(page, 'Hang up');
  await expect(call(page)).not.toContainText('Abby');

  await page.getByRole('tab', { name: 'Clients' }).click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Abby' })).toBeVisible();
});

test('two first comments are merged, and the comment editor never takes the focus from a message', async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  const client = getClientWithoutComment(cloud);
  let receivedEvents = '';
  // Listens before logIn, because Playwright reports a socket only at the moment it opens. The
  // frames are joined into one string that is searched for the colleague's comment below.
  page.on('websocket', (socket) =>
    socket.on('framereceived', ({ payload }) => (receivedEvents += String(payload))),
  );
  await logIn();
  const { page: colleague } = await openAs('TenantAgent');
  await waitForEvents(cloud, 2);
  // Both editors are opened before anybody types, so both agents start from an empty comment.
  for (const somebody of [page, colleague]) {
    await openClient(somebody, client);
    await openComment(somebody);
    await expect(field(somebody, 'Comment')).toBeFocused();
  }
  // This half stays unsaved while the colleague saves. The agent then finishes the sentence
  // without having seen the other comment, and the cloud's version has to come first in the merged
  // text.
  await page.keyboard.type('Has a ');
  await colleague.keyboard.type('Call late');
  await colleague.keyboard.press('Enter');
  await expect.poll(() => readComment(cloud, client)).toBe('Call late');
  // The page doesn't show the colleague's comment yet, so the test waits for the event.
  await expect.poll(() => receivedEvents).toContain('Call late');
  await page.keyboard.type('dog');
  await page.keyboard.press('Enter');
  await expect(field(colleague, 'Comment')).toHaveValue('Call late\nHas a dog');
  await expect(field(page, 'Comment')).toHaveValue('Call late\nHas a dog');

  const message = page.getByRole('textbox', { name: 'Message' });
  // Typing here moves the focus to the message. If the colleague's deletion gave it back to the
  // comment editor, "way" would land there and the message would stay "On my ".
  await message.pressSequentially('On my ');
  await button(colleague, 'Delete').last().click();
  await button(colleague, 'Confirm').click();
  await expect(field(page, 'Comment')).toHaveValue('');
  await page.keyboard.type('way');
  await expect(message).toHaveValue('On my way');

  await field(page, 'Comment').click();
  // The long delay keeps the save pending until the rule is removed, which gives the test time to
  // move the focus to the message before the refusal arrives.
  const refusal = { method: 'PATCH', delayInMs: 60_000, answer: { status: 400 } };
  const rule = cloud.control.addRule({ path: '*/contacts/*', ...refusal });
  await page.keyboard.type('Has a cat');
  await page.keyboard.press('Enter');
  // The read-only field shows that the save is under way. Leaving the field earlier could hide
  // what the refusal does to the focus.
  await expect(field(page, 'Comment')).toHaveAttribute('readonly');
  // Focuses the message and puts the caret at its end, so that ", Ann" is appended to "On my way".
  await message.press('End');
  cloud.control.removeRules([rule]);
  await expect(button(page, 'Save')).toBeEnabled();
  await page.keyboard.type(', Ann');
  await expect(message).toHaveValue('On my way, Ann');
  // The refused text stays in the editor, so the agent can save it again.
  await expect(field(page, 'Comment')).toHaveValue('Has a cat');
});

test('a comment and a note are saved only once, even if the response is lost', async ({
  page,
  cloud,
  logIn,
}) => {
  const client = getClientWithoutComment(cloud);
  await logIn();
  await openClient(page, client);
  await openComment(page);
  await expect(field(page, 'Comment')).toBeFocused();
  // The cloud carries out the change but the page doesn't get a proper answer. The rule applies to
  // one request, so a repeated request gets through.
  const lost = { isCarriedOut: true, times: 1 };
  const patch = { path: '*/contacts/*', method: 'PATCH', ...lost };
  cloud.control.addRule({ ...patch, answer: { status: 504 } });
  await page.keyboard.type('Has two untis');
  await page.keyboard.press('Enter');
  await expect(field(page, 'Comment')).toHaveAttribute('readonly');
  // The agent must not be told of a failure, because the comment has in fact been stored.
  await expect(page.getByRole('alert')).toHaveCount(0);

  // The page must not learn about the change from an event or from a reload.
  cloud.control.changeRealtime('offline');
  // Blocks GET requests only, so the PATCH with the new comment still reaches the cloud.
  const reload = cloud.control.addRule({ path: '*', method: 'GET', disconnect: true });
  cloud.control.addRule({ ...patch, disconnect: true });
  await field(page, 'Comment').click();
  await field(page, 'Comment').fill('Has two units');
  await page.keyboard.press('Enter');
  // The cloud now has the text, although the page saw its request fail and shows an alert.
  await expect.poll(() => readComment(cloud, client)).toBe('Has two units');
  await expect(page.getByRole('alert')).toBeVisible();
  cloud.control.removeRules([reload]);
  cloud.control.changeRealtime('online');
  await field(page, 'Comment').click();
  // The page may still believe that the stored comment is the older one. The new text must replace
  // "Has two units" and not be merged with it into two lines, so the whole value is compared.
  await field(page, 'Comment').fill('Has two units on the roof');
  await page.keyboard.press('Enter');
  await expect.poll(() => readComment(cloud, client)).toBe('Has two units on the roof');

  const item = page.locator('app-communication-item').last();
  await item.hover();
  await item.getByRole('button', { name: 'Add note' }).click();
  const note = item.getByRole('textbox', { name: 'Note' });
  // Collects the journal's notes with the misspelt word. One entry means that the note was saved
  // once, two would be a duplicate, and none means that the correction replaced it.
  const readNotes = () =>
    cloud.scenario.journal
      .all()
      .flatMap(({ comment }) => (comment?.includes('kye') ? comment : []));
  const answer = { ...lost, delayInMs: 60_000, disconnect: true };
  const rule = cloud.control.addRule({ path: '*/comment', ...answer });
  await note.fill('Ask for the kye');
  await page.keyboard.press('Enter');
  // Waits until the note is stored before the connection is cut, so that only the response is
  // lost.
  await expect.poll(readNotes).toHaveLength(1);
  const cut = cloud.control.addRule({ path: '/v4/communications', disconnect: true });
  cloud.control.removeRules([rule]);
  // The Save button shows that the page still treats the note as unsaved.
  await expect(item.getByRole('button', { name: 'Save' })).toBeVisible();
  cloud.control.removeRules([cut]);
  await note.click();
  await note.fill('Ask for the key');
  await page.keyboard.press('Enter');
  // If the correction were stored as a second note, the misspelt one would remain and the count
  // would stay at 1.
  await expect.poll(readNotes).toHaveLength(0);
  await expect(note).toHaveValue('Ask for the key');
  await expect(note).toHaveAttribute('readonly');
});

test('Enter and Escape in an input method neither save the comment nor clear it', async ({
  page,
  cloud,
  logIn,
}) => {
  const client = getClientWithoutComment(cloud);
  await logIn();
  await openClient(page, client);
  await openComment(page);
  await expect(field(page, 'Comment')).toBeFocused();
  // Playwright's keyboard can't compose text, so the test talks to the browser over the DevTools
  // protocol, which works only in Chromium.
  const keyboard = await page.context().newCDPSession(page);
  const compose = (text: string) => {
    // Puts the caret behind the composed text.
    const place = { selectionStart: text.length, selectionEnd: text.length };
    return keyboard.send('Input.imeSetComposition', { text, ...place });
  };
  const accept = (text: string) => keyboard.send('Input.insertText', { text });
  // Sends the key without text, because the input method handles the key itself.
  const sendKey = (type: 'rawKeyDown' | 'keyUp', key: string) =>
    keyboard.send('Input.dispatchKeyEvent', { type, key, code: key });
  await page.keyboard.type('Tokyo ');
  // Escape drops the composition and leaves "Tokyo ", so the second round starts from the same
  // text and ends with "Tokyo 東京".
  for (const [key, word] of [
    ['Escape', ''],
    ['Enter', '東京'],
  ] as const) {
    await compose('とうきょう');
    // The key goes down while the composition is still open, and the text is accepted before the
    // key goes up. The page has to recognise such a key press as part of the composition.
    await sendKey('rawKeyDown', key);
    await accept(word);
    await sendKey('keyUp', key);
    await expect(field(page, 'Comment')).toHaveValue(`Tokyo ${word}`);
  }
  // Neither key has saved anything so far. The plain Enter that follows does.
  expect(readComment(cloud, client)).toBeNull();
  await page.keyboard.press('Enter');
  await expect.poll(() => readComment(cloud, client)).toBe('Tokyo 東京');

  await button(page, 'Add number').click();
  const number = field(page, 'Phone number').last();
  await expect(number).toBeFocused();
  for (const digits of ['５１２', '５５５', '８００１']) {
    // Composes a group digit by digit, as an input method does: "５", "５１", "５１２". Each step
    // replaces the one before it.
    for (let length = 0; length < digits.length; length += 1)
      await compose(digits.slice(0, length + 1));
    await accept(digits);
  }
  // The full-width digits end up as ordinary ones, with the country code and spaces added.
  await expect(number).toHaveValue('+1 512 555 8001');
});

test("adding another client's number offers to open that client", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const owner = cloud.scenario.contacts.all().find(({ firstName }) => firstName === 'Rosalind');
  await page.locator('app-options-menu button').click();
  await page.getByRole('menuitem', { name: 'Add client' }).click();
  await field(page, 'First name').fill('Lena');
  await button(page, 'Save').first().click();
  // Saving the name leads straight to the phone number, so the client exists before the duplicate
  // number is entered.
  await expect(field(page, 'Phone number')).toBeFocused();
  await field(page, 'Phone number').fill(owner?.channels[0]?.phone ?? '');
  await button(page, 'Save').click();
  await button(page, 'Add').click();
  await expect(card(page)).toContainText('Number already exists');
  await button(page, 'Open contact').click();
  await expect(openRow(page)).toContainText('Rosalind Sevenoaks');
  // The row may be far down the list, so being marked as open isn't enough: it must also be
  // scrolled into view.
  await expect(openRow(page)).toBeInViewport();
  await expect(card(page)).toContainText('Rosalind Sevenoaks');
});

// Registers one test per page, with the place in its title to keep the titles unique.
for (const place of ['agent', 'supervisor']) {
  test(`a campaign call doesn't interrupt typing a comment on the page "${place}"`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const { guid: userGuid } = await logIn();
    await waitForLine(cloud);
    if (place === 'agent') {
      await openClient(page, findTwoClients(cloud)[0]);
    } else {
      await page.goto(`${cloud.address}/ContactCenter/#/supervisor`);
      // Listening to the second call in the list brings up the card of its client.
      await page.locator('app-realtime-call-item').nth(1).getByLabel('Listen').click();
    }
    await openComment(page);
    await field(page, 'Comment').click();
    await page.keyboard.type('Has a ');
    const campaignName = 'Maintenance plan renewals';
    cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 3 });
    await expect(call(page).getByRole('button', { name: 'Call', exact: true })).toBeVisible();
    await page.waitForTimeout(1000); // Long enough for the softphone to cover the card.
    await page.keyboard.type('dog');
    // A pattern is used because the client's existing comment isn't cleared here, so other text
    // may surround the typed words.
    await expect(field(page, 'Comment')).toHaveValue(/Has a dog/);
    await page.keyboard.press('Enter');
    // Once the comment is sent, the softphone may come into view with the campaign call.
    await expect(call(page).getByText('Outbound campaign')).toBeInViewport();
  });
}
