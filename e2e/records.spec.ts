/*
 * Browser tests of playing, deleting and downloading voicemails, and of looking through the images
 * of a message. A test first puts its own data into the cloud fixture's journal or sends a message
 * through its control, then logs in, opens a client and acts on the page as a user would. Rules
 * added through the same control make chosen requests fail, so the tests can check both the error
 * and the recovery from it. The locators below find a voicemail by its displayed duration, which
 * therefore has to be unique among the client's records.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { createCall, toCallAgent } from '../dev/cloud/scenario/calls.ts';
import { findTwoClients, openClient } from './clients.ts';
import { expect, test } from './page.ts';

/**
 * The voicemails are left on this number, and the gallery's message is sent to it.
 */
const businessNumber = '+15125550100';

/** Adds a voicemail for a colleague, so that other agents can't access it as participants. */
function leaveVoicemail({ scenario }: Cloud, clientNumber: string, durationInSec: number): string {
  // The last user in the map acts as the colleague. If there are no users, the voicemail is stored
  // without agents.
  const colleague = [...scenario.users.values()].at(-1);
  const voicemail = createCall({
    origin: 'incoming',
    clientNumber,
    businessNumber,
    state: 'completed',
    outcome: 'voiceMail',
    endedAt: new Date(),
    agents: colleague ? [toCallAgent(colleague.guid)] : [],
    voicemail: { file: 'no-hot-water.wav', durationInSec, text: 'No hot water', removed: null },
  });
  scenario.journal.put(voicemail);
  return voicemail.guid;
}

/**
 * These helpers return lazy locators, which search the page again at each use, so they stay valid
 * when the player closes or the list is rendered anew.
 */
const player = (page: Page) => page.getByRole('region', { name: 'Player' });
const position = (page: Page) => player(page).getByRole('slider', { name: 'Position' });
/**
 * Durations are compared as whole texts, such as "00:47" for 47 seconds. Two records with the same
 * duration would both match, and a click would then fail.
 */
const item = (page: Page, duration: string) =>
  page.locator('app-call-record').filter({ has: page.getByText(duration, { exact: true }) });
const press = (page: Page, duration: string, name: string) =>
  item(page, duration).getByRole('button', { name }).click();

test('a voicemail continues to play when another client is opened, and stops when it is deleted', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client, other] = findTwoClients(cloud);
  // The different lengths, 47 and 53 seconds, are what tells the two voicemails apart in the list.
  leaveVoicemail(cloud, client.phone, 47);
  leaveVoicemail(cloud, client.phone, 53);
  await logIn();
  await openClient(page, client);
  await press(page, '00:47', 'Play');
  // Moves playback to 20 seconds. A later value above 20 shows that the recording really advances
  // from there.
  await position(page).fill('20');
  await expect.poll(async () => Number(await position(page).inputValue())).toBeGreaterThan(20);

  // Starting the second voicemail has to stop the first, so the button of the first changes back
  // to "Play".
  await press(page, '00:53', 'Play');
  await expect(item(page, '00:47').getByRole('button', { name: 'Play' })).toBeVisible();
  await expect(item(page, '00:53').getByRole('button', { name: 'Pause' })).toBeVisible();
  await openClient(page, other);
  // The first voicemail was already past 20 seconds, so a smaller value shows that the player has
  // switched to the second one and started it from its own beginning.
  const heard = Number(await position(page).inputValue());
  expect(heard).toBeLessThan(20);
  // Progress is measured from the value read after the other client was opened. If 3 seconds had
  // been heard, the slider has to pass 4.
  await expect
    .poll(async () => Number(await position(page).inputValue()))
    .toBeGreaterThan(heard + 1);

  // The link in the player leads back to the voicemail's client, where the newly opened list still
  // has to show the record as playing.
  await player(page).getByRole('link', { name: client.name }).click();
  await expect(item(page, '00:53').getByRole('button', { name: 'Pause' })).toBeVisible();
  await player(page).getByRole('button', { name: 'Delete record' }).click();
  await expect(player(page)).toHaveCount(0);
  // Exactly one record is marked as deleted, and the other voicemail keeps its duration, so the
  // deletion hit the one in the player.
  await expect(page.getByText('Deleted voicemail')).toHaveCount(1);
  await expect(item(page, '00:47')).toHaveCount(1);
});

