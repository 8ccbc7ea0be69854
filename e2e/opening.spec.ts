/*
 * Checks which client the agent's page keeps open while calls ring, connect, merge, get
 * transferred and end. The tests place simulated calls through `cloud.telephony`, operate the
 * softphone with `press`, and then look at the row that the contact list marks as current. Calls
 * are addressed to a user by guid, so a test logs in and waits for the line before it places one.
 * Other tests change contacts or slow down requests behind the page's back, to show that neither
 * the open client nor half-typed text is lost.
 */
import type { Locator, Page } from '@playwright/test';
import { type Client, findTwoClients, openClient } from './clients.ts';
import { expect, test } from './page.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

const businessNumber = '+15125550100';
/**
 * The page formats these numbers, so the assertions look for "+1 512 555 8001" and "+1 512 555
 * 8002" instead of the raw values.
 */
const [ann, bob] = ['+15125558001', '+15125558002'];

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
/**
 * The locator is evaluated anew by each assertion, so it follows the mark from row to row and
 * across tabs.
 */
const opened = (page: Page) => page.locator('app-contacts-list [aria-current=true]');
const messageField = (page: Page) => page.getByRole('textbox', { name: 'Message' });
/**
 * With a ratio of 1 the whole row must be visible. A row that is cut off at the edge of the list
 * fails.
 */
const expectInView = (row: Locator) => expect(row).toBeInViewport({ ratio: 1 });
/** Opens the last rendered row, which scrolls the list, and returns the name in that row. */
const openLastRow = async (rows: Locator) => {
  // `last()` is resolved again at each use. The name is therefore read before the click, because
  // scrolling may render further rows, and the locator would then point to a different one.
  const lastRow = rows.last();
  const name = (await lastRow.locator('.name').last().textContent()) ?? '';
  await lastRow.click();
  await expect(opened(lastRow.page())).toContainText(name);
  return name;
};
/**
 * Waits for the focus, so that the search has been rendered and is ready for input before the
 * caller fills or closes it.
 */
const openSearch = async (page: Page) => {
  await page.locator('app-contact-list-header app-options-menu button').click();
  await page.getByRole('menuitem', { name: 'Search' }).click();
  await expect(page.getByRole('searchbox')).toBeFocused();
};
/**
 * Limited to the search, because other parts of the page may have a button with the same name.
 */
const closeSearch = (page: Page) =>
  page.locator('app-contacts-search').getByRole('button', { name: 'Close' }).click();
const expectTab = (page: Page, name: string) =>
  expect(page.getByRole('tab', { name })).toHaveAttribute('aria-selected', 'true');

test("after a call, the page doesn't leave the client that the agent has opened", async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
  await press(page, 'Answer');
  await expect(opened(page)).toContainText('+1 512 555 8001');
  await expectTab(page, 'My recents');
  await press(page, 'Hang up');
  // Waiting for the dial pad button makes the next check run after the softphone has left the
  // call, not while it is still hanging up.
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  await expect(opened(page)).toContainText('+1 512 555 8001');

  await openTab(page, 'Unanswered');
  // The caller's row must lose its mark before the name is read. Until then, the first list item
  // may still belong to the previous tab.
  await expect(opened(page)).not.toContainText('+1 512 555 8001');
  const name =
    (await page.getByRole('listitem').first().locator('.name').last().textContent()) ?? '';
  // No row was clicked here: choosing the tab is enough to open its first client.
  await expect(opened(page)).toContainText(name);
  await messageField(page).fill('We will call you back.');
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  // The reply switches the tab, but the same client must stay open.
  await expectTab(page, 'My recents');
  await expect(page.locator('app-communication-thread')).toContainText('We will call you back.');
  // The page must not return to the last caller, not even after a delay.
  await page.waitForTimeout(1500);
  await expect(opened(page)).toContainText(name);

  await openTab(page, 'Clients');
  await page.locator('app-webphone').getByRole('button', { name: 'New message' }).click();
  await expect(opened(page)).toContainText('Send a new message');
  // An assertion succeeds at its first match and would miss a later change. The pause gives a
  // delayed switch time to happen before the text is checked a second time.
  await page.waitForTimeout(1000);
  await expect(opened(page)).toContainText('Send a new message');

  cloud.telephony.placeCall({ userGuid, from: bob, businessNumber });
  await press(page, 'Answer');
  await expect(opened(page)).toContainText('+1 512 555 8002');
  await page.getByRole('link', { name: 'Reports' }).click();
  await expect(page).toHaveURL(/#\/reports/);
  // The call changes its state while the agent's page is closed. After the return, the caller must
  // still be the open client.
  await press(page, 'Hold');
  await page.getByRole('button', { name: 'Workspace' }).click();
  await page.getByRole('menuitem', { name: 'Agent' }).click();
  await expect(opened(page)).toContainText('+1 512 555 8002');
  await expectTab(page, 'My recents');
});

