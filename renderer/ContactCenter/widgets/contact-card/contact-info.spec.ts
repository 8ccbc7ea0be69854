/*
 * Runs the contact card in a browser page against a faked contacts API, and checks both what the
 * user sees and which requests are sent. Each test calls open, which prepares the services, loads
 * the clients and opens the first one; the returned show function then switches clients. Leaving a
 * client and coming back is how the tests check that unsaved text survives. Writing to the store
 * plays the part of a colleague's change, and promises that a test settles by hand hold a save in
 * progress.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { AccessControlService } from '@core/access-control/access-control.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { fake } from '@core/testing/fake';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import {
  createClient,
  setUpInteractions,
  toPage,
} from '@data/interactions/testing/interactions-test-bed';
import type { ContactsApiService } from '@data/interactions/contacts-api.service';
import type { Interaction } from '@data/interactions/interaction.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { WebphoneCallMethodsController } from '@webphone/controllers/webphone-call-methods.controller';
import { BehaviorSubject, NEVER, type Observable, of } from 'rxjs';
import { page, userEvent } from 'vitest/browser';
import { ContactInfoComponent } from './contact-info.component';

const externalContacts = [
  { system: 'Zoho', systemDisplayName: 'Zoho', fullName: 'Cem Ray', link: 'https://crm.example/1' },
] as const;

/**
 * Options other than the scope and the campaign notes become methods of the faked contacts API, so
 * a test passes just the requests that it cares about.
 */
