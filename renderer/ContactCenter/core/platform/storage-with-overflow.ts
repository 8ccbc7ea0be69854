/** One of the browser's storages. If it is full, new values are kept in the memory of this window. */
export class StorageWithOverflow {
  private readonly overflow = new Map<string, string>();
  private readonly getStorage: () => Storage;

  constructor(getStorage: () => Storage) {
    this.getStorage = getStorage;
  }

  getItem(key: string): string | null {
    return this.overflow.get(key) ?? this.getStorage().getItem(key);
  }

  setItem(key: string, value: string): void {
    try {
      this.getStorage().setItem(key, value);
      this.overflow.delete(key);
    } catch (error) {
      if (!this.overflow.has(key)) console.warn('[StorageWithOverflow.setItem]:', key, error);
      this.overflow.set(key, value);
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
