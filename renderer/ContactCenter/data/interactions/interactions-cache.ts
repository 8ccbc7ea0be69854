import { inject, Service } from '@angular/core';
import { ACCESS_CONTROL_CONFIG } from '@core/access-control/access-control.config';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW } from '@core/platform/window';
import type { IsoText } from '@core/utils/iso-text.model';
import { firstValueFrom } from 'rxjs';
import { InteractionDraftStorage } from './interaction-draft.storage';
import { type Interaction, INTERACTION_MODEL_VERSION } from './interaction.model';

declare global {
  interface Window {
    /** For support: clears the cached clients of the signed-in user. */
    clearClientsCache?: () => Promise<void>;
  }
}

const databaseName = 'InteractionsCacheDB';
/** Increase this number when the object stores or the structure of their rows change. */
const VERSION = 1;
const ENTRIES = 'cacheEntries';
const INTERACTIONS = 'interactions';
/** One row per client would be slow to read. One row for all clients would block the page. */
const INTERACTIONS_PER_ROW = 250;

type CacheEntry = {
  userKey: string;
  /** The cached clients may lack changes that were made after this time. */
  lastUpdateTime: IsoText;
  /**
   * A hash of the user's rights. If the rights change, the cache is no longer used, because it may
   * contain messages that the user is no longer allowed to see.
   */
  rightsDigest: string;
};
type InteractionsRow = { userKey: string; part: number; interactions: Interaction[] };

export type CachedClients = Pick<CacheEntry, 'lastUpdateTime'> & { clients: Interaction[] };

/**
 * Caches the clients in the browser, so that the next page load only has to request the changes.
 * Each user of this computer has a separate cache.
 */
@Service()
export class InteractionsCache {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly accessControlConfig = inject(ACCESS_CONTROL_CONFIG);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly window = inject(WINDOW);
  private readonly database = openDatabase(this.window.indexedDB);

  constructor() {
    this.window.clearClientsCache = () => this.clear();
    this.database.catch((error) => logError('Failed to open the database', error));
  }

  /** Returns null if there is no cache, or if the user's rights differ from those in the cache. */
  async get(): Promise<CachedClients | null> {
    const userKey = await this.getUserKey();
    const rightsDigest = await digestRights(this.accessControlConfig.scope);
    const transaction = (await this.database).transaction([ENTRIES, INTERACTIONS]);
    const entryRequest = transaction.objectStore(ENTRIES).get(userKey);
    const rowsRequest = transaction.objectStore(INTERACTIONS).getAll(selectRowsOf(userKey));
    const [entry, rows] = await Promise.all([
      toPromise<CacheEntry | undefined>(entryRequest),
      toPromise<InteractionsRow[]>(rowsRequest),
    ]);
    if (entry?.rightsDigest !== rightsDigest) return null;
    const clients = rows.flatMap(({ interactions }) => interactions);
    for (const client of clients) client.draft = this.interactionDraftStorage.getDraft(client.id);
    log(`Retrieved ${clients.length} interactions for user ${userKey}`);
    return { lastUpdateTime: entry.lastUpdateTime, clients };
  }

  /**
   * Replaces the cached clients. Pass the `lastUpdateTime` and `scope` from before the load.
   * Otherwise the next visit would miss changes that were made during the load. Errors are only
   * logged, because the page also works without the cache.
   */
  async set(
    lastUpdateTime: string,
    interactions: readonly Interaction[],
    scope: string,
  ): Promise<void> {
    try {
      await this.requestPersistentStorage().catch((error: unknown) =>
        logError('Failed to request persistent storage', error),
      );
      const userKey = await this.getUserKey();
      const rightsDigest = await digestRights(scope);
      await this.runTransaction((entries, rows) => {
        rows.delete(selectRowsOf(userKey));
        putRows(rows, userKey, interactions);
        entries.put({ userKey, lastUpdateTime, rightsDigest } satisfies CacheEntry);
      });
      log(`Cached ${interactions.length} interactions for user ${userKey} at ${lastUpdateTime}`);
    } catch (error) {
      logError('Failed to set interactions', error);
    }
  }

  async clear(): Promise<void> {
    try {
      const userKey = await this.getUserKey();
      await this.runTransaction((entries, rows) => {
        entries.delete(userKey);
        rows.delete(selectRowsOf(userKey));
      });
      log(`Cleared cache for user ${userKey}`);
    } catch (error) {
      logError('Failed to clear cache (handled gracefully)', error);
    }
  }