async function open(
  clients: Interaction[],
  {
    scope,
    campaignNotes$,
    ...contactsApi
  }: Partial<ContactsApiService> & { scope?: string; campaignNotes$?: Observable<string> } = {},
) {
  // Has to come before the first injection, because TestBed accepts no more providers once its
  // injector exists.
  TestBed.configureTestingModule({
    providers: [
      fake(WebphoneCallQuery, { hasCallsInProgress$: of(false) }),
      fake(WebphoneCallMethodsController, {}),
    ],
  });
  // The full right is the fallback for an omitted scope only. A test that passes its own scope
  // keeps it, because ?? doesn't replace other falsy values.
  const { service, store, modal } = setUpInteractions({
    api: { getClients: async () => toPage(clients) },
    contactsApi,
    campaigns: { selectNotes: () => campaignNotes$ ?? NEVER },
    scope: scope ?? 'contact:info.full',
  });
  // Passing a notes stream also switches the feature on. Without one, the card's list of note
  // numbers stays empty and it never asks for notes.
  const settings = { bulkInviteAgentsMode: '', campaignNotesEnabled: !!campaignNotes$ };
  // Must be in place before the component is created, because the component calls
  // selectInstanceSettings while its fields are initialized.
  vi.spyOn(TestBed.inject(ConfigStateQuery), 'selectInstanceSettings').mockReturnValue(
    of(settings),
  );
  const fixture = TestBed.createComponent(ContactInfoComponent);
  fixture.nativeElement.style.height = '700px';
  await service.load({ tab: 'Clients' });
  // Waits until Angular is stable, so that a check without retries, such as reading the focused
  // element, already sees the client that was opened.
  const show = async (id: string) => {
    await service.setActive(id);
    await fixture.whenStable();
  };
  await show(clients[0]?.id ?? '');
  return { show, service, store, modal };
}
const field = (name: string) => page.getByRole('textbox', { name });
/**
 * The exact match matters because button names overlap: "Add" must not find "Add number", and
 * "Ann" must not find "Ann Bell".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });

it('keeps the typed texts when the client changes, and clears them for the next client', async () => {
  const ann = createClient('1', { first_name: 'Ann', comment: 'Has a dog' });
  const { show, store } = await open([ann, createClient('2', { first_name: 'Ben' })]);
  await button('Ann').click();
  await field('Last name').fill('Bell');
  await button('Add number').click();
  await field('Phone number').last().fill('1512555');
  await field('Comment').click();
  await field('Comment').fill('Has two dogs');
  // Reads the text boxes in page order, so that one comparison shows which fields kept the typed
  // text, which took the colleague's value, and that no editor was lost or added.
  const typed = () =>
    page
      .getByRole('textbox')
      .elements()
      .map((element) => 'value' in element && element.value);

  // Keeps the client's own number and puts a second one after it, so the half-typed number has to
  // move down without losing its text.
  const [channel = {}] = ann.channels ?? [];
  const added = { channelId: 'new', phone: '+15125550199' };
  store.upsert('1', {
    ...ann,
    first_name: 'Anna',
    comment: 'Has a cat',
    channels: [channel, added],
  });
  // The first name was not edited, so it follows the store from Ann to Anna. The last name, the
  // unfinished number and the comment were typed, so they win over the store. The typed 1512555
  // appears in groups of three as "151 255 5", and the empty entry is the e-mail field.
  const expected = [
    'Anna',
    'Bell',
    '+1 555 010 0001',
    '+1 512 555 0199',
    '151 255 5',
    '',
    'Has two dogs',
  ];
  await vi.waitFor(() => expect(typed()).toEqual(expected));
  await expect.element(page.getByText('Number must contain 11 to 15 digits')).toBeVisible();

  await show('2');
  // The list starts with the phone number because no name editor is open for this client. The two
  // empty strings are the e-mail address and the comment.
  expect(typed()).toEqual(['+1 555 010 0002', '', '']);
});

it('reopens the editors of a comment and a number that could not be saved', async () => {
  // The first promise answers the comment request and the second the number request. Holding them
  // open lets the test look at the card before the refusal arrives.
  const answers = [Promise.withResolvers<never>(), Promise.withResolvers<never>()] as const;
  await open([createClient('1', { comment: 'Old' })], {
    patchContact: () => answers[0].promise,
    addChannel: () => answers[1].promise,
  });
  await field('Comment').click();
  await field('Comment').fill('New');
  await userEvent.keyboard('{Enter}');
  answers[0].reject(new Error('refused'));
  // The 3 matches the length of "New", the text that was refused.
  await expect.element(page.getByText('3/900')).toBeVisible();
  await expect.element(field('Comment')).toHaveValue('New');
  await button('Cancel').click();

  await button('Add number').click();
  await field('Phone number').last().fill('15125550199');
  await button('Save').click();
  // While the request is running, the user can't cancel it. The refusal below makes the editor
  // usable again.
  await expect.element(button('Cancel')).toBeDisabled();
  answers[1].reject(new Error('refused'));
  await expect.element(page.getByText('Adding number error')).toBeVisible();
  await expect.element(field('Phone number').last()).toHaveValue('+1 512 555 0199');
  await expect.element(button('Save')).toBeEnabled();
});

it('deletes the client who was open when the question appeared', async () => {
  const deleteContact = vi.fn(async () => ({}));
  const clients = [createClient('1', { first_name: 'Ann' }), createClient('2')];
  const { show, modal } = await open(clients, { deleteContact });
  await button('Delete client').click();
  // Switches clients while the question is still unanswered. onDeleteContact received its id
  // before it started to wait, so the confirmation applies to client 1 and not to the client who
  // is open by then.
  await show('2');
  modal.confirmModal('confirmed');
  await vi.waitFor(() => expect(deleteContact).toHaveBeenCalledExactlyOnceWith('1'));
});

// The rows follow isReadonly and mayDelete. A missing right or a CRM contact makes the card
// read-only, but a CRM contact may still be deleted with the full right. An automatic contact is
// not read-only, yet mayDelete excludes it.
it.each<[string, Partial<Interaction>, string, string[]]>([
  ['a client', {}, 'contact:info.full', ['Delete client', 'Edit', 'Add number']],
  ['a client without the right', {}, '', []],
  [
    'a client from a CRM',
    { hasExternalContacts: true, externalContacts: [...externalContacts] },
    'contact:info.full',
    ['Delete client'],
  ],
  [
    'a client from a CRM without the right',
    { hasExternalContacts: true, externalContacts: [...externalContacts] },
    '',
    [],
  ],
  ['an automatic contact', { isAutomatic: true }, 'contact:info.full', ['Edit']],
])('only offers what the user may change for %s', async (_, fields, scope, expected) => {
  await open([createClient('1', { first_name: 'Cem', ...fields })], { scope });
  // Every row shows this button, so waiting for it proves that the card has rendered. Otherwise
  // the rows that expect no buttons could pass on an empty page.
  await expect.element(button('Call +1 555 010 0001')).toBeVisible();
  // Several buttons can share a name, so one enabled match is enough. The filter keeps the order
  // of this array, and the expected lists must use the same order.
  const offered = ['Delete client', 'Edit', 'Add number'].filter((name) =>
    button(name)
      .elements()
      .some((element) => !element.matches(':disabled')),
  );
  expect(offered).toEqual(expected);
});

it('becomes read-only when the user loses the right to change clients', async () => {
  await open([createClient('1')]);
  await expect.element(button('Add number')).toBeVisible();
  // Changes the right without reopening the client. The card has to react by itself, because its
  // rights are computed from signals.
  TestBed.inject(AccessControlService).updateScope('');
  await expect.element(button('Add number')).not.toBeInTheDocument();
  await expect.element(button('Delete client')).not.toBeInTheDocument();
});

it('keeps an unsaved name for its client, even after a failure, unless a colleague has saved another name', async () => {
  const { show, store } = await open(
    [createClient('1', { first_name: 'Ann' }), createClient('2')],
    {
      patchContact: () => Promise.reject(new Error('refused')),
    },
  );
  // Waits until client 2 has no name editor before going back. Without this, the old editor of
  // client 1 might still be on the page and the check would prove nothing.
  const visitAgain = async () => {
    await show('2');
    await expect.element(field('Last name')).not.toBeInTheDocument();
    await show('1');
  };
  await button('Ann').click();
  await field('Last name').fill('Bell');
  await visitAgain();
  await expect.element(field('Last name')).toHaveValue('Bell');
  // An editor that reopens with unsaved text must not take the focus, because the user only opened
  // the client and didn't click the name.
  await expect.element(field('Last name')).not.toHaveFocus();
  await field('Last name').click();
  await userEvent.keyboard('{Enter}');
  // An enabled button shows that the refusal has arrived. Only then has saveName, which forgets
  // the typed name before it sends the request, remembered it again.
  await expect.element(button('Save').first()).toBeEnabled();
  await visitAgain();
  await expect.element(field('Last name')).toHaveValue('Bell');

  await button('Cancel').click();
  store.update('1', { last_name: 'Bell' });
  await visitAgain();
  await button('Ann Bell').click();
  // An emptied last name is also an unsaved change. It has to come back as an empty field and must
  // not be mistaken for a name that wasn't edited.
  await field('Last name').fill('');
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Save').first()).toBeEnabled();
  await visitAgain();
  await expect.element(field('First name')).toHaveValue('Ann');
  await expect.element(field('Last name')).toHaveValue('');

  await button('Cancel').click();
  await visitAgain();
  // Finding the name as a button shows that Cancel discarded the unsaved name for good, even after
  // a visit to another client.
  await button('Ann Bell').click();
  await field('Last name').fill('Ray');
  await show('2');
  // The unsaved "Ray" was typed over "Bell". The saved last name is now "Hall", so the typed text
  // no longer belongs to it and is dropped.
  store.update('1', { last_name: 'Hall' });
  await show('1');
  await expect.element(button('Ann Hall')).toBeVisible();
  await expect.element(field('Last name')).not.toBeInTheDocument();
});

it('does not change a client who opens while the user is typing about another one', async () => {
  const patchContact = vi.fn(async () => ({}));
  const clients = [createClient('1', { first_name: 'Ann' }), createClient('2')];
  const { show, service } = await open(clients, { patchContact });
  await button('Ann').click();
  await field('Last name').fill('Bell');
  await field('Comment').click();
  await field('Comment').fill('Has a dog');
  // Takes the elements themselves, because a locator would search again later and could find the
  // editors of the other client.
  const [nameField, commentField] = [field('Last name').element(), field('Comment').element()];
  // Deliberately not awaited: client 2 is being opened while the editors of client 1 are still on
  // the page.
  const clientOpened = service.setActive('2');
  // The page hasn't rendered the other client yet.
  Object.assign(nameField, { value: 'Bells' });
  // Events are dispatched directly because they run synchronously. Simulated typing would give the
  // page time to render client 2 first.
  nameField.dispatchEvent(new InputEvent('input', { bubbles: true }));
  for (const element of [nameField, commentField]) {
    element.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  }
  await clientOpened;
  await expect.element(field('Comment')).toHaveValue('');
  await expect.element(field('Last name')).not.toBeInTheDocument();
  expect(patchContact).not.toHaveBeenCalled();
  await show('1');
  // "Bell" and not "Bells": the late input was ignored for both clients, while the text typed
  // before the switch was kept.
  await expect.element(field('Last name')).toHaveValue('Bell');
  await expect.element(field('Comment')).toHaveValue('Has a dog');
});

it("does not overwrite a colleague's change to the other part of the name", async () => {
  const patchContact = vi.fn(async () => ({}));
  const ann = createClient('1', { first_name: 'Ann', last_name: 'Bell' });
  const { show, store } = await open([ann, createClient('2')], { patchContact });
  await button('Ann Bell').click();
  // Changes the first name and then restores it. A part that equals the saved name counts as
  // unchanged, even though the user has touched it, so it follows the colleague's "Anna".
  await field('First name').fill('An');
  await field('First name').fill('Ann');
  await field('Last name').fill('Ray');
  store.update('1', { first_name: 'Anna' });
  await expect.element(field('First name')).toHaveValue('Anna');
  await show('2');
  await show('1');
  // Repeats the check on an editor that was restored from unsaved text. The first name must still
  // follow the store while the last name keeps "Ray".
  store.update('1', { first_name: 'Annie' });
  await expect.element(field('First name')).toHaveValue('Annie');
  await field('Last name').click();
  await userEvent.keyboard('{Enter}');
  expect(patchContact).toHaveBeenCalledExactlyOnceWith('1', { lastName: 'Ray' });
});

it('focuses the name immediately after a click, and its clicked part after a double click', async () => {
  await open([createClient('1', { first_name: 'Lena', last_name: 'Hart' })]);
  await expect.element(button('Lena Hart')).toBeVisible();
  // A native click runs its handlers synchronously, so the next line can check the focus before
  // anything else happens.
  (button('Lena Hart').element() as HTMLElement).click();
  expect(document.activeElement).toBe(field('Last name').element()); // Before the page renders
  await button('Cancel').click();
  // The second press has a click count of 2, which keepFocusOnDoubleClick uses to stop the browser
  // from moving the focus away from the field that the first click opened.
  await button('Lena Hart').dblClick({ delay: 80 });
  await expect.element(field('Last name')).toHaveFocus();
});

it('reopens the editor of an e-mail address that could not be saved, unless the user cancels', async () => {
  const channels = [
    { channelId: 'phone', phone: '+15550100001' },
    { channelId: 'mail', email: 'ann@a.example' },
  ];
  const { show } = await open([createClient('1', { channels }), createClient('2')], {
    // The client already has an e-mail channel, so saving changes that channel. A first address
    // goes through addChannel instead, which the next test covers.
    patchChannel: () => Promise.reject(new Error('refused')),
  });
  const address = field('Email');
  const visitAgain = async () => {
    await show('2');
    await expect.element(address).toHaveValue('');
    await show('1');
  };
  await address.click();
  await address.fill('ann@b.example');
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Cancel')).toBeVisible();
  await expect.element(address).toHaveValue('ann@b.example');
  await visitAgain();
  // Opening another client clears the error mark, so the editor can't rely on that mark to reopen.
  // The refused address itself must have been remembered.
  await expect.element(address).toHaveValue('ann@b.example');
  await expect.element(address).not.toHaveFocus();

  await button('Cancel').click();
  await visitAgain();
  await expect.element(address).toHaveValue('ann@a.example');
  await expect.element(button('Cancel')).not.toBeInTheDocument();
});

it('reopens the editor of a first e-mail address that could not be saved', async () => {
  const answer = Promise.withResolvers<never>();
  await open([createClient('1')], { addChannel: () => answer.promise });
  await field('Email').click();
  await field('Email').fill('ann@a.example');
  await userEvent.keyboard('{Enter}');
  // The typed address stays visible during the request, although the client has no e-mail channel
  // yet that could supply it.
  await expect.element(button('Cancel')).toBeDisabled();
  await expect.element(field('Email')).toHaveValue('ann@a.example');
  answer.reject(new Error('refused'));
  await expect.element(button('Save')).toBeEnabled();
  await expect.element(field('Email')).toHaveValue('ann@a.example');
});

/**
 * With two saved phone numbers, the field at index 1 edits an existing number, and the field at
 * index 2 belongs to the number being added.
 */
