/** `value` no longer fitted into the browser's storage, which still contains `storedValue`. */
type OverflowValue = { value: string; storedValue: string | null };

/**
 * Wraps a browser storage. When the storage is full, keeps new values in the memory of this window.
 */
export class StorageWithOverflow {
  private readonly overflow = new Map<string, OverflowValue>();
  private readonly getStorage: () => Storage;

  constructor(getStorage: () => Storage) {
    this.getStorage = getStorage;
  }

  getItem(key: string): string | null {
    const storedValue = this.getStorage().getItem(key);
    const kept = this.overflow.get(key);
    // If the stored value has changed, another window has stored a newer one.
    return kept?.storedValue === storedValue ? kept.value : storedValue;
  }

  setItem(key: string, value: string): void {
    try {
      this.getStorage().setItem(key, value);
      this.overflow.delete(key);
    } catch (error) {
      if (!this.overflow.has(key)) console.warn('[StorageWithOverflow.setItem]:', key, error);
      this.overflow.set(key, { value, storedValue: this.getStorage().getItem(key) });
    }
  }

  removeItem(key: string): void {
    this.overflow.delete(key);
    this.getStorage().removeItem(key);
  }

  listKeys(): string[] {
    return [...new Set([...Object.keys(this.getStorage()), ...this.overflow.keys()])];
  }
}
