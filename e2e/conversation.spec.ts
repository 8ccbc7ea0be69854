import type { Locator, Page } from '@playwright/test';
import { createInboundMessage } from '../dev/cloud/scenario/journal.ts';
import { findTwoClients, openClient } from './clients.ts';
import { expect, test, waitForEvents } from './page.ts';
import { waitForLine } from './softphone.ts';

const businessNumber = '+15125550100';
/**
 * Locators are evaluated again at each use, so this one and messageField refer to whichever client
 * is open at that moment.
 */
const thread = (page: Page) => page.locator('app-communication-thread');
const messageField = (page: Page) => page.getByRole('textbox', { name: 'Message' });
/**
 * The click waits until the button is enabled, so calling this also waits for an editor that can't
 * send yet.
 */
const send = (page: Page) => page.getByRole('button', { name: 'Send', exact: true }).click();

const picture = { name: 'offer.png', mimeType: 'image/png', buffer: Buffer.from('offer') };
/**
 * Starts listening before the click, since the event could otherwise be missed. The caller gets
 * the dialog still unanswered and may choose files much later, even after another client has
 * opened.
 */
const openFileDialog = async (page: Page) => {
  const dialog = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Add file' }).click();
  return dialog;
};

/** Opens a new message, and waits until its number field has taken the focus. */
const openNewMessage = async (page: Page) => {
  await page.getByRole('button', { name: 'New message', exact: true }).click();
  const numberField = thread(page).getByRole('textbox', { name: 'Phone number' });
  await expect(numberField).toBeFocused();
  return numberField;
};

/**
 * The top edge in pixels relative to the viewport. It changes when the history scrolls, and also
 * when content is added above the item without the scroll position being corrected.
 */
const place = (item: Locator) => item.evaluate((element) => element.getBoundingClientRect().top);

test('the history keeps its scroll position while older and new messages load', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  // The messages are one hour apart and begin 90 days ago. Number 219 is 219 hours, or about 9
  // days, later than number 0, so even the newest is about 81 days old and the list is in
  // chronological order.
  const start = Date.now() - 90 * 24 * 3_600_000;
  for (let index = 0; index < 220; index += 1) {
    const message = createInboundMessage(client.phone, businessNumber, `Old message ${index}`);
    // The time comes after the spread, so it replaces the one that the created message may have.
    cloud.scenario.journal.put({ ...message, at: new Date(start + index * 3_600_000) });
  }
  await logIn();
  await openClient(page, client);
  await expect(thread(page).getByText('Old message 219')).toBeAttached();
  // Wheel events go to the element under the pointer, so the pointer must be over the history
  // before the scrolling starts.
  await thread(page).hover();
  // Scrolls up through three pages of the history with the mouse wheel.
  const target = thread(page).getByText('Old message 100', { exact: true });
  // Each attempt scrolls up by 300 pixels and gives the target 200 ms to appear. A failed attempt
  // is repeated, which also covers the time in which older messages are still loading.
  await expect(async () => {
    await page.mouse.wheel(0, -300);
    await expect(target).toBeInViewport({ timeout: 200 });
  }).toPass();
  // Lets the scrolling and any pages that are still loading settle, because the position read next
  // is the reference for the comparison.
  await page.waitForTimeout(1500);
  const before = await place(target);
  // Waits for each message to be in the document before the next step, so the second measurement
  // is taken after both were added. They needn't be visible, since the user is reading far above
  // them.
  for (const text of ['News one', 'News two']) {
    cloud.control.receiveMessage({ from: client.phone, to: businessNumber, text });
    await expect(thread(page).getByText(text)).toBeAttached();
  }
  // The history may move in neither direction. Less than two pixels are tolerated, for example for
  // rounding.
  expect(Math.abs((await place(target)) - before)).toBeLessThan(2);

  const oldest = cloud.scenario.journal
    .withClient(client.phone)
    .find((entry) => entry.kind === 'message' && entry.text === 'Old message 0');
  // The reload discards the pages loaded so far, so the link has to bring up the oldest message by
  // itself.
  await page.reload();
  await openClient(page, client, `&requestGuid=${oldest?.guid}`);
  await expect(thread(page).getByText('Old message 0', { exact: true })).toBeInViewport();
});

