/*
 * Decides what the contact list should contain and writes the result to the item state, from which
 * the screen reads it. Each change of the item, the typed number or the call is reduced by
 * chooseListContent to one value, and only a new value starts a load. Loading reads users and
 * clients from their stores and may emit several times as data arrives. The subscription starts in
 * the constructor and ends with the component that provides the service.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { debounceAfterFirst } from '@core/utils/stream-operators.model';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { compareUsersByLastName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  switchMap,
  takeWhile,
} from 'rxjs';
import { hasManyParties } from '../../calls/call-rules.model';
import type { WebphoneCall } from '../../calls/webphone-call.model';
import type { ContactScreenGroup, ContactScreenNumber } from '../item-state/contact-screen.model';
import { WebphoneItemStateService } from '../item-state/webphone-item-state.service';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import type { WebphoneItemCallState } from '../item-state/webphone-item.store';
import { findClients, groupMembers, hasExtensionWith, isColleague } from './contact-list.model';

/** The search starts when the user has stopped typing for this long. */
const TYPING_PAUSE_MS = 100;
/** If the text is shorter than this, the list shows all colleagues. */
const MIN_SEARCH_SYMBOLS = 2;
const ALL_COLLEAGUES = '';
const EMPTY_LIST = null;

/**
 * What the list shows: the members of a conference, the matches for a phone number, all colleagues
 * (`ALL_COLLEAGUES`) or nothing (`EMPTY_LIST`).
 */
type ListContent = WebphoneCall | string | null;

/**
 * The order of the checks matters. A conference is listed only while no callState is set; during a
 * transfer the same conference call falls through, so that the user can pick somebody. With typed
 * text '5' the result is all colleagues, and with '55' it is a search for '55'.
 */
function chooseListContent(
  callState: WebphoneItemCallState | null,
  typedNumber: string,
  call: WebphoneCall | null,
): ListContent {
  const conference = call && hasManyParties(call) ? call : null;
  if (conference && !callState) return conference;
  if (callState === 'dialpad' || callState === 'campaign') return EMPTY_LIST;
  const isTooShortForSearch = typedNumber.length < MIN_SEARCH_SYMBOLS;
  return isTooShortForSearch ? ALL_COLLEAGUES : typedNumber;
}

/** Fills the contact list of a softphone card. Only the results of the latest search are shown. */
@Service({ autoProvided: false })
export class WebphoneContactScreenNumbersService {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly usersQuery = inject(UsersQuery);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly userAccessControlService = inject(UserAccessControlService);

  constructor() {
    const webphoneItemService = inject(WebphoneItemStateService);
    // The typed number comes from the delayed second stream, not from the item in the first one,
    // which already holds the newest text. Results are written back to this same item, so
    // distinctUntilChanged is needed to keep each write from starting another load. Calls are
    // compared by reference, so a new call object rebuilds the member list.
    combineLatest([
      this.webphoneItemQuery.select(),
      this.webphoneItemQuery.select('phoneNumber').pipe(debounceAfterFirst(TYPING_PAUSE_MS)),
      this.webphoneItemQuery.selectCall(),
    ])
      .pipe(
        filter(([{ state }]) => state === 'large'), // Don't change the list while it closes
        map(([{ callState }, typedNumber, call]) =>
          chooseListContent(callState, typedNumber, call),
        ),
        distinctUntilChanged(),
        switchMap((content) => this.loadGroups(content)),
        takeUntilDestroyed(),
      )
      .subscribe((groups) => webphoneItemService.updateContactsScreenItems(groups));
  }

  private loadGroups(content: ListContent): Observable<readonly ContactScreenGroup[]> {
    // Must come before the typeof check, because null isn't a string either and would be taken for
    // a conference.
    if (content === EMPTY_LIST) return of([]);
    const isConference = typeof content !== 'string';
    if (isConference) return this.listMembers(content);
    const numbers$ = content === ALL_COLLEAGUES ? this.loadUsers() : this.searchNumbers(content);
    return numbers$.pipe(map((numbers) => [{ numbers }]));
  }

  private listMembers(call: WebphoneCall): Observable<readonly ContactScreenGroup[]> {
    return this.usersQuery.currentUserGuid$.pipe(map((guid) => groupMembers(call, guid)));
  }

  /**
   * Colleagues come first, then clients. Without the right to view users the colleague part is an
   * empty list that still emits, so clients are found all the same.
   */
  private searchNumbers(number: string): Observable<readonly ContactScreenNumber[]> {
    const text = normalizePhone(number);
    return this.loadUsers(hasExtensionWith(text)).pipe(
      switchMap((colleagues) =>
        this.loadClients(text).pipe(map((clients) => [...colleagues, ...clients])),
      ),
    );
  }

  /**
   * The default filter leaves out the current user and deleted users; hasExtensionWith applies the
   * same rule before it compares extensions.
   */
  private loadUsers(filterBy = isColleague): Observable<readonly ContactScreenNumber[]> {
    if (!this.userAccessControlService.mayViewUsers()) return of([]);
    const usersLoaded$ = this.usersQuery.withLoading(of(null));
    return usersLoaded$.pipe(
      map(() => {
        // The store is read at the moment of each emission, so the rows reflect the users present
        // at that time.
        const users = this.usersQuery.getAll({ filterBy, sortBy: compareUsersByLastName });
        return users.map(({ userGuid: guid }) => ({ type: 'user', guid }));
      }),
    );
  }

  /** Emits the matching clients, and emits again when all clients have loaded. */
  private loadClients(text: string): Observable<readonly ContactScreenNumber[]> {
    // Lets takeWhile pass on the final true before it completes. Without it, the search would
    // never run on the full set of clients, and would find none at all if they were loaded from
    // the start.
    const emitLastValue = true;
    const areClientsLoaded$ = this.interactionsQuery
      .selectClientsLoaded()
      .pipe(takeWhile((areLoaded) => !areLoaded, emitLastValue));
    return areClientsLoaded$.pipe(map(() => findClients(this.interactionsQuery.getAll(), text)));
  }
}
