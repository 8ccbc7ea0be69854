/** `value` didn't fit into the browser's storage, which still contains the older `staleValue`. */
type OverflowValue = { value: string; staleValue: string | null };

/** Wraps a browser storage. When the storage is full, keeps new values in memory. */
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
    // If "1" was stored when "2" didn't fit, reading "1" back yields "2", but finding "3" or null
    // yields that instead.
    const hasOtherWindowStoredValue = storedValue !== overflowValue.staleValue;
    return hasOtherWindowStoredValue ? storedValue : overflowValue.value;
  }

  setItem(key: string, value: string): void {
    try {
      this.getStorage().setItem(key, value);
      // Otherwise a later write of a text equal to `staleValue` would make `getItem` return the
      // outdated memory value.
      this.overflowValues.delete(key);
    } catch (error) {
      // Warns once per key, until a write succeeds or the key is removed.
      const isFirstOverflow = !this.overflowValues.has(key);
      if (isFirstOverflow) console.warn('[StorageWithOverflow.setItem]:', key, error);
      const staleValue = this.getStorage().getItem(key);
      this.overflowValues.set(key, { value, staleValue });
    }
  }

  removeItem(key: string): void {
    this.overflowValues.delete(key);
    this.getStorage().removeItem(key);
  }

  listKeys(): string[] {
    // A key can be in both places when an older value is still stored, so the set removes
    // duplicates.
    return [...new Set([...Object.keys(this.getStorage()), ...this.overflowValues.keys()])];
  }
}
