import { Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ALLOWED_UPLOAD_SIZE_IN_BYTES } from '@core/limits/message-limits.model';
import { fileExtension } from '@core/utils/file-utils.model';
import { BehaviorSubject, distinctUntilChanged, map, type Observable } from 'rxjs';

export type CachedFile = {
  file: File;
  name: string;
  sizeBytes: number;
  /** The address for the preview, which also identifies the file. */
  blobUrl: string;
};
export type ContactCache = { files: readonly CachedFile[] };

/** Keeps the unsent files of each interaction. */
@Service()
export class FileUploadService {
  private readonly caches = new BehaviorSubject<ReadonlyMap<string, ContactCache>>(new Map());
  private readonly known = toSignal(this.caches, { requireSync: true });
  private readonly readings = new BehaviorSubject(0);
  readonly inProcess$ = this.readings.pipe(
    map((count) => count > 0),
    distinctUntilChanged(),
  );

  /** Templates and computed values follow it. */
  getContactCache(id: string): ContactCache | undefined {
    return this.known().get(id);
  }

  selectCachedFiles(id: string): Observable<ContactCache | undefined> {
    return this.caches.pipe(
      map((caches) => caches.get(id)),
      distinctUntilChanged(),
    );
  }

  /** Ignores files of other types. */
  async addContactCacheFileById(
    id: string,
    file: File,
    extensions: readonly string[],
  ): Promise<void> {
    if (!extensions.includes(fileExtension(file.name))) return;
    this.readings.next(this.readings.value + 1);
    try {
      const cachedFile = toCachedFile(await copyFile(file));
      this.change(id, (files) => [...files, cachedFile]);
    } finally {
      this.readings.next(this.readings.value - 1);
    }
  }

  removeContactCacheFileById(id: string, index: number): void {
    this.change(id, (files) => files.filter((_, position) => position !== index));
  }

  clearContactCacheById(id: string): void {
    this.change(id, () => []);
  }

  /** Puts files back before those that were added since. */
  returnFiles(id: string, files: readonly Pick<CachedFile, 'file'>[]): void {
    const returned = files.map(({ file }) => toCachedFile(file));
    this.change(id, (current) => [...returned, ...current]);
  }

  removeFiles(id: string, removed: readonly Pick<CachedFile, 'file'>[]): void {
    const sources = new Set(removed.map(({ file }) => file));
    this.change(id, (files) => files.filter(({ file }) => !sources.has(file)));
  }

  /** Returns the names of the removed files. */
  removeUnacceptedFilesFromCache(extensions: readonly string[]): string[] {
    const isAccepted = ({ name }: CachedFile) => extensions.includes(fileExtension(name));
    return [...this.caches.value].flatMap(([id, { files }]) => {
      this.change(id, () => files.filter(isAccepted));
      return files.filter((file) => !isAccepted(file)).map(({ name }) => name);
    });
  }

  /** Moves the files of an interaction to the one that replaces it. */
  moveContactCache(fromId: string, toId: string): void {
    const moved = this.getContactCache(fromId)?.files;
    if (!moved) return;
    this.change(toId, (files) => [...files, ...moved]);
    this.change(fromId, () => []);
  }

  private change(
    id: string,
    change: (files: readonly CachedFile[]) => readonly CachedFile[],
  ): void {
    const before = this.getContactCache(id)?.files ?? [];
    const files = change(before);
    if (files.length === before.length) return;
    const caches = new Map(this.caches.value);
    if (files.length > 0) caches.set(id, { files });
    else caches.delete(id);
    this.caches.next(caches);
    const kept = new Set([...caches.values()].flatMap((cache) => cache.files));
    for (const file of before) if (!kept.has(file)) URL.revokeObjectURL(file.blobUrl);
  }
}

const toCachedFile = (file: File): CachedFile => ({
  file,
  name: file.name,
  sizeBytes: file.size,
  blobUrl: URL.createObjectURL(file),
});

/**
 * Copies the file, since the original may change before the message is sent. Skips files that are
 * too large.
 */
async function copyFile(file: File): Promise<File> {
  if (file.size > ALLOWED_UPLOAD_SIZE_IN_BYTES) return file;
  return new File([await file.arrayBuffer()], file.name, { type: file.type });
}
