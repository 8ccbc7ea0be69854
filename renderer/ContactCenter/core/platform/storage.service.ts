import { inject, Service } from '@angular/core';
import { StorageWithOverflow } from './storage-with-overflow';
import { WINDOW } from './window';

export type StorageKind = 'local' | 'session';

/** Stores values as JSON, by default in local storage. */
@Service()
export class StorageService {
  private readonly window = inject(WINDOW);
  private readonly storages = {
    local: new StorageWithOverflow(() => this.window.localStorage),
    session: new StorageWithOverflow(() => this.window.sessionStorage),
  };

  setItem(key: string, value: unknown, kind?: StorageKind): void {
    this.getStorage(kind).setItem(key, JSON.stringify(value));
  }

  /** Returns null for a missing or unreadable entry. Doesn't check the type of the stored value. */
  getItem<Value>(key: string, kind?: StorageKind): Value | null {
    try {
      return JSON.parse(this.getStorage(kind).getItem(key) || 'null');
    } catch (error) {
      console.error(`[StorageService.getItem]: ${key}`, error);
      return null;
    }
  }

  deleteItem(key: string, kind?: StorageKind): void {
    this.getStorage(kind).removeItem(key);
  }

  getStorage(kind: StorageKind = 'local'): StorageWithOverflow {
    return this.storages[kind];
  }
}
