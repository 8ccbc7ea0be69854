import { inject, Service } from '@angular/core';
import { RecordListsStore } from './record-lists.store';

@Service()
export class RecordListsService {
  private readonly recordListsStore = inject(RecordListsStore);

  /** Loads the lists and their usage without setting the loading flag. */
  reload(): Promise<boolean> {
    return this.recordListsStore.load({ skipLoadingIndication: true });
  }

  setActive(id: string | null): void {
    this.recordListsStore.setActive(id);
  }
}
