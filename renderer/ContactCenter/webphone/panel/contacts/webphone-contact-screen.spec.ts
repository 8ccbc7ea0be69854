/*
 * Renders the real contact screen with the real item state and search service, while access
 * rights, presence and the call controllers are replaced by stubs. Each test opens the screen
 * through openContactScreen, changes the item or the call store and then reads the names from the
 * DOM. Because typing is delayed and loading is asynchronous, expected changes are polled for, and
 * expected non-changes are checked after a fixed wait.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import {
  createClient,
  setUpInteractions,
  toPage,
} from '@data/interactions/testing/interactions-test-bed';
import type { User } from '@data/users/user.model';
import { ActiveStatusesQuery } from '@data/statuses/active-statuses.query';
import { MainStatusesQuery } from '@data/statuses/main-statuses.query';
import { of } from 'rxjs';
import { CampaignCallListener } from '../../calls/campaign-call.listener';
import { createCall, createParty } from '../../calls/testing/create-call';
import { WebphoneCallStore } from '../../calls/webphone-call.store';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { WebphoneCampaignController } from '../../controllers/webphone-campaign.controller';
import type { SipSession } from '../../sip/sip.model';
import { WebphoneSignalStore } from '../../state/webphone-signal.store';
import { WebphoneStateQuery } from '../../state/webphone-state.query';
import { WebphoneItemStateService } from '../item-state/webphone-item-state.service';
import { webphoneItemProviders } from '../item-state/webphone-item.providers';
import { WebphoneUiStateQuery } from '../ui-state/webphone-ui-state.query';
import { WebphoneUiStateStore } from '../ui-state/webphone-ui-state.store';
import { WebphoneContactScreenComponent } from './webphone-contact-screen.component';

/**
 * The order differs from the sorting by last name, so a list that isn't sorted fails. Mia's own
 * extension 555 contains '55', which shows that the current user is left out of search results.
 */
const users = [
  { userGuid: 'me', first_name: 'Mia', last_name: 'Own', extension: '555', is_me: true },
  { userGuid: 'zoe', first_name: 'Zoe', last_name: 'Young', extension: '101' },
  { userGuid: 'ann', first_name: 'Ann', last_name: 'Bell', extension: '155' },
  { userGuid: 'dan', first_name: 'Dan', last_name: 'Quiet', extension: '102' },
];

function openContactScreen() {
  // Keeps the client request pending until a test calls loadClients, so that a test can look at
  // the list before and after the clients arrive.
  const clients = Promise.withResolvers<ReturnType<typeof toPage>>();
  const phones = (phone: string) => ({ channels: [{ phone }] });
  const loadClients = () =>
    clients.resolve(
      toPage([
        createClient('1', { first_name: 'Cleo', ...phones('+15125550001') }),
        createClient('2', { first_name: 'Carl', ...phones('+15125550001') }),
      ]),
    );
  const presenceOf = (guid: string) => of(guid === 'dan' ? 'dnd' : 'available');
  const methods = { transfer: vi.fn(async () => undefined) };
  TestBed.configureTestingModule({
    providers: [
      webphoneItemProviders,
      WebphoneUiStateStore,
      WebphoneUiStateQuery,
      { provide: BusinessNumbersQuery, useValue: { selectLoading: () => of(false) } },
      { provide: CampaignCallListener, useValue: { init: () => undefined } },
      { provide: WebphoneStateQuery, useValue: { userAgent$: of({}) } },
      { provide: UserAccessControlService, useValue: { mayViewUsers: () => true } },
      { provide: WebphoneCallMethodsController, useValue: methods },
      { provide: WebphoneCampaignController, useValue: {} },
      {
        provide: ActiveStatusesQuery,
        useValue: {
          selectMain: () => of('1'),
          selectInnerPresence: () => of(undefined),
          selectMainPresence: presenceOf,
        },
      },
      { provide: MainStatusesQuery, useValue: { selectSignal: () => signal(undefined) } },
    ],
  });
  setUpInteractions({ users, api: { getClients: () => clients.promise } });
  const item = TestBed.inject(WebphoneItemStateService);
  // The search service ignores changes unless the item state is 'large', so without this the list
  // would stay empty.
  item.updateDialpadState('large');
  const fixture = TestBed.createComponent(WebphoneContactScreenComponent);
  const element: HTMLElement = fixture.nativeElement;
  // Three rows of 64 px need 192 px, so all the names that the tests expect fit in the visible
  // part.
  element.style.height = '400px';
  // A function, so that expect.poll reads the DOM afresh on each try. Rows with the entry-out
  // class aren't counted.
  const list = () =>
    [...element.querySelectorAll('[role=listitem]:not(.entry-out) b')].map(
      ({ textContent }) => textContent,
    );
  return { item, methods, element, list, loadClients };
}
/**
 * Sorted by last name: Bell, Quiet, Young.
 */
