/*
 * Drives the page of contact center agents in a browser and checks the client list, the
 * communication thread, the message field and the client's card. Each test logs in, then acts from
 * two sides: clicks and typing on the page, and calls, messages or failing answers produced
 * through `cloud`. The small helpers take the page as an argument, so that the test with two
 * agents can use them for both. Their locators are looked up again at each use, which lets one
 * constant follow a row or thread while events change it. Where a check expects something to be
 * absent, an earlier step first waits for a sign that the event has arrived.
 */
import type { Locator, Page } from '@playwright/test';
import { findTwoClients, openClient } from './clients.ts';
import { answerDialog } from './controls.ts';
import { expect, test, waitForEvents } from './page.ts';

/**
 * Events take the number in this form, while rows show it as "+1 312 555 9876", so tests need both
 * spellings.
 */
const unknownCaller = '+13125559876';
const businessNumber = '+15125550100';

/**
 * Matches any row that contains the text. Actions and text checks on it fail if two rows match, so
 * using it also proves that a client has no second row.
 */
const row = (page: Page, text: string): Locator =>
  page.getByRole('listitem').filter({ hasText: text });
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
const thread = (page: Page) => page.locator('app-communication-thread');
const messageField = (page: Page) => page.getByRole('textbox', { name: 'Message' });
/**
 * The button is looked for in the list header only, but the menu item on the whole page, so no
 * other menu may be open.
 */
const chooseOption = async (page: Page, name: string) => {
  await page.locator('app-contact-list-header app-options-menu button').click();
  await page.getByRole('menuitem', { name }).click();
};
const result = (page: Page) => page.locator('app-contacts-search-item');
/** Searches for the text, and opens the only result. */
const openFound = async (page: Page, text: string) => {
  const field = page.getByRole('searchbox');
  // `isVisible` answers at once, without waiting. An open search is reused, while after a reload,
  // for example, the field has to be opened from the menu first.
  if (!(await field.isVisible())) await chooseOption(page, 'Search');
  await field.fill(text);
  // Results may still be changing after the text is filled in. Waiting for exactly one keeps the
  // next steps from reading or clicking the result of an earlier state.
  await expect(result(page)).toHaveCount(1);
  // The name is read before the click, because opening the client may remove the result from the
  // page.
  const name = await result(page).locator('.name').last().textContent();
  await result(page).click();
  // Until the new client is open, typed text would go to the previous one.
  await expect(messageField(page)).toHaveAttribute('placeholder', new RegExp(`${name?.trim()}$`));
};

test('an unknown caller has a single row from the first ring to the end of the call', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: agentGuid } = await logIn();
  await openTab(page, 'My recents');
  await expect(page.getByRole('listitem').first()).toBeVisible();
  const call = { origin: 'incoming', clientNumber: unknownCaller, businessNumber } as const;
  // The guid identifies this call in the later steps, which must all change the same row.
  const guid = cloud.control.startCall({ ...call, agentGuid });
  const caller = row(page, '+1 312 555 9876');
  await expect(caller).toContainText('Ringing');
  await caller.click();
  // This means the last item at the time of each use. It is used again after the call has ended,
  // so the call must still be the last item then.
  const item = thread(page).locator('app-communication-item').last();
  await item.hover();
  await item.getByRole('button', { name: 'Add note' }).click();
  for (const [step, text] of [
    ['connected', 'Ongoing inbound call'],
    ['hold', 'Inbound call on hold'],
    ['completed', 'Accepted inbound call'],
  ] as const) {
    // Each step must change the text of the existing row and leave it selected. A second row for
    // the same number would make these checks fail.
    cloud.control.stepCall({ guid, step });
    await expect(caller).toContainText(text);
    await expect(caller.getByRole('button')).toHaveAttribute('aria-current', 'true');
  }
  await expect(thread(page)).toContainText('Accepted call');
  // The note editor was opened while the call was ringing, and must still have the focus.
  await page.keyboard.type('Has no water');
  // The text was typed without clicking the field, so it arrives here only if none of the three
  // steps took the focus away.
  await expect(item.getByRole('textbox', { name: 'Note' })).toHaveValue('Has no water');
  // After the reload the row can't come from the state that the events built up in the page.
  await page.reload();
  await openTab(page, 'My recents');
  await expect(caller).toContainText('Accepted inbound call');
});