const cem = createClient('1', {
  channels: [
    { channelId: 'home', phone: '+15550100001' },
    { channelId: 'work', phone: '+15550100002' },
    { channelId: 'mail', email: 'cem@a.example' },
  ],
});

it('keeps an unsaved e-mail address and unsaved phone numbers for their client, and validates them again', async () => {
  const { show, store } = await open([cem, createClient('2')]);
  const visitAgain = async () => {
    await show('2');
    await expect.element(field('Email')).toHaveValue('');
    await show('1');
  };
  const number = (index: number) => field('Phone number').nth(index);
  await number(1).click();
  await number(1).fill('15550100003');
  await button('Add number').click();
  await number(2).fill('1512555');
  await field('Email').click();
  await field('Email').fill('cem@');
  await visitAgain();
  await expect.element(number(0)).toHaveValue('+1 555 010 0001');
  await expect.element(number(1)).toHaveValue('+1 555 010 0003');
  await expect.element(number(2)).toHaveValue('151 255 5');
  await expect.element(field('Email')).toHaveValue('cem@');
  await expect.element(page.getByText('Number must contain 11 to 15 digits')).toBeVisible();
  await expect.element(page.getByText('Incorrect email')).toBeVisible();
  // Not retried, because the messages above already show that the restored editors have rendered
  // and been validated.
  const canBeSaved = button('Save')
    .elements()
    .map((element) => !element.matches(':disabled'));
  // In page order: the changed number 15550100003 has 11 digits and may be saved, the new number
  // has only 7, and "cem@" is not a complete address.
  expect(canBeSaved).toEqual([true, false, false]);
  expect(document.activeElement).toBe(document.body);

  // Discards the new number with Escape and the e-mail address with the last Cancel button. The
  // changed work number stays unsaved on purpose for the next step.
  await number(2).click();
  await userEvent.keyboard('{Escape}');
  await button('Cancel').last().click();
  // The unsaved number replaced one ending in 0002. A colleague now saves one ending in 0009, so
  // the unsaved number is out of date and must give way to it.
  store.update('1', {
    channels: cem.channels?.map((channel) =>
      channel.channelId === 'work' ? { ...channel, phone: '+15550100009' } : channel,
    ),
  });
  await visitAgain();
  await expect.element(number(1)).toHaveValue('+1 555 010 0009');
  await expect.element(field('Phone number')).toHaveLength(2);
  await expect.element(field('Email')).toHaveValue('cem@a.example');
  await expect.element(button('Save')).not.toBeInTheDocument();
});