test('the page shows the client of the current call, even after the search is closed', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client, other] = findTwoClients(cloud);
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  // The placeholder contains the client's name, so waiting for it proves that the thread has
  // changed to this client before the test goes on.
  const openFound = async ({ name }: Client) => {
    await openSearch(page);
    await page.getByRole('searchbox').fill(name);
    await page.locator('app-contacts-search-item').first().click();
    await expect(page.getByPlaceholder(`Write a message to ${name}`)).toBeVisible();
  };
  await openFound(client);
  await page.locator('app-contact-info').getByRole('button', { name: 'Call' }).first().click();
  await expect(card(page)).toContainText(client.name);
  // The list is back once the search is closed, and its current row must be the client being
  // called, not a row from before the search.
  await closeSearch(page);
  await expect(opened(page)).toContainText(client.name);

  // The call is answered immediately. Only then does the page ask what to do with unsent files.
  await openFound(other);
  const file = { name: 'offer.png', mimeType: 'image/png', buffer: Buffer.from('offer') };
  await page.locator('app-communication-thread input[type=file]').setInputFiles([file]);
  cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
  await press(page, 'Hold & Answer');
  // The dialog must be open before Mute is pressed. Otherwise the test wouldn't show that the call
  // is connected while the question is still unanswered.
  await page.getByRole('dialog').waitFor();
  await press(page, 'Mute'); // The caller is already connected.
  await expect(card(page).getByRole('button', { name: 'Unmute' })).toBeVisible();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(opened(page)).toContainText('+1 512 555 8001');
});

test('the caller stays open when a colleague deletes the client during the call', async ({
  page,
  cloud,
  logIn,
}) => {
  const { contacts, events } = cloud.scenario;
  const [client] = findTwoClients(cloud);
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  // The call comes from the client's stored number, so the page can show a name instead of a
  // number.
  cloud.telephony.placeCall({ userGuid, from: client.phone, businessNumber });
  await press(page, 'Answer');
  await expect(opened(page)).toContainText(client.name);
  await expect(card(page)).toContainText(client.name);

  const contact = contacts.get(client.id)!;
  const deleted = { ...contact, isDeleted: true };
  // The contact is stored as deleted before the event is sent, so a page that reacts by requesting
  // the contact again would find the new state.
  contacts.put(deleted);
  events.emit('contacts', { deleted: [deleted] });
  await expect(opened(page)).toContainText('Ongoing inbound call');
  await expect(opened(page)).not.toContainText(client.name);
  await expect(card(page)).not.toContainText(client.name);

  // The copy is made from `contact`, not from `deleted`, so it lacks the deletion mark but keeps
  // the caller's phone number. By this number the page can connect the new client with the ongoing
  // call.
  const added = { ...contact, id: contacts.nextId(), firstName: 'Nina', lastName: 'Vale' };
  contacts.put(added);
  events.emit('contacts', { created: [added] });
  await expect(opened(page)).toContainText('Nina Vale');
  await expect(card(page)).toContainText('Nina Vale');
});

