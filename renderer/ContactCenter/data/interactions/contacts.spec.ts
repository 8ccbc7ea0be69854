/*
 * Tests how client changes travel from the controller through the backend's answer into the store,
 * including refusals, lost answers and realtime events that overtake an answer. `setUp` wires the
 * real controller to a partial fake of the contacts API and puts one client with id 1 into the
 * store. Many tests keep the promise of a change without awaiting it at first, so that they can
 * check or alter the state while the request is still pending.
 */
import { HttpErrorResponse, HttpHeaders, HttpResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { sleep } from '@core/utils/async-utils.model';
import { firstValueFrom } from 'rxjs';
import type { ContactsApiService } from './contacts-api.service';
import { ContactsController } from './contacts.controller';
import { InteractionsActualizer } from './interactions-actualizer';
import { createClient, phone, setUpInteractions } from './testing/interactions-test-bed';

/**
 * A test passes only the API methods that it needs. The client's single channel has the id `a`,
 * which the tests of processing and error marks refer to.
 */
async function setUp(contactsApi: Partial<ContactsApiService>) {
  // The controller logs each failed request, which would clutter the output of the tests that
  // refuse requests on purpose.
  vi.spyOn(console, 'error').mockReturnValue();
  const interactions = setUpInteractions({ contactsApi });
  await firstValueFrom(interactions.query.selectActiveId());
  const channels = [{ channelId: 'a', phone }];
  interactions.store.add(createClient('1', { channels }));
  const toast = TestBed.inject(ToastNotificationsService);
  return {
    ...interactions,
    controller: TestBed.inject(ContactsController),
    errorToast: vi.spyOn(toast, 'openDefaultChangesError'),
  };
}

/**
 * Returns a function, so the rejected promise is created only when the controller calls the API. A
 * promise rejected earlier would have no handler yet and be reported as unhandled.
 */
const refusal = (status: number, error?: unknown) => () =>
  Promise.reject(new HttpErrorResponse({ status, error }));
const bob = { contactId: '2', displayName: 'Bob', channels: [{ phone: '+15550200000' }] };

describe('a changed number', () => {
  const channel = { channelId: 'a', phone: '+15550200000' };

  it('is restored if another client has the new one, and the error names that client', async () => {
    const { controller, query, service, errorToast } = await setUp({
      patchChannel: refusal(409, { data: [bob] }),
    });
    // The store gets the new number before the request, because `updatePhoneNumber` itself writes
    // to the store only from the answer or when it restores the previous number.
    service.updateChannel('1', 'a', channel);
    // Not awaited yet, because the processing mark exists only until the request has finished.
    const change = controller.updatePhoneNumber('1', channel, phone);
    expect(await firstValueFrom(query.selectProcessingState('1', 'phones', 'a'))).toBe(true);
    await expect(change).rejects.toMatchObject({ contactId: '2', name: 'Bob' });
    expect(query.getEntity('1')?.channels).toMatchObject([{ phone }]);
    expect(await firstValueFrom(query.selectProcessingState('1', 'phones', 'a'))).toBe(false);
    // A 409 for a phone number is thrown to the caller as a duplicate error, before `sendChange`
    // reaches the toast.
    expect(errorToast).not.toHaveBeenCalled();
  });

  it('is marked as failed if it could not be saved for another reason', async () => {
    const { controller, query, service, errorToast } = await setUp({ patchChannel: refusal(500) });
    // The controller sets an error mark only for the active client, so without this step the mark
    // checked below would be missing.
    await service.setActive('1');
    expect(await controller.updatePhoneNumber('1', channel, phone)).toBeNull();
    expect(await firstValueFrom(query.selectErrorState('1', 'phones', 'a'))).toBe(true);
    // Marks of phone numbers belong to a single channel, so the failure of `a` must not show on
    // `b`.
    expect(await firstValueFrom(query.selectErrorState('1', 'phones', 'b'))).toBe(false);
    expect(errorToast).toHaveBeenCalledOnce();
  });
});

it('shows a new e-mail address at once, and removes it if saving fails', async () => {
  const { controller, query } = await setUp({ addChannel: refusal(500) });
  const saving = controller.saveEmail('1', { email: 'a@b.c' });
  // This check works without awaiting, because `addEmail` writes the temporary channel before its
  // first await. The temporary id is derived from the address.
  expect(query.getEntity('1')?.channels).toMatchObject([{ phone }, { channelId: 'temp-a@b.c' }]);
  await saving;
  expect(query.getEntity('1')?.channels).toMatchObject([{ phone }]);
});

it('opens the new client, who replaces the automatic contact with the same number', async () => {
  const channels = [{ channelId: 'b', phone }];
  const { controller, query, service, store } = await setUp({
    createContact: async () => ({
      data: {
        createdContacts: [{ contactId: '3', firstName: 'Eve', channels }],
        deletedContactIds: ['1'],
      },
    }),
  });
  // The existing client has the same number as the new one, and the fake answer lists it as
  // deleted. The store must therefore end up with one client, not two.
  store.update('1', { isAutomatic: true });
  await service.newContact();
  expect(await controller.createContact('Eve', '', phone)).toMatchObject({ id: '3' });
  expect(query.getAll()).toMatchObject([{ id: '3', first_name: 'Eve' }]);
  expect(query.getActiveId()).toBe('3');
});

it('does not open the new client if the user has opened another one during the save', async () => {
  const { controller, query, service } = await setUp({
    createContact: async () => ({ data: { createdContacts: [{ contactId: '3' }] } }),
  });
  await service.newContact();
  const saving = controller.createContact('Eve', '', '');
  // Changes the active id while `createContact` waits for its answer. The controller compares this
  // id with the one from before the request, and skips opening client 3 because they differ.
  await service.setActive('1');
  await saving;
  expect(query.getActiveId()).toBe('1');
});

// Both rows run the same race: the request starts first, the colleague's event arrives next, and
// the answer comes last. The older answer says Ann and the event says Eve, so Eve must remain.
it.each<[string, string, (test: Awaited<ReturnType<typeof setUp>>) => Promise<unknown>]>([
  ['a changed name', 'patchContact', ({ controller }) => controller.updateName('1', 'Ann')],
  [
    'the search after an import',
    'search',
    ({ store }) => TestBed.inject(InteractionsActualizer).actualizeOnImport(store.getEntity('1')),
  ],
])(
  'a slow answer to %s does not overwrite the newer changes of a colleague',
  async (_, name, ask) => {
    // Lets the test choose when the backend answers, which must be after the event has been
    // published.
    const answer = Promise.withResolvers<unknown>();
    const test = await setUp({ [name]: () => answer.promise });
    test.store.update('1', { isAutomatic: name === 'search' });
    const asked = ask(test);
    await sleep(2); // `performance.now()` is coarse, and the event must be newer
    test.publishContacts({ updatedContacts: [{ ContactId: '1', Name: 'Eve', Comment: 'VIP' }] });
    answer.resolve(
      name === 'search'
        ? [createClient('1', { first_name: 'Ann' })]
        : { data: { updatedContacts: [{ contactId: '1', firstName: 'Ann', channels: [] }] } },
    );
    await asked;
    expect(test.query.getEntity('1')).toMatchObject({ first_name: 'Eve', comment: 'VIP' });
  },
);

// The 504 leaves open whether the backend has saved the comment, so `saveField` watches the store
// for up to 2000 ms. The event comes after about 2 ms and makes the stored comment equal to the
// sent one, which counts as success.
it('a comment counts as saved if its event arrives just after the request has failed', async () => {
  const { controller, publishContacts, errorToast } = await setUp({ patchContact: refusal(504) });
  const saving = controller.updateComment('1', 'VIP');
  await sleep(2);
  publishContacts({ updatedContacts: [{ ContactId: '1', Comment: 'VIP' }] });
  expect(await saving).toBe(true);
  expect(errorToast).not.toHaveBeenCalled();
});

describe('an import', () => {
  const answer = (status: number, headers: Record<string, string>, body = '') =>
    new HttpResponse({ status, headers: new HttpHeaders(headers), body });
  const amounts = { 'X-IMPORTED-AMOUNT': '7', 'X-TOTAL-AMOUNT': '10', 'X-ERROR-AMOUNT': '3' };
  const file = new File([''], 'clients.csv');

  it('of a file with wrong rows returns these rows as a file', async () => {
    const base64 = 'TXVmZmluIENhZsOpLCJ3cm9uZyI='; // Muffin Café,"wrong"
    const { controller } = await setUp({
      importContacts: async () => answer(202, { ...amounts, 'X-TAG': 't' }, base64),
    });
    // The errors are split off because they contain a blob, whose text has to be read
    // asynchronously. The remaining fields can then be compared exactly.
    const { errors, ...result } = await controller.importContacts(file);
    expect(result).toEqual({ success: false, importedAmount: 7, xTag: 't' });
    expect(errors?.particallyImported).toMatchObject({ tryToImportAmount: 10, wrongAmount: 3 });
    const text = await errors?.particallyImported?.resultingFile.blob.text();
    expect(text).toBe('Muffin Café,"wrong"');
  });

  it.each([
    ['succeeded', async () => answer(200, amounts), { success: true, importedAmount: 7, xTag: '' }],
    [
      'exceeds the limit',
      refusal(403, '{"data":{"limitAmount":9999}}'),
      { success: false, importedAmount: 0, errors: { importAttempt: { limitAmount: 9999 } } },
    ],
    ['got no answer', refusal(0), { success: false, importedAmount: 0, errors: {} }],
  ])('that %s returns the matching result', async (_, importContacts, result) => {
    const { controller } = await setUp({ importContacts });
    expect(await controller.importContacts(file)).toEqual(result);
  });
});

// The comment of 901 characters throws before a request is sent, so only three calls are recorded.
// Spaces are trimmed, an empty comment is sent as null, and an empty first name is sent as it is,
// because undefined would mean that the name stays unchanged.
it('refuses a comment that is too long, and deletes one that is empty', async () => {
  const patchContact = vi.fn(async () => ({}));
  const { controller } = await setUp({ patchContact });
  await expect(controller.updateComment('1', 'a'.repeat(901))).rejects.toThrow('900 symbols');
  await controller.updateComment('1', ' Hi ');
  await controller.updateComment('1', '');
  await controller.updateName('1', '');
  expect(patchContact.mock.calls).toEqual([
    ['1', { comment: 'Hi' }],
    ['1', { comment: null }],
    ['1', { firstName: '', lastName: undefined }],
  ]);
});
