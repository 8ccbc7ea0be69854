import { isSameError, toLoggedError } from '../http/logged-error.model';
import type { StoreStatus } from './base-store';
import { transaction } from './transaction';

export type LoadOptions = {
  /** Loads without the loading flag, and doesn't report an error again that the store already has. */
  skipLoadingIndication?: boolean;
};

type LoadingStore = {
  readonly name: string;
  getValue(): Pick<StoreStatus, 'error'>;
  setLoading(loading: StoreStatus['loading']): void;
  setError(error: StoreStatus['error']): void;
};

/**
 * Reads a list again when the page has changed it meanwhile, since the answer may be older than the
 * change: it would bring a deleted entity back, and lose a new one.
 */
export async function readSinceLastChange<Data>(
  store: { readonly changeLog: { readonly count: number } },
  read: () => Promise<Data>,
): Promise<Data> {
  const { count } = store.changeLog;
  const data = await read();
  return store.changeLog.count === count ? data : readSinceLastChange(store, read);
}

let loadCount = 0;
/** The number of the load that each store's data came from. */
const newestLoads = new WeakMap<LoadingStore, number>();

/**
 * Loads data into a store. Returns false after a failure and stores the error, as the loader of a
 * query should. The result of an older load never replaces that of a newer one.
 */
export async function runLoad<Data>(
  store: LoadingStore,
  load: () => Promise<Data>,
  apply: (data: Data) => void,
  { skipLoadingIndication = false }: LoadOptions = {},
): Promise<boolean> {
  const number = ++loadCount;
  const isOvertaken = () => number < (newestLoads.get(store) ?? 0);
  const setLoading = (loading: boolean) => skipLoadingIndication || store.setLoading(loading);
  setLoading(true);
  try {
    const data = await load();
    transaction(() => {
      if (!isOvertaken()) {
        apply(data);
        store.setError(null);
        newestLoads.set(store, number);
      }
      setLoading(false);
    });
    return true;
  } catch (error) {
    const isKnown = skipLoadingIndication && isSameError(error, store.getValue().error);
    if (!isKnown) console.error('[runLoad]:', store.name, toLoggedError(error));
    transaction(() => {
      if (!isOvertaken() && !isKnown) store.setError(error);
      setLoading(false);
    });
    return false;
  }
}