it('keeps a phone number that is refused after the user has opened another client', async () => {
  const answers = [Promise.withResolvers<never>(), Promise.withResolvers<object>()] as const;
  const addChannel = vi.fn();
  // The first attempt is refused and the second succeeds, in the order in which the requests are
  // made.
  for (const { promise } of answers) addChannel.mockReturnValueOnce(promise);
  const { show } = await open([cem, createClient('2')], { addChannel });
  await button('Add number').click();
  await field('Phone number').last().fill('15125550199');
  await userEvent.keyboard('{Enter}');
  await show('2');
  await show('1');
  // While the request is running, the number doesn't reappear as unsaved text. Just the two saved
  // numbers are shown.
  await expect.element(field('Phone number')).toHaveLength(2);
  await show('2');
  // The refusal arrives while client 2 is open, so it has to be stored under client 1 and not
  // under the open client.
  answers[0].reject(new Error('refused'));
  await show('1');
  await expect.element(field('Phone number').last()).toHaveValue('+1 512 555 0199');

  await button('Save').click();
  answers[1].resolve({});
  // The store never receives the added number in this test, so two fields mean that the editor has
  // closed after the save. The second visit checks that the number was also forgotten.
  await expect.element(field('Phone number')).toHaveLength(2);
  await show('2');
  await show('1');
  await expect.element(field('Phone number')).toHaveLength(2);
});