  /** Asks the browser not to delete the cached list when the disk is full. */
  private async requestPersistentStorage(): Promise<void> {
    const storage: Partial<StorageManager> = this.window.navigator.storage;
    if (!storage.persist || !storage.persisted) return log('Persistent storage not supported');
    if (await storage.persisted()) return log('Storage is already persistent');
    log('Requesting persistent storage...');
    if (await storage.persist()) return log('Persistent storage granted');
    console.warn('[InteractionsCache] Persistent storage denied');
    const { quota, usage } = (await storage.estimate?.()) ?? {};
    const usagePercent = quota && usage ? `${((usage / quota) * 100).toFixed(2)}%` : 'unknown';
    log('Storage estimate:', { quota, usage, usagePercent });
  }

  private async getUserKey(): Promise<string> {
    const { tenantIdx, userId } = await firstValueFrom(this.configStateQuery.$auth);
    return `t:${tenantIdx}:u:${userId}`;
  }

  private async runTransaction(
    write: (entries: IDBObjectStore, rows: IDBObjectStore) => void,
  ): Promise<void> {
    const transaction = (await this.database).transaction([ENTRIES, INTERACTIONS], 'readwrite');
    const completion = new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    write(transaction.objectStore(ENTRIES), transaction.objectStore(INTERACTIONS));
    await completion;
  }
}

function openDatabase(factory: IDBFactory): Promise<IDBDatabase> {
  const version = 1000 * VERSION + INTERACTION_MODEL_VERSION;
  const request = factory.open(databaseName, version);
  request.onupgradeneeded = ({ oldVersion }) => {
    recreateObjectStores(request.result);
    const isNewDatabase = oldVersion === 0;
    if (isNewDatabase) return;
    const parts = `(Structure: ${VERSION}, Model: ${INTERACTION_MODEL_VERSION})`;
    log(
      `Database upgraded to version ${version} ${parts}, clearing all cached data for compatibility`,
    );
  };
  return new Promise((resolve, reject) => {
    request.onblocked = () => reject(new Error('An older page holds the database'));
    request.onerror = () => reject(request.error);
    request.onsuccess = () => {
      const database = request.result;
      database.onversionchange = () => database.close(); // Lets another window upgrade the database
      resolve(database);
    };
  });
}

function recreateObjectStores(database: IDBDatabase): void {
  for (const name of [...database.objectStoreNames]) database.deleteObjectStore(name);
  database.createObjectStore(ENTRIES, { keyPath: 'userKey' });
  database.createObjectStore(INTERACTIONS, { keyPath: ['userKey', 'part'] });
}

/**
 * Selects all of the user's rows. The key of a row is `[userKey, part]`, and `part` is a number.
 * The upper bound is `[userKey, []]`, because IndexedDB sorts arrays after all numbers.
 */
const selectRowsOf = (userKey: string): IDBKeyRange => IDBKeyRange.bound([userKey], [userKey, []]);

/** Writes the rows one by one, because writing all of them at once would block the page. */
function putRows(
  store: IDBObjectStore,
  userKey: string,
  interactions: readonly Interaction[],
  part = 0,
): void {
  const start = part * INTERACTIONS_PER_ROW;
  const rowInteractions = interactions.slice(start, start + INTERACTIONS_PER_ROW);
  if (rowInteractions.length === 0) return;
  const row: InteractionsRow = {
    userKey,
    part,
    // Leaves out drafts, because they are stored separately and change more often than the list.
    interactions: rowInteractions.map((interaction) => ({ ...interaction, draft: undefined })),
  };
  const putNextRow = () => putRows(store, userKey, interactions, part + 1);
  store.put(row).onsuccess = putNextRow;
}

function toPromise<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

async function digestRights(scope: string): Promise<string> {
  const items = scope.split(/\s+/).filter(Boolean).sort().join(' ');
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(items));
  return new Uint8Array(digest).join();
}

const log = (text: string, ...details: unknown[]): void =>
  console.log(`[InteractionsCache] ${text}`, ...details);
const logError = (text: string, error: unknown): void =>
  console.error(`[InteractionsCache] ${text}`, error);
