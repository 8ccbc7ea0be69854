import { isSameError, toLoggedError } from '../http/logged-error.model';
import type { StoreStatus } from './base-store';
import { transaction } from './transaction';

export type LoadOptions = {
  /** Whether to load without a loading indicator and without logging the same error again. */
  skipLoadingIndication?: boolean;
};

type LoadingStore = {
  readonly name: string;
  getValue(): Pick<StoreStatus, 'error'>;
  setLoading(loading: StoreStatus['loading']): void;
  setError(error: StoreStatus['error']): void;
};

/**
 * Loads a list. If the store changes during the load, loads the list again, because an outdated
 * response could restore a deleted entity or remove a new one.
 */
export async function loadAgainIfStoreChanged<Data>(
  store: { readonly changeLog: { readonly count: number } },
  load: () => Promise<Data>,
): Promise<Data> {
  const changeCountBeforeLoad = store.changeLog.count;
  const data = await load();
  const hasStoreChanged = store.changeLog.count !== changeCountBeforeLoad;
  return hasStoreChanged ? loadAgainIfStoreChanged(store, load) : data;
}

let loadCount = 0;
/** For each store, the `loadNumber` of the load that provided the store's current data. */
const appliedLoadNumbers = new WeakMap<LoadingStore, number>();

/**
 * Loads data into a store. If the load fails, stores the error and returns false. If two loads
 * overlap, a late response to the first load doesn't replace the data of the second.
 */
export async function runLoad<Data>(
  store: LoadingStore,
  load: () => Promise<Data>,
  applyData: (data: Data) => void,
  { skipLoadingIndication: isBackgroundLoad = false }: LoadOptions = {},
): Promise<boolean> {
  loadCount += 1;
  const loadNumber = loadCount;
  const hasNewerData = () => (appliedLoadNumbers.get(store) ?? 0) > loadNumber;
  const setLoading = (loading: boolean) => {
    if (!isBackgroundLoad) store.setLoading(loading);
  };
  setLoading(true);
  try {
    const data = await load();
    transaction(() => {
      if (!hasNewerData()) {
        applyData(data);
        store.setError(null);
        appliedLoadNumbers.set(store, loadNumber);
      }
      setLoading(false);
    });
    return true;
  } catch (error) {
    const isAlreadyReported = isBackgroundLoad && isSameError(error, store.getValue().error);
    if (!isAlreadyReported) console.error('[runLoad]:', store.name, toLoggedError(error));
    transaction(() => {
      if (!hasNewerData() && !isAlreadyReported) store.setError(error);
      setLoading(false);
    });
    return false;
  }
}