it('saves only the changed part of a name, because a colleague may be saving the other one', async () => {
  const patchContact = vi.fn(async () => ({}));
  await open([createClient('1', { first_name: 'Ann', last_name: 'Bell' })], { patchContact });
  await button('Ann Bell').click();
  await field('Last name').fill('Ray');
  // The double click checks that a quick second click doesn't send a second request.
  await button('Save').first().dblClick();
  expect(patchContact).toHaveBeenCalledExactlyOnceWith('1', { lastName: 'Ray' });
});

it('keeps an unsaved comment for its client, and asks before deleting a comment', async () => {
  const patchContact = vi.fn(async () => ({}));
  const ann = createClient('1', { comment: 'Has a dog' });
  const { show } = await open([ann, createClient('2')], { patchContact });
  await field('Comment').click();
  await field('Comment').fill('Has two dogs, and');
  await show('2');
  await expect.element(field('Comment')).toHaveValue('');
  await show('1');
  await expect.element(field('Comment')).toHaveValue('Has two dogs, and');
  await expect.element(field('Comment')).not.toHaveFocus();

  // Saving an empty comment means deleting it, so the card asks first and sends nothing yet.
  await field('Comment').fill('');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('emphasis')).toHaveTextContent('Delete comment?');
  await button('Cancel').click();
  // Cancel goes back to the saved comment and not to the longer text that was restored before. No
  // request was sent at any point.
  await expect.element(field('Comment')).toHaveValue('Has a dog');
  expect(patchContact).not.toHaveBeenCalled();
});

