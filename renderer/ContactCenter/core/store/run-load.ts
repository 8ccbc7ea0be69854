import type { StoreStatus } from './base-store';
import { transaction } from './transaction';

type LoadingStore = {
  setLoading(loading: StoreStatus['loading']): void;
  setError(error: StoreStatus['error']): void;
};

/**
 * Loads data into a store. A failure becomes the store's error and the answer false, which is what
 * the loader of a query tells.
 */
export async function runLoad<Data>(
  store: LoadingStore,
  load: () => Promise<Data>,
  apply: (data: Data) => void,
  { skipLoadingIndication = false } = {},
): Promise<boolean> {
  const setLoading = (loading: boolean) => skipLoadingIndication || store.setLoading(loading);
  setLoading(true);
  try {
    const data = await load();
    transaction(() => {
      apply(data);
      store.setError(null);
      setLoading(false);
    });
    return true;
  } catch (error) {
    transaction(() => {
      store.setError(error);
      setLoading(false);
    });
    return false;
  }
}
