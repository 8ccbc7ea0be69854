import { toLoggedError } from '../http/logged-error.model';
import type { StoreStatus } from './base-store';
import { transaction } from './transaction';

type LoadingStore = {
  readonly name: string;
  setLoading(loading: StoreStatus['loading']): void;
  setError(error: StoreStatus['error']): void;
};

let loadCount = 0;
/** The load that each store's data came with. */
const newestLoads = new WeakMap<LoadingStore, number>();

/**
 * Loads data into a store. A failure becomes the store's error and the answer false, which is what
 * the loader of a query tells. A load that a later one has overtaken leaves the store as it is.
 */
export async function runLoad<Data>(
  store: LoadingStore,
  load: () => Promise<Data>,
  apply: (data: Data) => void,
  { skipLoadingIndication = false } = {},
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
    console.error('[runLoad]:', store.name, toLoggedError(error));
    transaction(() => {
      if (!isOvertaken()) store.setError(error);
      setLoading(false);
    });
    return false;
  }
}
