/*
 * Looks up contacts in the backend and tells observers whether a lookup is still running.
 */
import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { BehaviorSubject, distinctUntilChanged, map } from 'rxjs';
import { ContactsApiService, type ContactsSearch } from './contacts-api.service';
import type { Interaction } from './interaction.model';

@Service()
export class ContactsService {
  private readonly contactsApiService = inject(ContactsApiService);
  /**
   * A count instead of a flag, because searches can overlap: two of them take it through 1, 2, 1,
   * 0, and `searchInProgress$` returns to false only at 0.
   */
  private readonly runningSearches = new BehaviorSubject(0);
  readonly searchInProgress$ = this.runningSearches.pipe(
    map((count) => count > 0),
    distinctUntilChanged(),
  );

  /**
   * Searches the backend for contacts. On failure, returns an empty list, because the page can show
   * phone numbers without names.
   */
  async searchContact(search: ContactsSearch): Promise<Interaction[]> {
    this.runningSearches.next(this.runningSearches.value + 1);
    try {
      return await this.contactsApiService.search(search);
    } catch (error) {
      console.error('[ContactsService.searchContact]:', toLoggedError(error));
      return [];
    } finally {
      // Also runs after a failure; otherwise the count would never return to 0.
      this.runningSearches.next(this.runningSearches.value - 1);
    }
  }
}