test('a link opens a call between colleagues after their names have loaded', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid } = await logIn();
  // Collects the user's requests with every other user and takes the first. The colleague's guid
  // is kept next to each request because the link needs both.
  const [call] = [...cloud.scenario.users.keys()].flatMap((otherGuid) =>
    cloud.scenario.journal
      .betweenColleagues(guid, otherGuid)
      .map((request) => ({ otherGuid, requestGuid: request.guid })),
  );
  if (!call) throw new Error('Nobody has called the user');
  // The delay is far longer than the waits below, so the names stay out until the rule is removed.
  const rule = cloud.control.addRule({ path: '/v4/users', delayInMs: 60_000 });
  // Addresses that differ only after the # don't load the page again. The detour over a blank page
  // forces a full start with the link.
  await page.goto('about:blank');
  const link = `interactionTab=Colleagues&interactionId=${call.otherGuid}&requestGuid=${call.requestGuid}`;
  await page.goto(`${cloud.address}/ContactCenter/#/agent?${link}&type=CouldNotLocateRequest`);
  // Makes sure that the link is being handled while the names are still missing, before the rule
  // is removed.
  await expect(thread(page).getByRole('status', { name: 'Loading' })).toBeVisible();
  cloud.control.removeRules([rule]);
  // An attribute selector, because a guid can begin with a digit, which a plain #id selector
  // doesn't accept.
  await expect(thread(page).locator(`[id="${call.requestGuid}"]`)).toHaveClass(/blink/);
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('drafts, notes and sent messages stay with their client when another client is opened', async ({
  page,
  cloud,
  logIn,
}) => {
  const [first, second] = findTwoClients(cloud);
  await logIn();
  await openClient(page, first);
  const item = thread(page).locator('app-communication-item').last();
  await item.hover();
  await item.getByRole('button', { name: 'Add note' }).click();
  // Evaluated again when the first client is reopened below, so it then finds the note field in
  // the newly built history.
  const note = thread(page).getByRole('textbox', { name: 'Note' }).last();
  await expect(note).toBeFocused();
  await page.keyboard.type('Ask for the key');
  await messageField(page).pressSequentially('On my ');
  // The message arrives between "On my " and "way". The complete text in the history further down
  // shows that the update didn't disturb the draft.
  cloud.control.receiveMessage({ from: first.phone, to: businessNumber, text: 'Where are you?' });
  await expect(thread(page)).toContainText('Where are you?');
  await messageField(page).pressSequentially('way');
  // Keeps the request pending, so that its response arrives while the second client is open.
  const rule = cloud.control.addRule({ path: '*/send', delayInMs: 60_000 });
  await send(page);
  await messageField(page).pressSequentially('Ten minutes');
  // Text that the user types while another client opens must not end up in that client's message.
  await openClient(page, second);
  // Goes to whatever has the focus. The empty field then shows that neither these words nor the
  // first client's draft ended up with the second client.
  await page.keyboard.type(' at most');
  await expect(messageField(page)).toHaveValue('');
  await messageField(page).fill('Good morning');
  // Lets the first client's message finish. That must not clear the text that now belongs to the
  // second client.
  cloud.control.removeRules([rule]);
  await expect(messageField(page)).toHaveValue('Good morning');
  await openClient(page, first);
  await expect(thread(page)).toContainText('On my way');
  await expect(messageField(page)).toHaveValue('Ten minutes');
  await expect(note).toHaveValue('Ask for the key');
  // Undo must not restore another client's text.
  await messageField(page).press('Control+a');
  // Deleting with the keyboard leaves a step in the browser's undo history. After a visit to the
  // other client and back, Ctrl+Z must not find any text there.
  await messageField(page).press('Delete');
  await openClient(page, second);
  await messageField(page).fill('');
  await openClient(page, first);
  await messageField(page).press('Control+z');
  await expect(messageField(page)).toHaveValue('');
  expect(cloud.control.requests('*/send')).toHaveLength(1);
});