it('merges a comment with what a colleague has saved in the meantime', async () => {
  const patchContact = vi.fn(async () => ({}));
  const { store } = await open([createClient('1', { comment: 'Has a dog' })], { patchContact });
  await field('Comment').click();
  await field('Comment').fill('Has a dog and a cat');
  // Both texts grew from "Has a dog". The colleague's version is kept whole, and what the user
  // added, "and a cat", follows on a new line.
  store.update('1', { comment: 'Has a dog. Call late' });
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() =>
    expect(patchContact).toHaveBeenCalledExactlyOnceWith('1', {
      comment: 'Has a dog. Call late\nand a cat',
    }),
  );
});

it('closes the editor of a comment that was saved in the background, unless the user has typed more', async () => {
  const answers = [Promise.withResolvers<object>(), Promise.withResolvers<object>()] as const;
  const patchContact = vi.fn();
  for (const { promise } of answers) patchContact.mockReturnValueOnce(promise);
  const { show, store } = await open([createClient('1'), createClient('2')], { patchContact });
  await field('Comment').click();
  await field('Comment').fill('Has a dog');
  await userEvent.keyboard('{Enter}');
  await show('2');
  await show('1');
  // The request is still running, so the text must stay visible although the store doesn't contain
  // it yet.
  await expect.element(field('Comment')).toHaveValue('Has a dog');
  // The saved comment reaches the store before the answer arrives. When saveComment then forgets
  // the text that it sent, the editor can close and show the same text from the store.
  store.update('1', { comment: 'Has a dog' });
  answers[0].resolve({});
  await expect.element(button('Edit').last()).toBeVisible();
  await expect.element(button('Save')).not.toBeInTheDocument();

  await field('Comment').click();
  await field('Comment').fill('Has a dog, Rex');
  await userEvent.keyboard('{Enter}');
  await field('Comment').click();
  // Typed while "Has a dog, Rex" is being saved. saveComment forgets just the text that it sent,
  // so the longer text must survive the answer and remain ready to save.
  await field('Comment').fill('Has a dog, Rex, and a cat');
  store.update('1', { comment: 'Has a dog, Rex' });
  answers[1].resolve({});
  await expect.element(button('Save')).toBeEnabled();
  await show('2');
  await show('1');
  await expect.element(field('Comment')).toHaveValue('Has a dog, Rex, and a cat');
});

it('shows the comment read-only to users who may not change it', async () => {
  await open([createClient('1', { comment: 'Has a dog' })], { scope: '' });
  await expect.element(field('Comment')).toHaveValue('Has a dog');
  // A locked comment that has text is read-only but not disabled. toContactCommentTab disables a
  // locked tab only if there is no text to read.
  await expect.element(field('Comment')).toBeEnabled();
  await field('Comment').click();
  await expect.element(field('Comment')).toHaveAttribute('readonly');
});