test('messages go to the selected number of a client, also after new events and a reload', async ({
  page,
  cloud,
  logIn,
}) => {
  // The second channel needs a phone number, because the test chooses the second menu item below.
  const client = cloud.scenario.contacts
    .all()
    .find(({ channels, isAutomatic }) => channels[1]?.phone && !isAutomatic);
  // A channel without a phone gives an empty text, which the next check rejects just like a
  // missing channel.
  const [first, second] = client?.channels.map(({ phone = '' }) => phone) ?? [];
  if (!client || !first || !second) throw new Error('No client has two numbers');
  await logIn();
  await openFound(page, first);
  await page.getByRole('button', { name: "Choose the client's number" }).click();
  // The index starts at 0, so this is the second number.
  await page.getByRole('menuitem').nth(1).click();
  await expect(messageField(page)).toBeFocused();
  // The new message comes from the first number, and must not switch the selection back to it.
  cloud.control.receiveMessage({ from: first, to: businessNumber, text: 'Are you there?' });
  await expect(thread(page)).toContainText('Are you there?');
  await page.reload();
  // The client is found by the first number again, so only the remembered choice can direct the
  // reply to the second one.
  await openFound(page, first);
  await messageField(page).fill('Here I am');
  await page.getByRole('button', { name: 'Send' }).click();
  await expect(thread(page)).toContainText('Here I am');
  await expect(messageField(page)).toHaveValue('');
  // The test sends one message, so the first recorded request is the one to check. The thread
  // alone wouldn't show which number it went to.
  const [sent] = cloud.control.requests('*/send');
  expect(sent?.body).toMatchObject({ to: [second], message: 'Here I am' });
});

test('many messages at once all appear, and a draft stays with its client', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const client = cloud.scenario.contacts.all().find(({ isAutomatic }) => !isAutomatic);
  const from = client?.channels.find(({ phone }) => phone)?.phone ?? '';
  await openFound(page, from);
  await messageField(page).fill('Half a sen');
  // The messages follow each other without waiting for the page. The exact count below fails if
  // one is lost and also if one appears twice.
  for (let index = 1; index <= 30; index += 1) {
    const text = `Part ${index} of 30`;
    cloud.control.receiveMessage({ from, to: businessNumber, text });
  }
  await expect(thread(page).getByText(/^Part \d+ of 30$/)).toHaveCount(30);
  await expect(messageField(page)).toHaveValue('Half a sen');
  // Unlike `fill`, this adds to the existing text: "Half a sen" becomes "Half a sentence". The
  // draft must still be editable after the 30 messages.
  await messageField(page).pressSequentially('tence');

  // Leaving the client must empty the field, and coming back must restore the draft, including its
  // later part.
  await page.getByRole('button', { name: 'New message' }).click();
  await expect(messageField(page)).toHaveValue('');
  await openFound(page, from);
  await expect(thread(page).getByText('Part 30 of 30')).toBeVisible();
  await expect(messageField(page)).toHaveValue('Half a sentence');
});

test("a message that couldn't be sent returns to the field, before the text typed since", async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  // The delay keeps the request open long enough to type the next text before the failure arrives.
  const rule = cloud.control.addRule({
    path: '*/send',
    delayInMs: 60_000,
    answer: { status: 503 },
  });
  await messageField(page).fill('On my way');
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  // The field is emptied before the answer is known, which is why a failure has to bring the text
  // back.
  await expect(messageField(page)).toHaveValue('');
  await messageField(page).fill('Ten minutes');
  // This ends the delay. The failure is expected now, not after the 60 seconds.
  cloud.control.removeRules([rule]);
  // The failed message comes first, then a line break, then the newer text, so neither text is
  // lost.
  await expect(messageField(page)).toHaveValue('On my way\nTen minutes');
});

test('a history that fails to load shows an error and then loads by itself', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openTab(page, 'Clients');
  // Added only after the tab was opened, and only for the history, so the list of clients can
  // still load.
  cloud.control.addRule({ path: '/v4/communications', answer: { status: 503 } });
  // The tab has opened its first client, whose history may already be loaded.
  await page.getByRole('listitem').filter({ hasText: 'call' }).nth(1).click();
  await expect(thread(page)).toContainText('Cannot load data.');
  // A failed request must not look like an empty history. The error is awaited first, so this
  // can't pass merely because nothing has loaded yet.
  await expect(thread(page)).not.toContainText('No calls or messages yet');
  // Nothing is clicked after this, so the history appears only if the page tries again by itself.
  cloud.control.removeRules();
  await expect(thread(page).locator('app-communication-item').first()).toBeVisible();
});