test('a message without a response is sent only once, even if the user clicks "Send" again', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  await messageField(page).fill('On my way');
  // Without realtime events, the page can't learn from the cloud that the message was sent.
  cloud.control.changeRealtime('offline');
  // The cloud carries out the request but drops the connection, so for the page the outcome is
  // unknown and the text has to stay.
  const lost = cloud.control.addRule({ path: '*/send', isCarriedOut: true, disconnect: true });
  await send(page);
  await expect(messageField(page)).toHaveValue('On my way');
  // Now the page can't load the history either, so the second click can't find out whether the
  // message exists. It must neither clear the field nor send again.
  const history = cloud.control.addRule({ path: '*', method: 'GET', disconnect: true });
  // From here on a repeated request would get through, and would show up in the count at the end.
  cloud.control.removeRules([lost]);
  await send(page);
  await expect(page.getByRole('button', { name: 'Send', exact: true })).toBeEnabled();
  await expect(messageField(page)).toHaveValue('On my way');
  cloud.control.removeRules([history]);
  // With the history available again, the third click clears the field. The single request in the
  // record shows that this happened without sending a second time.
  await send(page);
  await expect(messageField(page)).toHaveValue('');
  await expect(thread(page).getByText('On my way')).toHaveCount(1);
  expect(cloud.control.requests('*/send')).toHaveLength(1);
});

test('a message that is sent after a reload disappears from the message field', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  await messageField(page).fill('On my way');
  const slow = cloud.control.addRule({ path: '*/send', delayInMs: 60_000 });
  await send(page);
  // The reload must not come before the request has reached the cloud, or there would be no sent
  // message to wait for.
  await expect.poll(() => cloud.control.requests('*/send')).toHaveLength(1);
  // A page with unsaved text may ask before it is left. The browser waits for an answer, so the
  // handler has to accept the question for the reload to go on.
  page.on('dialog', (dialog) => void dialog.accept());
  await page.reload();
  await openClient(page, client);
  await expect(messageField(page)).toHaveValue('On my way');
  // The page must be connected again, or it would miss the event about the sent message.
  await waitForEvents(cloud, 1);
  // Completes the request of the page before the reload. The new page never sent it, and has to
  // recognize its restored draft as the sent message.
  cloud.control.removeRules([slow]);
  await expect(messageField(page)).toHaveValue('');
  await expect(thread(page).getByText('On my way')).toHaveCount(1);
});

test('after too many messages, nobody in the account can send for a while', async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  const { page: colleaguePage } = await openAs('TenantAgent');
  await openClient(page, client);
  await openClient(colleaguePage, client);
  // Both pages must be connected before the limit is set, because the colleague's page does
  // nothing itself that would tell it about the limit.
  await waitForEvents(cloud, 2);
  cloud.control.limitMessages({ seconds: 600 });
  for (const somebody of [page, colleaguePage]) {
    // Minutes and seconds with two digits each: 600 seconds start at 10:00 and count down from
    // there.
    await expect(thread(somebody).getByRole('timer')).toHaveText(/^\d\d:\d\d$/);
  }
  await messageField(page).fill('Hello');
  await expect(page.getByRole('button', { name: 'Send', exact: true })).toBeDisabled();
  // A new limit of one second takes the place of the long one, so the test doesn't have to wait
  // ten minutes for the timer to disappear.
  cloud.control.limitMessages({ seconds: 1 });
  await expect(thread(page).getByRole('timer')).toBeHidden();
  await send(page);
  await expect(thread(page).locator('app-communication-item').last()).toContainText('Hello');
});

