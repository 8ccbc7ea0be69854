/*
 * Stores how each interactions tab is updated, under a key derived from the tab.
 */
import { inject, Service } from '@angular/core';
import { StorageService } from '@core/platform/storage.service';
import {
  type InteractionsTab,
  type TabUpdateMode,
  tabUpdateModeKey,
} from './interactions-tab.model';

@Service()
export class InteractionsTabModeStorage {
  private readonly storageService = inject(StorageService);

  setTabUpdateMode(tab: InteractionsTab, mode: TabUpdateMode): void {
    this.storageService.setItem(tabUpdateModeKey(tab), mode);
  }

  getTabUpdateMode(tab: InteractionsTab): TabUpdateMode | null {
    const mode = this.storageService.getItem<unknown>(tabUpdateModeKey(tab));
    // The stored value is untyped, so anything but the two known modes counts as not set and gives
    // null.
    return mode === 'auto' || mode === 'manual' ? mode : null;
  }
}
