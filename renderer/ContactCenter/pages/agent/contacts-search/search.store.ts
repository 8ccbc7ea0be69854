/*
 * Keeps the state of one search and exposes it as read-only signals. A search combines automatic
 * contacts from the server with colleagues and clients from the local queries, and tries the typed
 * phone number if none of them match. After that, changes in the list of interactions are applied
 * to the results without a new search. Starting or resetting a search raises a shared id, which
 * lets answers to older searches be dropped.
 */
import { inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { toLoggedError } from '@core/http/logged-error.model';
import type { EntityAction } from '@core/store/base-entity-store';
import { keyBy } from '@core/utils/array-utils.model';
import { CommunicationsController } from '@data/communications/communications.controller';
import { isColleagueInteraction } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { UsersQuery } from '@data/users/users.query';
import { combineLatest, filter, firstValueFrom } from 'rxjs';
import { ContactsSearchApiService } from './contacts-search-api.service';
import {
  ColleagueSearchMapper,
  createNumberResult,
  matchesClientSearch,
  matchesColleagueSearch,
  toFullNumber,
  toSearchPhone,
} from './contacts-search.model';

/** The search returns at most this many clients and this many colleagues. */
const MAX_RESULTS = 200;

/**
 * Finds clients, colleagues and phone numbers. The results are updated when the list of
 * interactions changes.
 */
@Service({ autoProvided: false })
export class SearchStore {
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly usersQuery = inject(UsersQuery);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly communicationsController = inject(CommunicationsController);
  private readonly contactsSearchApiService = inject(ContactsSearchApiService);

  /**
   * Null means that no search is active. Changes in the list of interactions are then skipped.
   */
  private readonly _searchString = signal<string | null>(null);
  readonly searchString = this._searchString.asReadonly();
  private readonly _loading = signal(false);
  readonly loading = this._loading.asReadonly();
  /**
   * Stays true while a further search runs, along with the earlier results. Only a reset or a
   * failed search makes it false.
   */
  private readonly _loaded = signal(false);
  readonly loaded = this._loaded.asReadonly();
  private readonly _error = signal<{ message: string; error: unknown } | null>(null);
  readonly error = this._error.asReadonly();
  private readonly _results = signal<readonly Interaction[]>([]);
  readonly results = this._results.asReadonly();
  /** The id of the latest search. Results of older searches are ignored. */
  private latestSearchId = 0;

  constructor() {
    this.interactionsQuery
      .selectEntityAction()
      .pipe(
        filter(() => this._searchString() !== null),
        takeUntilDestroyed(),
      )
      .subscribe((action) => this.updateResults(action));
  }

  reset(): void {
    // Without this, an answer that is still on its way would fill the results again after the
    // reset.
    this.latestSearchId += 1;
    this._searchString.set(null);
    this._loading.set(false);
    this._loaded.set(false);
    this._error.set(null);
    this._results.set([]);
  }

  async load(text: string): Promise<void> {
    // If search 1 is still waiting when search 2 starts, the latest id is 2, so the answer to
    // search 1 no longer fits and is dropped.
    const searchId = ++this.latestSearchId;
    this._searchString.set(text);
    this._loading.set(true);
    this._error.set(null);
    try {
      const results = await this.find(text);
      if (searchId !== this.latestSearchId) return;
      this._results.set(results);
      this._loaded.set(true);
    } catch (error) {
      // The failure of an older search mustn't replace the results of a newer one with an error.
      if (searchId !== this.latestSearchId) return;
      console.error('[SearchStore.load]:', toLoggedError(error));
      this._results.set([]);
      this._loaded.set(false);
      this._error.set({ message: 'Cannot load data.', error });
    }
    // Outdated searches have returned above, so they can't end the loading state of a newer
    // search.
    this._loading.set(false);
  }

  private async find(text: string): Promise<readonly Interaction[]> {
    const phone = toSearchPhone(text);
    // The three tasks run at the same time, and a failure of any of them fails the whole search.
    // The last one yields no value: it only makes sure that getAll below doesn't read the clients
    // too early.
    const [autoContacts, users] = await Promise.all([
      phone ? this.contactsSearchApiService.findAutoContacts(phone) : [],
      firstValueFrom(this.usersQuery.selectAllExistingUsers()),
      this.waitForClients(),
    ]);
    const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
    const colleagues = users
      .filter(matchesColleagueSearch(text, currentUserGuid))
      .slice(0, MAX_RESULTS)
      .map(ColleagueSearchMapper.MapFromUser);
    // Automatic contacts are left out here by default. They come from the request above, which is
    // sent only if the text can be part of a phone number.
    const clients = this.interactionsQuery.getAll({
      filterBy: matchesClientSearch(text),
      limitTo: MAX_RESULTS,
    });
    // A contact found in more than one source has the same id and appears once.
    const resultsById = keyBy([...autoContacts, ...colleagues, ...clients], ({ id }) => id);
    if (resultsById.size > 0) return [...resultsById.values()];
    // Reached only if nothing was found. "3125550001" has ten digits, so its history is checked
    // and decides whether the number is offered. "312555" is too short and gives an empty list.
    const phoneNumber = toFullNumber(text);
    if (!phoneNumber) return [];
    const hasHistory = await this.communicationsController.checkPhoneHistory(phoneNumber);
    return hasHistory ? [createNumberResult(phoneNumber)] : [];
  }

  /** Resolves when all clients have loaded, or have failed to load. */
  private async waitForClients(): Promise<void> {
    const { interactionsQuery: query } = this;
    const loadStates$ = combineLatest([
      query.selectClientsLoaded(),
      query.selectLoadFailed('Clients'),
    ]);
    // A failed load ends the wait too, otherwise the search would stay in the loading state. It
    // then continues with the clients that are in the list.
    await firstValueFrom(
      loadStates$.pipe(filter(([areLoaded, haveFailed]) => areLoaded || haveFailed)),
    );
  }

  private updateResults({ type, ids }: EntityAction<string>): void {
    const results = keyBy(this._results(), ({ id }) => id);
    // Unlike in find, automatic contacts may match here, so one that is added during the search
    // can appear.
    const matchesSearch = matchesClientSearch(this._searchString() ?? '', { withAutomatic: true });
    let hasChanged = false;
    for (const id of ids) {
      const interaction = this.interactionsQuery.getEntity(id);
      if (!interaction) {
        const wasResult = results.delete(id);
        if (wasResult) hasChanged = true;
        continue;
      }
      // Skip colleagues, because their results come from the user records.
      if (isColleagueInteraction(interaction)) continue;
      // Only an added interaction can become a new result. One that is already a result is
      // refreshed by any action, even if it no longer matches the search.
      const isNewMatch = type === 'add' && matchesSearch(interaction);
      if (results.has(id) || isNewMatch) {
        results.set(id, interaction);
        hasChanged = true;
      }
    }
    // Actions that don't touch the results leave the signal alone, so the row heights aren't
    // calculated again.
    if (hasChanged) this._results.set([...results.values()]);
  }
}
