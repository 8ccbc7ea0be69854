import { inject, Service } from '@angular/core';
import { ACCESS_CONTROL_CONFIG } from '@core/access-control/access-control.config';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW } from '@core/platform/window';
import { firstValueFrom } from 'rxjs';
import { InteractionDraftStorage } from './interaction-draft.storage';
import { type Interaction, INTERACTION_MODEL_VERSION } from './interaction.model';

declare global {
  interface Window {
    /** For support: forgets the clients of the signed-in user on this computer. */
    clearClientsCache?: () => Promise<void>;
  }
}

const databaseName = 'InteractionsCacheDB';
/** Of the object stores and their rows. */
const VERSION = 1;
const ENTRIES = 'cacheEntries';
const INTERACTIONS = 'interactions';
/** Copying more at once would hold up the page. */
const ROWS_AT_ONCE = 250;

type CacheEntry = {
  userKey: string;
  /** ISO text: when the load began that brought the list. */
  lastUpdateTime: string;
  /** Of the rights under which the texts of messages were read. */
  rightsDigest: string;
};
type InteractionRow = { userKey: string; id: string; interaction: Interaction };

/** Keeps the list of clients from one start to the next, for each user of this computer. */
@Service()
export class InteractionsCache {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly accessControlConfig = inject(ACCESS_CONTROL_CONFIG);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly window = inject(WINDOW);
  private database?: Promise<IDBDatabase>;

  constructor() {
    this.window.clearClientsCache = () => this.clear();
  }

  /** Whether a list is there that was read with the user's present rights. */
  async isInitialized(): Promise<boolean> {
    try {
      const userKey = await this.getUserKey();
      const entry = await this.getEntry(userKey);
      const isInitialized =
        !!entry?.lastUpdateTime &&
        entry.rightsDigest === (await digestRights(this.accessControlConfig.scope));
      log(`Checking initialization for user ${userKey}: ${isInitialized}`);
      return isInitialized;
    } catch (error) {
      fail('Failed to check initialization status', error);
      return false;
    }
  }

  async getLastUpdateTime(): Promise<string> {
    const userKey = await this.getUserKey();
    const entry = await this.getEntry(userKey);
    if (!entry) throw new Error('Cache entry not found');
    log(`Retrieved last update time for user ${userKey}: ${entry.lastUpdateTime}`);
    return entry.lastUpdateTime;
  }

  /** By id. */
  async get(): Promise<Map<string, Interaction>> {
    const userKey = await this.getUserKey();
    const database = await this.open();
    const store = database.transaction(INTERACTIONS).objectStore(INTERACTIONS);
    const rows: InteractionRow[] = await toPromise(store.getAll(rowsOf(userKey)));
    log(`Retrieved ${rows.length} interactions for user ${userKey}`);
    return new Map(
      rows.map(({ id, interaction }) => [
        id,
        { ...interaction, draft: this.interactionDraftStorage.getDraft(id) },
      ]),
    );
  }

  /**
   * Takes the place of what was there. The time and the rights are those of the moment when the load
   * of the list began. A failure only costs the next start its time.
   */
  async set(
    lastUpdateTime: string,
    interactions: readonly Interaction[],
    scope: string,
  ): Promise<void> {
    try {
      await this.requestPersistentStorage();
      const userKey = await this.getUserKey();
      const entry: CacheEntry = {
        userKey,
        lastUpdateTime,
        rightsDigest: await digestRights(scope),
      };
      // Drafts are kept by themselves, and change without the list.
      const rows = interactions.map((interaction): InteractionRow => ({
        userKey,
        id: interaction.id,
        interaction: { ...interaction, draft: undefined },
      }));
      await this.change((entries, store) => {
        store.delete(rowsOf(userKey));
        putRows(store, rows);
        entries.put(entry);
      });
      log(`Cached ${rows.length} interactions for user ${userKey} at ${lastUpdateTime}`);
    } catch (error) {
      fail('Failed to set interactions', error);
    }
  }

  async clear(): Promise<void> {
    try {
      const userKey = await this.getUserKey();
      await this.change((entries, store) => {
        entries.delete(userKey);
        store.delete(rowsOf(userKey));
      });
      log(`Cleared cache for user ${userKey}`);
    } catch (error) {
      fail('Failed to clear cache (handled gracefully)', error);
    }
  }

  /** So that the browser does not drop the list when the disk gets full. */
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

  private async getEntry(userKey: string): Promise<CacheEntry | undefined> {
    const database = await this.open();
    return toPromise(database.transaction(ENTRIES).objectStore(ENTRIES).get(userKey));
  }

  /** All of it happens or nothing. */
  private async change(
    work: (entries: IDBObjectStore, interactions: IDBObjectStore) => void,
  ): Promise<void> {
    const database = await this.open();
    const transaction = database.transaction([ENTRIES, INTERACTIONS], 'readwrite');
    const done = new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    work(transaction.objectStore(ENTRIES), transaction.objectStore(INTERACTIONS));
    await done;
  }

  private open(): Promise<IDBDatabase> {
    return (this.database ??= openDatabase(this.window.indexedDB));
  }
}

function openDatabase(factory: IDBFactory): Promise<IDBDatabase> {
  const version = 1000 * VERSION + INTERACTION_MODEL_VERSION;
  const request = factory.open(databaseName, version);
  request.onupgradeneeded = ({ oldVersion }) => {
    const database = request.result;
    for (const name of [...database.objectStoreNames]) database.deleteObjectStore(name);
    database.createObjectStore(ENTRIES, { keyPath: 'userKey' });
    database.createObjectStore(INTERACTIONS, { keyPath: ['userKey', 'id'] });
    if (!oldVersion) return;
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
      database.onversionchange = () => database.close(); // lets a newer page in
      resolve(database);
    };
  });
}

/** A list sorts after every text, so this ends behind the last id of the user. */
const rowsOf = (userKey: string): IDBKeyRange => IDBKeyRange.bound([userKey], [userKey, []]);

/** More follow when the first are written: that holds the transaction open and leaves the page free. */
function putRows(store: IDBObjectStore, rows: readonly InteractionRow[], start = 0): void {
  let request: IDBRequest | undefined;
  for (const row of rows.slice(start, start + ROWS_AT_ONCE)) request = store.put(row);
  if (request) request.onsuccess = () => putRows(store, rows, start + ROWS_AT_ONCE);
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
const fail = (text: string, error: unknown): void =>
  console.error(`[InteractionsCache] ${text}`, error);