test("files stay attached until the message is sent, without those that the number can't send", async ({
  page,
  cloud,
  logIn,
}) => {
  const [first] = findTwoClients(cloud);
  await logIn();
  await openClient(page, first);
  // All four are passed as image/png below, so the later refusal of offer.pdf can't come from the
  // MIME type.
  const names = ['one.png', 'two.png', 'three.png', 'offer.pdf'];
  await thread(page)
    .locator('input[type=file]')
    .setInputFiles(
      names.map((name) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) })),
    );
  await expect(thread(page)).toContainText('4 of 10 attachments');
  // The history also shows the number, so the test only looks in the editor.
  const editor = page.locator('app-message-editor');
  // The first number accepts all four files. Changing to the +1 800 number drops the PDF, which
  // takes the count from 4 to 3 and names the file in a notice.
  await editor.getByRole('button', { name: 'Austin main line' }).click();
  await page.getByRole('menuitem', { name: '+1 800' }).click();
  await expect(thread(page)).toContainText('3 of 10 attachments');
  await expect(page.getByText(/^Files of this type can't be sent.*: offer\.pdf$/)).toBeVisible();

  // Opens some other client and comes back, which the three remaining files must survive.
  await page.getByRole('listitem').filter({ hasNotText: first.name }).first().click();
  await page.getByRole('button', { name: 'Go back' }).click();
  await expect(thread(page)).toContainText('3 of 10 attachments');
  await send(page);
  await expect(thread(page)).not.toContainText('attachments');
  // The message field is cleared before the request is sent.
  await expect.poll(() => cloud.control.requests('*/send')).toHaveLength(1);
  const [sent] = cloud.control.requests('*/send');
  // The arrays must also have the same length, so a PDF that was sent along would fail here and
  // not just be overlooked.
  expect(sent?.body).toMatchObject({
    from: expect.stringMatching(/^\+1800/),
    attachments: names.slice(0, 3).map((name) => ({ name })),
  });

  await editor.getByRole('button', { name: 'Service hotline' }).click();
  await page.getByRole('menuitem', { name: 'Houston branch' }).click();
  await expect(editor.getByRole('button', { name: 'Houston branch' })).toBeVisible();
  // A key press doesn't wait for the button to be enabled, as a click would, so it works even if
  // the button is marked as disabled.
  await editor.getByRole('button', { name: 'Add file' }).press('Enter');
  await expect(page.getByText('MMS is unavailable')).toBeVisible();
});

test("a file that can't be read doesn't keep the other chosen files from being attached", async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  // Replaces the browser's way of reading files before any are chosen. The original method is kept
  // first, because the replacement still calls it for the files that can be read.
  await page.evaluate(() => {
    const { arrayBuffer } = File.prototype;
    File.prototype.arrayBuffer = function (this: File) {
      return this.name === 'gone.png'
        ? Promise.reject(new DOMException('deleted', 'NotFoundError'))
        : arrayBuffer.call(this);
    };
  });
  const names = ['one.png', 'gone.png', 'two.png'];
  await thread(page)
    .locator('input[type=file]')
    .setInputFiles(
      names.map((name) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) })),
    );
  // Three files were chosen and one fails, so two remain attached while the notice names the
  // third.
  await expect(thread(page)).toContainText('2 of 10 attachments');
  await expect(page.getByText("These files couldn't be read: gone.png")).toBeVisible();
});