test('a short recording plays to its end and can be played again', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  leaveVoicemail(cloud, client.phone, 53);
  // 2.4 seconds are displayed as "00:02", and are short enough for the test to wait for the real
  // end.
  leaveVoicemail(cloud, client.phone, 2.4);
  await logIn();
  await openClient(page, client);
  await press(page, '00:53', 'Play');
  // The long recording is left at 50 seconds, a position that the short one doesn't have. The
  // short one must not take it over.
  await position(page).fill('50');
  await press(page, '00:02', 'Play');
  await expect(item(page, '00:02').getByRole('button', { name: 'Pause' })).toBeVisible();
  // Nothing pauses the recording, so "Play" appears in the player only once the end is reached.
  // The slider is then back at 0, ready for the second run.
  const play = player(page).getByRole('button', { name: 'Play' });
  await expect(play).toBeVisible();
  await expect(position(page)).toHaveValue('0');
  await play.click();
  await expect(item(page, '00:02').getByRole('button', { name: 'Pause' })).toBeVisible();
});

test("while a recording plays, the history and the client's card end at the same height", async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  leaveVoicemail(cloud, client.phone, 47);
  await logIn();
  await openClient(page, client);
  await press(page, '00:47', 'Play');
  await expect(player(page)).toBeVisible();
  // Reads the bottom edge of a panel in pixels, relative to the window.
  const readEnd = (panel: string) =>
    page.locator(panel).evaluate((element) => element.getBoundingClientRect().bottom);
  // The difference is 0 when both panels end at the same height. A positive value means that the
  // history reaches further down.
  const compareEnds = async () =>
    (await readEnd('app-communication-thread')) - (await readEnd('app-contact-info'));
  // The layout may settle only after the window is resized, so the comparison is repeated until it
  // fits at each width.
  for (const width of [1280, 1920]) {
    await page.setViewportSize({ width, height: 900 });
    await expect.poll(compareEnds).toBe(0);
  }
});

test('a deleted recording shows an error instead of the player', async ({ page, cloud, logIn }) => {
  const [client] = findTwoClients(cloud);
  leaveVoicemail(cloud, client.phone, 47);
  // Only the sound file is missing. The voicemail itself stays in the journal, so its record can
  // still be found and clicked.
  cloud.control.addRule({ path: '/v4/media/*', answer: { status: 404 } });
  await logIn();
  await openClient(page, client);
  await press(page, '00:47', 'Play');
  await expect(page.getByText('Something went wrong.')).toHaveCount(1);
  await expect(player(page)).toHaveCount(0);
  // The failed record must not stay in the playing state, or the user couldn't try again.
  await expect(item(page, '00:47').getByRole('button', { name: 'Play' })).toBeVisible();
});

