import { inject, Service } from '@angular/core';
import { RecordListsApiService } from './record-lists-api.service';
import { RecordListsQuery } from './record-lists.query';
import { RecordListsStore } from './record-lists.store';

@Service()
export class RecordListsService {
  private readonly recordListsApiService = inject(RecordListsApiService);
  private readonly recordListsQuery = inject(RecordListsQuery);
  private readonly recordListsStore = inject(RecordListsStore);

  /** Loads the lists and their usage without setting the loading flag. */
  reload(): Promise<void> {
    return this.recordListsQuery.reload({ skipLoadingIndication: true });
  }

  /**
   * Asks the backend whether the list still exists, and removes it from the store if it doesn't.
   * Throws if the request fails.
   */
  async checkExists(id: string): Promise<boolean> {
    const lists = await this.recordListsApiService.getAll();
    const exists = lists.some((list) => list.id === id);
    if (!exists) this.removeFromStore(id);
    return exists;
  }

  setActive(id: string | null): void {
    this.recordListsStore.setActive(id);
  }

  private removeFromStore(id: string): void {
    if (this.recordListsStore.getActiveId() === id) this.setActive(null);
    this.recordListsStore.remove(id);
  }
}
