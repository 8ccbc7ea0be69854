/** `max` is the number of retries after the first attempt. */
export type RetryPolicy = { max: number; delayInMs: number };

export const sleep = (ms: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Await this during long work, so that the browser can update the page and handle clicks. Browsers
 * without `scheduler.yield` use a timer, which is slower.
 */
export const pause = (): Promise<void> => {
  const { scheduler }: { scheduler?: Partial<Scheduler> } = globalThis;
  return scheduler?.yield?.() ?? sleep(0);
};

export async function withRetry<T>(
  action: () => Promise<T>,
  { max: maxRetryCount, delayInMs }: RetryPolicy,
): Promise<T> {
  if (maxRetryCount <= 0 || delayInMs < 0) throw new Error('invalid retry policy');
  for (let retryCount = 0; ; retryCount++) {
    try {
      return await action();
    } catch (error) {
      if (retryCount >= maxRetryCount) throw error;
      await sleep(delayInMs);
    }
  }
}

type AsyncMethod<A extends unknown[], R> = TypedPropertyDescriptor<(...args: A) => Promise<R>>;

type MemoizeOptions = {
  /** By default, results never expire. */
  ttlInSec?: number;
  /** The index of an argument. If that argument is true, the call ignores the cached result. */
  forceParamter?: number;
};

type CachedCall<R> = { promise: Promise<R>; expiresAt: number };

/** The calls must be ordered by expiry time, so that the loop can stop at the first valid one. */
function deleteExpiredCalls(cachedCalls: Map<string, CachedCall<unknown>>, now: number): void {
  for (const [key, { expiresAt }] of cachedCalls) {
    if (now < expiresAt) return;
    cachedCalls.delete(key);
  }
}

/** Sets an entry of the map. An existing entry with the same key moves to the end. */
function setLast<Key, Value>(map: Map<Key, Value>, key: Key, value: Value): void {
  map.delete(key);
  map.set(key, value);
}

/** A decorator that caches results by argument. All instances of the class share the cache. */
export function memoizePromise({ ttlInSec = Infinity, forceParamter = -1 }: MemoizeOptions = {}) {
  return <A extends unknown[], R>(_: object, _name: string, method: AsyncMethod<A, R>): void => {
    const originalMethod = method.value;
    if (!originalMethod) return;
    const cachedCalls = new Map<string, CachedCall<R>>();

    method.value = function (...args) {
      const now = Date.now();
      const key = JSON.stringify(args);
      const cachedCall = cachedCalls.get(key);
      const isForced = Boolean(args[forceParamter]);
      if (cachedCall && now < cachedCall.expiresAt && !isForced) return cachedCall.promise;

      const promise = originalMethod.apply(this, args);
      const newCall = { promise, expiresAt: now + ttlInSec * 1000 };
      deleteExpiredCalls(cachedCalls, now);
      setLast(cachedCalls, key, newCall);
      const forgetFailedCall = () => {
        if (cachedCalls.get(key) === newCall) cachedCalls.delete(key);
      };
      promise.catch(forgetFailedCall); // The caller handles the rejection.
      return promise;
    };
  };
}

/** A decorator. While a call is pending, further calls on the same instance return its promise. */
export function singleFlight() {
  return <A extends unknown[], R>(_: object, name: string, method: AsyncMethod<A, R>): void => {
    const originalMethod = method.value;
    if (!originalMethod) return;
    const promiseField = `_${name}Promise`;

    method.value = function (this: Record<string, Promise<R> | undefined>, ...args) {
      const pendingPromise = this[promiseField];
      if (pendingPromise) return pendingPromise;

      const promise = originalMethod.apply(this, args);
      if (!(promise instanceof Promise)) {
        return Promise.reject(new Error(`Method '${name}' must return a Promise`));
      }
      const forgetPromise = () => {
        this[promiseField] = undefined;
      };
      promise.then(forgetPromise, forgetPromise);
      this[promiseField] = promise;
      return promise;
    };
  };
}