const everybody = ['Ann Bell', 'Dan Quiet', 'Zoe Young'];

it('shows matching colleagues at once and matching clients when loaded, for the latest text only', async () => {
  const { item, list, loadClients } = openContactScreen();
  await expect.poll(list).toEqual(everybody);
  item.updatePhoneNumber('55');
  // Only extension 155 contains '55'. The clients' number contains it too, but their request is
  // still pending.
  await expect.poll(list).toEqual(['Ann Bell']);
  // Clears the text while the search for '55' still waits for clients; that search must be
  // dropped.
  item.updatePhoneNumber('');
  await expect.poll(list).toEqual(everybody);
  loadClients();
  // Waits longer than the typing pause of 100 ms, so a late result of the dropped search would
  // have time to appear. Polling would prove nothing here, as the list is already right.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(list()).toEqual(everybody);
  item.updatePhoneNumber('55');
  // Cleo and Carl share one number and both appear. Clients follow the colleagues and aren't
  // sorted by name, unlike the colleagues.
  await expect.poll(list).toEqual(['Ann Bell', 'Cleo', 'Carl']);
});

it('offers a transfer only to people who can take the call', async () => {
  const { item, methods, element, list } = openContactScreen();
  // Without a connected line every button would be disabled, and the test couldn't tell the people
  // apart.
  TestBed.inject(WebphoneSignalStore).setConnected(true);
  // The party has Ann's extension, which is what disables her row.
  const call = createCall({ connectedDate: new Date(), parties: [createParty('155')] });
  const store = TestBed.inject(WebphoneCallStore);
  store.webphoneSessions.set(call.callid, {} as SipSession);
  store.set([call]);
  store.setActive(call.callid);
  item.updateCallid(call.callid);
  // With this state and no typed number, the screen lists all colleagues as possible targets.
  item.updateCallState('transfer');
  await expect.poll(list).toEqual(everybody);
  // Taken after the list has settled, so the buttons are in the order Ann, Dan, Zoe.
  const buttons = [...element.querySelectorAll<HTMLButtonElement>('[aria-label=Transfer]')];
  // Ann is already on the call, and Dan doesn't want to be disturbed.
  await expect.poll(() => buttons.map(({ disabled }) => disabled)).toEqual([true, true, false]);
  buttons[2]?.click();
  // No waiting is needed, because the row calls the controller directly within the click.
  expect(methods.transfer).toHaveBeenCalledWith({ callid: call.callid, to: '101' });
});

it('keeps listing the people on a conference while another call rings', async () => {
  const { item, list } = openContactScreen();
  // Zoe has 101 and Ann has 155. Both parties carry a user, so they are grouped as colleagues and
  // not as clients.
  const parties = ['101', '155'].map((extension) => {
    const user = users.find((candidate) => candidate.extension === extension) as User;
    return createParty(extension, { user });
  });
  const conference = createCall({ connectedDate: new Date(), parties });
  const ringing = createCall({ callid: 'ringing', direction: 'Incoming' });
  const store = TestBed.inject(WebphoneCallStore);
  for (const { callid } of [conference, ringing]) {
    store.webphoneSessions.set(callid, {} as SipSession);
  }
  store.set([conference]);
  store.setActive(conference.callid);
  item.updateCallid(conference.callid);
  // The members are shown only while no callState is set; with 'transfer', for instance, the list
  // would offer all colleagues.
  item.updateCallState(null);
  item.updateState('large');
  // Members keep the order of the parties and the current user comes last, so this isn't the order
  // by last name.
  const members = ['Zoe Young', 'Ann Bell', 'Mia Own'];
  await expect.poll(list).toEqual(members);
  store.add(ringing);
  // The active call changes, but the item keeps the callid of the conference, and the list must
  // follow the item.
  store.setActive(ringing.callid);
  // The list is already right before the second call rings, so the test gives a wrong update time
  // to show.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(list()).toEqual(members);
});
