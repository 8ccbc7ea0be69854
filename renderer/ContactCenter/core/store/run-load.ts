import { isSameError, toLoggedError } from '../http/logged-error.model';
import type { StoreStatus } from './base-store';
import { transaction } from './transaction';

export type LoadOptions = {
  /** Whether to load without a loading indicator, and without reporting the same error twice. */
  skipLoadingIndication?: boolean;
};

type LoadingStore = {
  readonly name: string;
  getValue(): Pick<StoreStatus, 'error'>;
  setLoading(loading: StoreStatus['loading']): void;
  setError(error: StoreStatus['error']): void;
};

/**
 * Loads a list, and loads it again if the page has changed the store in the meantime. The first response
 * may be older than that change, so it would restore a deleted entity or lose a new one.
 */
export async function loadUntilUnchanged<Data>(
  store: { readonly changeLog: { readonly count: number } },
  load: () => Promise<Data>,
): Promise<Data> {
  const countBefore = store.changeLog.count;
  const data = await load();
  return store.changeLog.count === countBefore ? data : loadUntilUnchanged(store, load);
}

let loadCount = 0;
/** For each store, the number of the load that its current data comes from. */
const appliedLoads = new WeakMap<LoadingStore, number>();

/**
 * Loads data into a store. If the load fails, stores the error and returns false. If two loads overlap,
 * a late response to the older one doesn't replace the newer data.
 */
export async function runLoad<Data>(
  store: LoadingStore,
  load: () => Promise<Data>,
  apply: (data: Data) => void,
  { skipLoadingIndication = false }: LoadOptions = {},
): Promise<boolean> {
  const loadNumber = ++loadCount;
  const hasNewerData = () => loadNumber < (appliedLoads.get(store) ?? 0);
  const setLoading = (loading: boolean) => skipLoadingIndication || store.setLoading(loading);
  setLoading(true);
  try {
    const data = await load();
    transaction(() => {
      if (!hasNewerData()) {
        apply(data);
        store.setError(null);
        appliedLoads.set(store, loadNumber);
      }
      setLoading(false);
    });
    return true;
  } catch (error) {
    const isReported = skipLoadingIndication && isSameError(error, store.getValue().error);
    if (!isReported) console.error('[runLoad]:', store.name, toLoggedError(error));
    transaction(() => {
      if (!hasNewerData() && !isReported) store.setError(error);
      setLoading(false);
    });
    return false;
  }
}