test('a message can only be sent once its file has been read', async ({ page, cloud, logIn }) => {
  const [client, other] = findTwoClients(cloud);
  await logIn();
  await openClient(page, other);
  // Gives the other client a text that could be sent, so that its button can show below whether it
  // is affected by the slow file.
  await messageField(page).fill('Hello');
  await openClient(page, client);
  await messageField(page).fill('Our offer');
  // Makes each file read wait for a promise that the test resolves later. The returned object only
  // contains the promise and isn't one itself, so the handle is available at once.
  const drive = await page.evaluateHandle(() => {
    const { arrayBuffer } = File.prototype;
    const slowDrive = Promise.withResolvers<void>();
    File.prototype.arrayBuffer = async function (this: File) {
      await slowDrive.promise;
      return arrayBuffer.call(this);
    };
    return slowDrive;
  });
  await thread(page).locator('input[type=file]').setInputFiles(picture);
  await expect(thread(page)).toContainText('Uploading attachments');
  const sendButton = page.getByRole('button', { name: 'Send', exact: true });
  await expect(sendButton).toBeDisabled();
  await openClient(page, other);
  // Only the client whose file is still being read is blocked, not the editor as a whole.
  await expect(sendButton).toBeEnabled();
  await openClient(page, client);
  // Lets the read finish after the client was opened again. The file must still be attached to
  // that client's draft.
  await drive.evaluate(({ resolve }) => resolve());
  await expect(thread(page)).toContainText('1 of 10 attachments');
  await send(page);
  await expect.poll(() => cloud.control.requests('*/send')).toHaveLength(1);
  const [sent] = cloud.control.requests('*/send');
  expect(sent?.body).toMatchObject({ message: 'Our offer', attachments: [{ name: 'offer.png' }] });
});

test("typing a client's number opens that client and keeps the text", async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  await messageField(page).fill('Good morning');
  await page.getByRole('tab', { name: 'My recents' }).click();
  const numberField = await openNewMessage(page);
  // Leaves out the first character: +12145551000, for example, would become 12145551000. The page
  // has to recognize the client from this spelling too.
  await numberField.fill(client.phone.slice(1));
  await messageField(page).fill('How are you?');
  await thread(page).getByRole('button', { name: 'Open', exact: true }).click();
  // The client's existing draft comes first and the new text follows on its own line, so neither
  // is lost.
  await expect(messageField(page)).toHaveValue('Good morning\nHow are you?');
  await expect(messageField(page)).toHaveAttribute(
    'placeholder',
    `Write a message to ${client.name}`,
  );
  await expect(messageField(page)).toBeFocused();
  const row = page.locator('[aria-current=true]');
  await expect(row).toContainText(client.name);
  await expect(row).toContainText('Draft:');
  // The list follows the draft immediately: without text, the row must lose its mark again.
  await messageField(page).fill('');
  await expect(row).not.toContainText('Draft:');
});

test('a message contains the latest text and goes to the latest number, even before a render', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await page.getByRole('tab', { name: 'My recents' }).click();
  const numberField = await openNewMessage(page);
  await numberField.fill('312 555 9876');
  await messageField(page).fill('It costs 30');
  await expect(page.getByRole('button', { name: 'Send', exact: true })).toBeEnabled();
  // The whole callback runs in one go in the page, so nothing can be rendered between its steps.
  // The submission must therefore use the values just typed, not the ones last rendered.
  await messageField(page).evaluate(
    (field: HTMLTextAreaElement, phone) => {
      // Assigning a value doesn't trigger any event, so the input event has to be dispatched for
      // the page to notice the change.
      const type = (element: Element | null, value: string) => {
        if (element) Object.assign(element, { value });
        element?.dispatchEvent(new InputEvent('input', { bubbles: true }));
      };
      type(phone, '312 555 9877');
      type(field, 'It costs 300');
      // Unlike submit(), this fires the submit event that the page listens to.
      field.form?.requestSubmit();
      // Appends to what the field holds right after submitting. If it was cleared at once, the
      // result is "And"; otherwise it would be "It costs 300And".
      type(field, `${field.value}And`);
    },
    await numberField.elementHandle(),
  );
  await expect.poll(() => cloud.control.requests('*/send')).toHaveLength(1);
  const [sent] = cloud.control.requests('*/send');
  expect(sent?.body).toMatchObject({ to: ['+13125559877'], message: 'It costs 300' });
  await expect(thread(page)).toContainText('It costs 300');
  await expect(messageField(page)).toHaveValue('And');
});