test('users who lose their rights can neither download nor delete an open recording', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  const requestGuid = leaveVoicemail(cloud, client.phone, 47);
  // Requests to this path are counted below to tell when the page asks the cloud about access to
  // the record.
  const accessPath = `/v4/communications/${requestGuid}`;
  const { guid } = await logIn('TenantAdmin');
  await openClient(page, client);
  await press(page, '00:47', 'Play');
  const use = (name: string) => player(page).getByRole('button', { name }).click();
  // Waiting starts before the click, because a download that begins earlier than the listener
  // would be missed.
  const saved = page.waitForEvent('download');
  await use('Download');
  await saved;
  // As an administrator, the user downloads the file without a request to the access path.
  expect(cloud.control.requests(accessPath)).toEqual([]);

  cloud.control.changeRole({ userGuid: guid, roleId: 'TenantAgent' });
  // The link disappears once the page knows about the new role. Clicking before that could still
  // use the old rights.
  await expect(page.getByRole('link', { name: 'Roles' })).toHaveCount(0);
  // First the access check itself fails, which has to lead to a general error and not to a
  // download.
  const rule = cloud.control.addRule({ path: accessPath, answer: { status: 500 } });
  // Collects downloads from here on, so the administrator's successful one above doesn't count.
  const downloads: unknown[] = [];
  page.on('download', (download) => downloads.push(download));
  await use('Download');
  await expect(page.getByText('Something went wrong.')).toBeVisible();
  cloud.control.removeRules([rule]);
  await page.getByRole('alert').getByRole('button', { name: 'Close' }).click();
  await use('Download');
  const toast = page.getByRole('alert');
  const refusal = 'This action cannot take place due to your account permissions';
  await expect(toast).toContainText(refusal);
  // The next refusal has the same text, so this toast has to be gone first. Otherwise the old one
  // would satisfy the check after the deletion.
  await toast.getByRole('button', { name: 'Close' }).click();
  await expect(toast).toHaveCount(0);
  await use('Delete record');
  await expect(toast).toContainText(refusal);
  expect(cloud.control.requests('/v4/communications/voicemails*')).toEqual([]);
  // The two requests match the two download attempts made after the role change. The refused
  // deletion adds no third one.
  expect(cloud.control.requests(accessPath)).toHaveLength(2);
  expect(downloads).toEqual([]);
});

test('the gallery opens with the clicked image, changes it by arrow keys, and downloads all images', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = findTwoClients(cloud);
  await logIn();
  await openClient(page, client);
  // The numbers in the names match the positions in the gallery, so "Attic 3.png" has to open as
  // "3 of 5".
  const attachments = [1, 2, 3, 4, 5].map((number) => ({ name: `Attic ${number}.png` }));
  cloud.control.receiveMessage({
    from: client.phone,
    to: businessNumber,
    text: 'The attic',
    attachments,
  });
  await page.getByRole('img', { name: 'Attic 3.png' }).click();
  const gallery = page.getByRole('dialog', { name: 'Images' });
  await expect(gallery).toContainText('3 of 5');
  await page.keyboard.press('ArrowRight');
  await expect(gallery).toContainText('4 of 5');

  // Makes the images unavailable for the first attempt. The rule is removed later, so that the
  // same command can succeed.
  const rule = cloud.control.addRule({ path: '*/attachments', answer: { status: 503 } });
  const saveAll = async () => {
    await gallery.getByRole('button', { name: 'Download' }).click();
    await page.getByRole('menuitem', { name: 'Download all 5 images' }).click();
  };
  await saveAll();
  await expect(page.getByText('Unable to download the MMS file.')).toBeVisible();
  await gallery.getByRole('button', { name: 'Download' }).click();
  // After the failure, the command is disabled. The test uses it again once the rule is removed
  // and the alert is closed.
  await expect(page.getByRole('menuitem', { name: 'Download all 5 images' })).toBeDisabled();
  // Escape is meant for the open menu here, and the gallery behind it has to stay open.
  await page.keyboard.press('Escape');
  await expect(gallery).toBeVisible();
  cloud.control.removeRules([rule]);
  await page.getByRole('alert').getByRole('button', { name: 'Close' }).click();

  const download = page.waitForEvent('download');
  await saveAll();
  const file = await download;
  // Spaces in the client's name become underscores, so "A B C" gives "A_B_C.zip".
  expect(file.suggestedFilename()).toBe(`${client.name.replaceAll(' ', '_')}.zip`);
  // Latin-1 turns each byte into one character, so binary data can be searched as text. A ZIP
  // archive stores file names uncompressed, which makes them findable without unpacking.
  const archive = await readFile(await file.path(), 'latin1');
  for (const { name } of attachments) expect(archive).toContain(name);
  // While the menu is fading out, it would still handle the Escape key.
  await expect(page.getByRole('menu')).toHaveCount(0);
  await page.keyboard.press('Escape');
  await expect(gallery).toHaveCount(0);
});
