import { inject, Service, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ALLOWED_UPLOAD_SIZE_IN_BYTES } from '@core/limits/message-limits.model';
import { partition } from '@core/utils/array-utils.model';
import { fileExtension } from '@core/utils/file-utils.model';
import { BehaviorSubject, distinctUntilChanged, map, type Observable } from 'rxjs';
import { InteractionsStore } from './interactions.store';

export type CachedFile = {
  file: File;
  name: string;
  sizeBytes: number;
  /** The URL of the preview. It also identifies the file. */
  blobUrl: string;
};
export type ContactCache = { files: readonly CachedFile[] };

/** Remembers the files that the user has attached but not sent, for each client. */
@Service()
export class FileUploadService {
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly caches = new BehaviorSubject<ReadonlyMap<string, ContactCache>>(new Map());
  private readonly cachesSignal = toSignal(this.caches, { requireSync: true });
  /** Contains the id of an interaction once for each of its files that is still being read. */
  private readonly readingIds = signal<readonly string[]>([]);

  /** Reads a signal, so that templates and computed signals update when the files change. */
  getContactCache(id: string): ContactCache | undefined {
    return this.cachesSignal().get(id);
  }

  /** Whether a file for this interaction is still being read. Reads a signal. */
  isReadingFile(id: string): boolean {
    return this.readingIds().some(
      (readingId) => this.interactionsStore.getCurrentId(readingId) === id,
    );
  }

  selectCachedFiles(id: string): Observable<ContactCache | undefined> {
    return this.caches.pipe(
      map((caches) => caches.get(id)),
      distinctUntilChanged(),
    );
  }

  /** Attaches a file to the unsent message, but only if `extensions` contains its extension. */
  async addContactCacheFileById(
    id: string,
    file: File,
    extensions: readonly string[],
  ): Promise<void> {
    if (!extensions.includes(fileExtension(file.name))) return;
    this.readingIds.update((ids) => [...ids, id]);
    try {
      const cachedFile = toCachedFile(await copyFile(file));
      // A contact may have replaced the interaction while the file was being read.
      const currentId = this.interactionsStore.getCurrentId(id);
      this.addOrRemoveFiles(currentId, (files) => [...files, cachedFile]);
    } finally {
      this.readingIds.update((ids) => ids.toSpliced(ids.indexOf(id), 1));
    }
  }

  removeContactCacheFileById(id: string, index: number): void {
    this.addOrRemoveFiles(id, (files) => files.filter((_, position) => position !== index));
  }

  clearContactCacheById(id: string): void {
    this.addOrRemoveFiles(id, () => []);
  }

  /** Attaches the files of a failed message again. In the list, newer files come after them. */
  returnFiles(id: string, files: readonly Pick<CachedFile, 'file'>[]): void {
    const returnedFiles = files.map(({ file }) => toCachedFile(file));
    this.addOrRemoveFiles(id, (current) => [...returnedFiles, ...current]);
  }

  removeFiles(id: string, filesToRemove: readonly Pick<CachedFile, 'file'>[]): void {
    const removedFiles = new Set(filesToRemove.map(({ file }) => file));
    this.addOrRemoveFiles(id, (files) => files.filter(({ file }) => !removedFiles.has(file)));
  }

  /** Removes all files whose extension isn't in `extensions`, and returns their names. */
  removeUnacceptedFilesFromCache(extensions: readonly string[]): string[] {
    const isAccepted = ({ name }: CachedFile) => extensions.includes(fileExtension(name));
    const removedNames: string[] = [];
    for (const [id, { files }] of this.caches.value) {
      const [acceptedFiles, removedFiles] = partition(files, isAccepted);
      this.addOrRemoveFiles(id, () => acceptedFiles);
      removedNames.push(...removedFiles.map(({ name }) => name));
    }
    return removedNames;
  }

  /** Call this when an interaction is replaced. Moves its unsent files to the new interaction. */
  moveContactCache(fromId: string, toId: string): void {
    const movedFiles = this.getContactCache(fromId)?.files;
    if (!movedFiles) return;
    this.addOrRemoveFiles(toId, (files) => [...files, ...movedFiles]);
    this.addOrRemoveFiles(fromId, () => []);
  }

  private addOrRemoveFiles(
    id: string,
    update: (files: readonly CachedFile[]) => readonly CachedFile[],
  ): void {
    const previousFiles = this.getContactCache(id)?.files ?? [];
    const files = update(previousFiles);
    const isUnchanged = files.length === previousFiles.length;
    if (isUnchanged) return;
    const caches = new Map(this.caches.value);
    if (files.length > 0) caches.set(id, { files });
    else caches.delete(id);
    this.caches.next(caches);
    revokeUnusedPreviews(previousFiles, [...caches.values()]);
  }
}

/** Frees the previews of removed files, but not of files that were moved to another client. */
function revokeUnusedPreviews(
  files: readonly CachedFile[],
  remainingCaches: readonly ContactCache[],
): void {
  const attachedFiles = new Set(remainingCaches.flatMap((cache) => cache.files));
  for (const file of files) if (!attachedFiles.has(file)) URL.revokeObjectURL(file.blobUrl);
}

const toCachedFile = (file: File): CachedFile => ({
  file,
  name: file.name,
  sizeBytes: file.size,
  blobUrl: URL.createObjectURL(file),
});

/**
 * Copies the file, because the original may change before the message is sent. Files that are too
 * large to send are not copied.
 */
async function copyFile(file: File): Promise<File> {
  if (file.size > ALLOWED_UPLOAD_SIZE_IN_BYTES) return file;
  return new File([await file.arrayBuffer()], file.name, { type: file.type });
}