test('sending a message clears the field, even before a render', async ({ page, cloud, logIn }) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  // The text appears and is sent within a single step. A binding that only compares the states
  // before and after it would see no difference, and would leave the text in the field.
  await messageField(page).evaluate((field: HTMLTextAreaElement) => {
    field.value = 'On my way';
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    field.form?.requestSubmit();
  });
  await expect(thread(page).getByText('On my way')).toHaveCount(1);
  await expect(messageField(page)).toHaveValue('');
});

test('after a double click on "Send", the user continues with the next message', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  await messageField(page).fill('On my way');
  // The second click comes when the message may already be on its way. It must not send again or
  // keep the focus, because the next words go to whatever is focused.
  await page.getByRole('button', { name: 'Send', exact: true }).dblclick();
  await page.keyboard.type('Ten minutes');
  await expect(thread(page).getByText('On my way')).toHaveCount(1);
  await expect(messageField(page)).toHaveValue('Ten minutes');
});

test('a click on "Send" counts, even if it began before the button was enabled', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  // A locator in place of the helper of the same name, because the press and the release have to
  // be separate steps here.
  const send = page.getByRole('button', { name: 'Send', exact: true });
  await messageField(page).focus();
  await send.hover();
  await page.mouse.down();
  await page.keyboard.type('On my way');
  // The button must be enabled before the mouse is released, so that only the press falls into the
  // time when the field was empty.
  await expect(send).toBeEnabled();
  await page.mouse.up();
  await expect(thread(page).getByText('On my way')).toHaveCount(1);
  await expect(messageField(page)).toHaveValue('');
});

test('a message that is sent after the session has ended stays in the field', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await page.getByRole('tab', { name: 'My recents' }).click();
  const numberField = await openNewMessage(page);
  // Only now, since logging in and opening the new message still need valid tokens.
  cloud.control.refuseTokens(['access', 'refresh', 'web']);
  await numberField.fill('312 555 9876');
  await expect(page.getByText('Your session has ended. Log in again to continue.')).toBeVisible();
  await messageField(page).fill('On my');
  await send(page);
  await expect(messageField(page)).toHaveValue('On my');
  // Puts the cursor at the end, so that the typed rest completes the text and shows that the field
  // can still be edited.
  await messageField(page).press('End');
  await page.keyboard.type(' way');
  await expect(messageField(page)).toHaveValue('On my way');
});

for (const menu of ["Choose the client's number", 'Austin main line']) {
  test(`a call that opens another client closes the menu "${menu}" and ignores the file dialog`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const { contacts } = cloud.scenario;
    // Takes clients with at least two numbers.
    const [client, called] = contacts
      .all()
      .filter(({ channels, isAutomatic }) => channels[1]?.phone && !isAutomatic);
    if (!client || !called) throw new Error('Fewer than two clients have two numbers');
    const calledNumber = { id: 'called', phone: '+12145551000', labels: [] };
    // Puts an additional number first. This happens before the login, so the page loads the client
    // with it.
    contacts.put({ ...called, channels: [calledNumber, ...called.channels] });
    const { guid: userGuid } = await logIn();
    await waitForLine(cloud);
    await openClient(page, { id: client.id, name: client.firstName, phone: '' });
    // Belongs to the first client and stays open while the call brings up the second. The file
    // chosen further down must then be attached to neither the new client nor its message.
    const dialog = await openFileDialog(page);
    await page.locator('app-message-editor').getByRole('button', { name: menu }).click();
    await expect(page.getByRole('menu')).toBeVisible();
    cloud.telephony.placeCampaignCall({ userGuid, campaignName: 'Spring AC tune-up', record: 3 });
    await expect(page.getByPlaceholder(`Write a message to ${called.firstName}`)).toBeVisible();
    await expect(page.getByRole('menu')).toHaveCount(0);
    // Typed without focusing the field first. The final value "Hello" shows that these words,
    // meant for the previous client, were not taken over.
    await page.keyboard.type('On my way');
    await dialog.setFiles(picture);
    await messageField(page).pressSequentially('Hello');
    await expect(messageField(page)).toHaveValue('Hello');
    await expect(thread(page)).not.toContainText('attachments');
  });
}