test("two agents work with the same clients without losing each other's changes", async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  // The first client gets deleted by the colleague. The second is needed at the end, to leave an
  // unfinished form.
  const [client, other] = findTwoClients(cloud);
  const { guid: agentGuid } = await logIn();
  const { page: colleague, user } = await openAs('TenantAgent');
  const { guid: colleagueGuid } = user;
  await waitForEvents(cloud, 2);
  const card = (somebody: Page) => somebody.locator('app-contact-info');
  // Calls go to the first agent unless another guid is given.
  const startCall = (clientNumber: string, guid = agentGuid) =>
    cloud.control.startCall({ origin: 'incoming', businessNumber, clientNumber, agentGuid: guid });

  const named = startCall(unknownCaller);
  await openTab(page, 'My recents');
  await row(page, '+1 312 555 9876').click();
  await card(page).getByRole('button', { name: 'Add name & save' }).click();
  await card(page).getByRole('textbox', { name: 'First name' }).fill('Abby');
  await page.keyboard.press('Enter');
  await expect(row(page, 'Abby')).toBeVisible();
  cloud.control.stepCall({ guid: named, step: 'completed' });
  // The same number now calls the colleague, whose row must show the name that the first agent has
  // just saved.
  startCall(unknownCaller, colleagueGuid);
  await openTab(colleague, 'My recents');
  await expect(row(colleague, 'Abby')).toContainText('Ringing');

  const guid = startCall(client.phone);
  // The call and the message need different timestamps, because the row shows only the newer one.
  await page.waitForTimeout(5);
  cloud.control.receiveMessage({ from: client.phone, to: businessNumber, text: 'How much is it?' });
  // The call ends after the message has arrived, but it started earlier. The row must keep showing
  // the message.
  cloud.control.stepCall({ guid, step: 'completed' });
  await openTab(page, 'Unanswered');
  await expect(row(page, 'How much is it?')).toBeVisible();

  await openClient(page, client);
  // The draft is typed before the colleague deletes the client. It must survive the deletion, and
  // it must still be possible to send it.
  await messageField(page).fill('It is 300');
  await openClient(colleague, client);
  await card(colleague).getByRole('button', { name: 'Delete client' }).click();
  await answerDialog(colleague, 'Delete');
  await expect(card(page)).not.toContainText(client.name);
  await expect(messageField(page)).toHaveValue('It is 300');
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect(thread(page)).toContainText('It is 300');

  // The form is left with only a first name. Opening another client must not discard it, so
  // choosing "Add client" again shows "Lena".
  await chooseOption(page, 'Add client');
  await card(page).getByRole('textbox', { name: 'First name' }).fill('Lena');
  await openClient(page, other);
  await chooseOption(page, 'Add client');
  await expect(card(page)).toContainText('Lena');
});

test('rows stay under the pointer when new rows appear above them', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const viewport = page.locator('cdk-virtual-scroll-viewport');
  // The wheel scrolls whatever is under the pointer, so the pointer has to be over the list first.
  await page.getByRole('listitem').nth(3).hover();
  await page.mouse.wheel(0, 300);
  const readTop = () => viewport.evaluate(({ scrollTop }) => scrollTop);
  // `wheel` doesn't wait for the scrolling to finish, so the position is polled.
  await expect.poll(readTop).toBe(300);
  const { x, y } = (await viewport.boundingBox()) ?? { x: 0, y: 0 };
  // Reads the row at a fixed point of the window, 50 pixels right of and 200 below the corner of
  // the list. Both readings use the same point, so equal texts mean that the row hasn't moved.
  const readRow = () =>
    page.evaluate(
      ([left, top]) => document.elementFromPoint(left, top)?.closest('[id-test]')?.textContent,
      [x + 50, y + 200] as const,
    );
  const before = await readRow();
  // Without a row at that point both readings would be undefined, and the comparison at the end
  // would pass for nothing.
  expect(before).toBeTruthy();
  for (const from of [unknownCaller, '+13125559877']) {
    cloud.control.receiveMessage({ from, to: businessNumber, text: 'Good morning' });
  }
  // Two unknown numbers add two rows of 64 pixels above, so the list has to scroll from 300 to 428
  // to keep its content in place.
  await expect.poll(readTop).toBe(300 + 2 * 64);
  expect(await readRow()).toBe(before);
});

test('a client list that fails to load is loaded again by itself', async ({
  page,
  cloud,
  logIn,
}) => {
  // Added before the login, so that the very first request for the list fails.
  cloud.control.addRule({ path: '/v4/interactions', answer: { status: 503 } });
  await logIn();
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  // "Try again" is deliberately left alone: the rows must appear without a click.
  cloud.control.removeRules();
  await expect(page.getByRole('listitem').first()).toBeVisible();
  await openTab(page, 'Clients');
  await expect(page.getByRole('listitem').first()).toBeVisible();
});