test('when the client leaves a conference, the page shows the remaining person', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
  await press(page, 'Answer');
  await press(page, 'Add to Call');
  await softphone(page).getByRole('textbox', { name: 'Phone number' }).fill(bob);
  await page.keyboard.press('Enter');
  // The second call is running, but until the merge the first caller remains the open client.
  await expect(opened(page)).toContainText('+1 512 555 8001');
  await press(page, 'Merge');
  await expect(card(page)).toContainText(/8001.*8002/); // Both clients are in the conference.
  await expect(opened(page)).toContainText('+1 512 555 8001');
  cloud.telephony.leave(ann);
  await expect(opened(page)).toContainText('+1 512 555 8002');
  await expect(opened(page)).toContainText('Connected outbound call'); // The call that added Bob.
});

test('a client whom a colleague transfers to the agent opens on the page', async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  const { extension } = await logIn();
  await waitForLine(cloud);
  // The first user leaves the agent's page, so that the transfer has to bring it back.
  await page.getByRole('button', { name: 'Workspace' }).click();
  await page.getByRole('menuitem', { name: 'Supervisor' }).click();

  // Setting the length empties the returned array in place. Entries from the first user's login
  // are then gone before `waitForLine` runs for the colleague.
  cloud.telephony.sipLog().length = 0;
  const { page: colleague, user } = await openAs('TenantAgent');
  // This guid belongs to the colleague, so the client's call rings there and not on `page`.
  const { guid: userGuid } = user;
  await waitForLine(cloud);
  const [client] = findTwoClients(cloud);
  cloud.telephony.placeCall({ userGuid, from: client.phone, businessNumber });
  await press(colleague, 'Answer');
  await press(colleague, 'Add to Call');
  await softphone(colleague).getByRole('textbox', { name: 'Phone number' }).fill(extension);
  await colleague.keyboard.press('Enter');
  await press(page, 'Answer');
  await expect(card(page).getByRole('button', { name: 'Hang up' })).toBeVisible();
  // Answering the colleague's call doesn't change the page. The switch to the agent's page is
  // expected after the transfer.
  await expect(page).toHaveURL(/#\/supervisor/);
  await press(colleague, 'Transfer');
  await expect(page).toHaveURL(/#\/agent/);
  await expect(opened(page)).toContainText(client.name);
  await expectTab(page, 'My recents');
});

for (const fieldName of ['Message', 'Email']) {
  test(`a ringing call doesn’t interrupt an agent who is typing in the field "${fieldName}"`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const [client] = findTwoClients(cloud);
    const { guid: userGuid } = await logIn();
    await waitForLine(cloud);
    await openSearch(page);
    await page.getByRole('searchbox').fill(client.phone);
    await page.locator('app-contacts-search-item').click();
    await expect(messageField(page)).toHaveAttribute('placeholder', new RegExp(client.name));
    const field = page.getByRole('textbox', { name: fieldName });
    await field.click();
    await field.fill('On my ');
    cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
    // The search disappears when the call rings. Waiting for this ensures that the page has
    // reacted to the call before the typing continues.
    await expect(page.getByRole('searchbox')).toBeHidden();
    // The keys go to whichever element has the focus. `fill` would focus the field itself and hide
    // that the call had taken the focus away.
    await page.keyboard.type('way');
    // The optional space accepts both "On my way" and "On myway", the result when a field drops
    // the trailing space of "On my ".
    await expect(field).toHaveValue(/^On my ?way$/); // E-mail addresses contain no spaces.
    await expect(messageField(page)).toHaveAttribute('placeholder', new RegExp(client.name));
  });
}