test('a click on "Send" does not send the draft of a client who has just opened', async ({
  page,
  cloud,
  logIn,
}) => {
  const [first, second] = findTwoClients(cloud);
  await logIn();
  await openClient(page, second);
  await messageField(page).fill('It costs');
  await openClient(page, first);
  await messageField(page).fill('On my way');
  // Places the pointer in advance. The bare mouse press and release later act at this position
  // without any of the waiting that a normal click does.
  await page.getByRole('button', { name: 'Send', exact: true }).hover();
  await openClient(page, second);
  await expect(messageField(page)).toHaveValue('It costs');
  await page.mouse.down();
  await page.mouse.up();
  await messageField(page).press('End');
  await page.keyboard.type(' 30');
  await send(page);
  await expect(thread(page)).toContainText('It costs 30');
  // Had the early click sent "It costs", there would be two requests instead of one.
  expect(cloud.control.requests('*/send')).toHaveLength(1);
});

test('after choosing a business number or a file, the user continues the message', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  await messageField(page).fill('On');
  const editor = page.locator('app-message-editor');
  const numberButton = editor.getByRole('button', { name: 'Austin main line' });
  const firstNumber = page.getByRole('menuitem').first();
  // Goes through the menu with the keyboard alone: Enter opens it and focuses the first item,
  // Escape returns the focus to the button, and the next Enter relies on that to open it again.
  await numberButton.press('Enter');
  await expect(firstNumber).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(numberButton).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(firstNumber).toBeFocused();
  await page.getByRole('menuitem', { name: '+1 800' }).press('Enter');
  // No field is focused by the test here or after the file is chosen. The words only complete "On
  // my way" if the page returns the focus to the message each time.
  await page.keyboard.type(' my');
  const dialog = await openFileDialog(page);
  await dialog.setFiles(picture);
  await page.keyboard.type(' way');
  await expect(messageField(page)).toHaveValue('On my way');
  await expect(thread(page)).toContainText('1 of 10 attachments');
  await expect(editor.getByRole('button', { name: 'Service hotline' })).toBeVisible();
});

test('after cancelling the file dialog, the user continues the message', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  await messageField(page).fill('On my');
  // Such a session is only available in Chromium-based browsers.
  const devTools = await page.context().newCDPSession(page);
  // Cancels each file dialog as soon as it opens.
  await devTools.send('Page.setInterceptFileChooserDialog', { enabled: true, cancel: true });
  await page.getByRole('button', { name: 'Add file' }).click();
  await expect(messageField(page)).toBeFocused();
  await page.keyboard.type(' way');
  await expect(messageField(page)).toHaveValue('On my way');
});

test('Ctrl+Z in a new message does not bring back the text of the previous one', async ({
  page,
  logIn,
}) => {
  await logIn();
  await page.getByRole('tab', { name: 'My recents' }).click();
  const numberField = await openNewMessage(page);
  await numberField.fill('312 555 9876');
  await messageField(page).fill('On my way');
  await send(page);
  // After sending, the page shows the conversation with that number. Text typed and cleared there
  // is what Ctrl+Z must not bring back in the next new message.
  await expect(page.getByPlaceholder('Write a message to +1 312 555 9876')).toBeVisible();
  await messageField(page).pressSequentially('Ten minutes');
  await messageField(page).fill('');
  await openNewMessage(page);
  await messageField(page).press('Control+z');
  await expect(messageField(page)).toHaveValue('');
});