test('a reload reads the clients from the cache and requests only the changes', async ({
  page,
  cloud,
  logIn,
}) => {
  // Listening starts before the login, because the line could otherwise be written before anyone
  // waits for it.
  const stored = page.waitForEvent('console', (line) => line.text().includes('] Cached '));
  await logIn();
  // Reloading before the clients are stored would find no cache to read.
  await stored;
  // The first login may request the whole list. Only requests made after the reload count below.
  cloud.control.forgetRequests();
  await page.reload();
  await openTab(page, 'Clients');
  await expect(page.getByRole('listitem').first()).toBeVisible();
  const urls = cloud.control.requests('/v4/*').map(({ url }) => url);
  expect(urls.filter((url) => url.includes('tab=Clients'))).toEqual([]);
  // One request with this parameter is enough. The check before it shows that the tab itself was
  // filled without a request.
  expect(urls).toContainEqual(expect.stringContaining('updatedSince='));
});

test('a link scrolls its client into view, and shows one warning for an unknown client', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openTab(page, 'Clients');
  // Sorts by last name in descending order and takes the first, so "Young" would win over "Adams".
  // A client at the end of the list is the one most likely to need scrolling. `filter` returns a
  // new array, so sorting doesn't reorder the scenario.
  const zoe = cloud.scenario.contacts
    .all()
    .filter(({ isAutomatic, isDeleted, lastName }) => !isAutomatic && !isDeleted && lastName)
    .sort((a, b) => (a.lastName < b.lastName ? 1 : -1))[0];
  if (!zoe) throw new Error('Nobody has a last name');
  const address = `${cloud.address}/ContactCenter/#/agent?interactionTab=Clients&interactionId=`;
  // Going straight to the link would change only the part after "#", and the browser wouldn't load
  // the page again. Leaving first makes the link start the application.
  await page.goto('about:blank');
  await page.goto(address + zoe.id);
  const zoesRow = page.locator(`[id-test="${zoe.id}"]`);
  await expect(zoesRow).toBeInViewport();
  await expect(zoesRow.getByRole('button')).toHaveAttribute('aria-current', 'true');
  // The parameters are removed from the address once they have been used.
  await expect(page).toHaveURL(/#\/agent$/);

  // This time only the part after "#" changes, so the page stays loaded and the earlier client
  // must remain selected.
  await page.goto(`${address}nobody&type=CouldNotLocateRequest`);
  await expect(page.getByRole('alert')).toContainText("We couldn't locate it in Workplace");
  await expect(page.getByRole('alert')).toHaveCount(1);
  await expect(zoesRow.getByRole('button')).toHaveAttribute('aria-current', 'true');
});

test('answering a call opens the caller, even from the client search', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: agentGuid } = await logIn();
  // Starting in another tab, with the search open, shows that answering switches both back to the
  // caller's row.
  await openTab(page, 'Clients');
  await expect(page.getByRole('listitem').first()).toBeVisible();
  await chooseOption(page, 'Search');
  const registered = page.getByRole('button', { name: 'Dial pad' });
  // The call is placed only after the dial pad is enabled, so that the webphone can ring.
  await expect(registered).toBeEnabled();
  cloud.telephony.placeCall({ userGuid: agentGuid, from: unknownCaller, businessNumber });
  await page.locator('app-webphone').getByRole('button', { name: 'Answer' }).click();
  const caller = row(page, '+1 312 555 9876');
  await expect(caller.getByRole('button')).toHaveAttribute('aria-current', 'true');
  await expect(caller).toContainText('Ongoing inbound call');
  await expect(page.getByRole('tab', { name: 'My recents' })).toHaveAttribute(
    'aria-selected',
    'true',
  );
});

test('with manual updates, new unanswered messages appear only after a refresh', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const rows = page.getByRole('listitem');
  await expect(rows.first()).toBeVisible();
  await page.getByRole('button', { name: 'Update mode' }).click();
  await page.getByRole('menuitemcheckbox').click();
  await page.keyboard.press('Escape');
  await expect(page.getByText(/^Last updated: Today, /)).toBeVisible();
  cloud.control.receiveMessage({ from: unknownCaller, to: businessNumber, text: 'Anybody there?' });
  await expect(page.getByText('You have new missed events.')).toBeVisible();
  // The notice above shows that the event has arrived, so a missing row means it was held back,
  // not that it is late.
  await expect(row(page, 'Anybody there?')).toHaveCount(0);
  await openTab(page, 'Clients');
  // The bell belongs to the "Unanswered" tab, and must be visible while another tab is open.
  await expect(page.locator('#Unanswered app-icon-bell')).toBeVisible();
  await page.reload();
  await expect(row(page, 'Anybody there?')).toBeVisible();
  // The time of the last update is still shown, so the chosen mode has survived the reload.
  await expect(page.getByText(/^Last updated: Today, /)).toBeVisible();
});
