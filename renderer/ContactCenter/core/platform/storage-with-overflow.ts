/** `value` no longer fitted into the browser's storage, which still contains `storedValue`. */
type OverflowValue = { value: string; storedValue: string | null };

/**
 * Wraps a browser storage. When the storage is full, keeps new values in the memory of this window.
 */
export class StorageWithOverflow {
  private readonly overflowValues = new Map<string, OverflowValue>();
  private readonly getStorage: () => Storage;

  constructor(getStorage: () => Storage) {
    this.getStorage = getStorage;
  }

  getItem(key: string): string | null {
    const storedValue = this.getStorage().getItem(key);
    const overflowValue = this.overflowValues.get(key);
    if (!overflowValue) return storedValue;
    const hasOtherWindowStoredValue = storedValue !== overflowValue.storedValue;
    return hasOtherWindowStoredValue ? storedValue : overflowValue.value;
  }

  setItem(key: string, value: string): void {
    try {
      this.getStorage().setItem(key, value);
      this.overflowValues.delete(key);
    } catch (error) {
      if (!this.overflowValues.has(key)) console.warn('[StorageWithOverflow.setItem]:', key, error);
      this.overflowValues.set(key, { value, storedValue: this.getStorage().getItem(key) });
    }
  }

  removeItem(key: string): void {
    this.overflowValues.delete(key);
    this.getStorage().removeItem(key);
  }

  listKeys(): string[] {
    return [...new Set([...Object.keys(this.getStorage()), ...this.overflowValues.keys()])];
  }
}