test('a half-typed name of a caller is kept during another call', async ({
  page,
  cloud,
  logIn,
}) => {
  const [, other] = findTwoClients(cloud);
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
  await press(page, 'Answer');
  await expect(opened(page)).toContainText('+1 512 555 8001');
  await page.getByRole('button', { name: 'Add name & save' }).click();
  const name = page.getByRole('textbox', { name: 'Last name' });
  await expect(name).toBeFocused();
  await page.keyboard.type('Abb');
  // The second caller is a known client, so the open row can be recognised by name.
  cloud.telephony.placeCall({ userGuid, from: other.phone, businessNumber });
  await press(page, 'Hold & Answer');
  await expect(opened(page)).toContainText(other.name);
  await page.getByRole('listitem').filter({ hasText: '+1 512 555 8001' }).click();
  await expect(name).toHaveValue('Abb');
  // The draft comes back with the row, but the field doesn't take the focus again.
  await expect(name).not.toBeFocused();
});

// Both rules keep the list from loading until they are removed: the first holds the answer back
// for a minute, the second makes the request fail.
for (const [problem, rule, fieldName] of [
  ['loads slowly', { delayInMs: 60_000 }, 'Message'],
  ['must be loaded again', { answer: { status: 503 } }, 'Comment'],
] as const) {
  test(`a list that ${problem} doesn’t interrupt an agent who is writing`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const [client] = findTwoClients(cloud);
    await logIn();
    await openClient(page, client);
    // The rule is added after the client has been opened, so it affects the list that the tab
    // "Team" requests, not the opening of the client.
    cloud.control.addRule({ path: '/v4/interactions', ...rule });
    await openTab(page, 'Team');
    await page.locator('app-contact-info').getByRole('tab', { name: 'Comment' }).click();
    const field = page.getByRole('textbox', { name: fieldName });
    await field.click();
    await expect(field).toBeEditable();
    await page.keyboard.type('On my ');
    cloud.control.removeRules();
    // A visible row shows that the list has loaded, which is the moment when the page could take
    // the focus from the half-written text.
    await expect(page.getByRole('listitem').first()).toBeVisible();
    await page.keyboard.type('way');
    await expect(field).toHaveValue(/On my way/);
    await expect(messageField(page)).toHaveAttribute('placeholder', new RegExp(client.name));

    // With the agent done writing, changing the tab must open a client as usual.
    await openTab(page, 'My recents');
    await expect(opened(page)).toBeVisible();
  });
}

test('the open row, the newest rows and the caller stay in view', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  await openTab(page, 'My recents');
  const rows = page.locator('#Recent-list').getByRole('listitem');
  await rows.nth(3).click();
  await expect(rows.nth(3).locator('[aria-current=true]')).toBeVisible();
  await openSearch(page);
  await closeSearch(page);
  await expectInView(opened(page));
  // The fourth row is close to the top, so showing it must not scroll the newest rows away.
  await expectInView(rows.first());

  const name = await openLastRow(rows);
  await openSearch(page);
  await closeSearch(page);
  await expectInView(opened(page));
  await expect(opened(page)).toContainText(name);

  await openSearch(page);
  cloud.telephony.placeCall({ userGuid, from: ann, businessNumber });
  // The list was last scrolled to a row far down, yet the new caller's row must be visible
  // although the search is open.
  await expectInView(rows.filter({ hasText: '+1 512 555 8001' }));
  // The wheel scrolls what is under the mouse, so the pointer is moved over the list first. The
  // caller's row has to leave the view, or the check after answering would prove nothing.
  await rows.nth(3).hover();
  await page.mouse.wheel(0, 600);
  await expect(rows.filter({ hasText: '+1 512 555 8001' })).not.toBeInViewport();
  await press(page, 'Answer');
  await expect(opened(page)).toContainText('+1 512 555 8001');
  await expectInView(opened(page));

  await press(page, 'Hang up');
  await openTab(page, 'Clients');
  await openLastRow(page.locator('#Clients-list').getByRole('listitem'));
  await openSearch(page);
  cloud.telephony.placeCall({ userGuid, from: bob, businessNumber });
  // In this tab the ringing call must not move the list away from the open client.
  await expectInView(opened(page));
});