it('still shows comments when campaign notes are switched off while a client is open', async () => {
  // A BehaviorSubject gives its current value to a new subscriber, so the note appears without
  // another step.
  const campaignNotes$ = new BehaviorSubject('Called twice');
  const clients = [createClient('1'), createClient('2', { comment: 'Has a dog' })];
  const { show } = await open(clients, { campaignNotes$ });
  await expect.element(page.getByText('Called twice')).toBeVisible();
  // After an error, the subject fails for later subscribers too, so the notes of client 2 also
  // fail. selectNotes catches this inside switchMap. Otherwise the signal would throw when
  // commentTabs reads it, and the comment would disappear with the notes.
  campaignNotes$.error(new Error('Campaign notes are not enabled'));
  await show('2');
  // The campaign notes are the first tab and are selected when a client opens, so the test has to
  // switch to the comment.
  await page.getByRole('tab', { name: 'Comment' }).click();
  await expect.element(field('Comment')).toHaveValue('Has a dog');
});

it('keeps the fields of a new client until the client is added', async () => {
  const createContact = vi.fn(async () => ({ data: { createdContacts: [{ contactId: '3' }] } }));
  const { show, service, store } = await open([createClient('1')], { createContact });
  await service.newContact();
  await field('First name').fill('Lena');
  await show('1');
  await show('new_contact');
  // The name was typed but never confirmed. On return it is shown as a button, because a new
  // client's name editor opens only if no name has been entered.
  await expect.element(button('Lena')).toBeVisible();
  await field('Phone number').fill('1512555');
  await show('1');
  await show('new_contact');
  // A name alone is not enough: the unfinished number fails findNumberError, so isAddDisabled
  // stays true.
  await expect.element(button('Add')).toBeDisabled();
  await field('Phone number').fill('1512555019');
  // On a slow page, the user may press Enter before the last digit is rendered.
  const phone = field('Phone number').element() as HTMLInputElement;
  // Adds the eleventh digit and presses Enter without a render in between. Saving must use the
  // current value of the field, because the last rendered one, 1512555019, is a digit too short.
  phone.value = '15125550199';
  phone.dispatchEvent(new Event('input', { bubbles: true }));
  phone.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  // updateNewClientFields moves the focus here after the render that enables the button, so the
  // next Enter adds the client.
  await expect.element(button('Add')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() => expect(store.getActiveId()).toBe('3'));
  expect(createContact).toHaveBeenCalledExactlyOnceWith('Lena', '', '+15125550199');
  await service.newContact();
  await show('1');
  // Nothing was entered this time, so opening another client removes the new one. It also shows
  // that the fields of the added client were cleared.
  expect(store.getEntity('new_contact')).toBeUndefined();
});

it('saves a new client only once, and shows an error even if another client is open', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const answer = Promise.withResolvers<never>();
  const { show, service } = await open([createClient('1')], {
    createContact: () => answer.promise,
  });
  // Has to follow open, because injecting a service earlier would stop open from configuring the
  // test module.
  const openError = vi.spyOn(TestBed.inject(ToastNotificationsService), 'openError');
  await service.newContact();
  await field('First name').fill('Lena');
  await userEvent.keyboard('{Enter}');
  await field('Phone number').fill('15125550199');
  await userEvent.keyboard('{Enter}');
  await button('Add').click();
  await show('1');
  await show('new_contact');
  await expect.element(button('Lena')).toBeVisible();
  // While the client is being saved, the card offers neither adding nor deleting, even after the
  // user has left and returned.
  await expect.element(button('Add')).not.toBeInTheDocument();
  await expect.element(button('Delete client')).not.toBeInTheDocument();

  await show('1');
  const body = { data: [{ contactId: '2', displayName: 'Ben Ray' }] };
  // The response names the existing contact, and the message must contain that name. It has to
  // appear although client 1 is open when the answer arrives.
  answer.reject(new HttpErrorResponse({ status: 409, error: body }));
  await vi.waitFor(() =>
    expect(openError).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('Ben Ray')),
  );
  await show('new_contact');
  // The failure keeps the entered name and number, so the user can try again without typing them
  // once more.
  await expect.element(button('Add')).toBeEnabled();
});
