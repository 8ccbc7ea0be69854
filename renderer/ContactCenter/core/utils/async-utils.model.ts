/** `max` is the number of retries after the first attempt. */
export type RetryPolicy = { max: number; delayInMs: number };

export const sleep = (ms: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Await this during long work, so that the browser can update the page and handle clicks. Where
 * `scheduler.yield` is missing, a timer does the same, but the work resumes later.
 */
export const pause = (): Promise<void> => {
  const { scheduler }: { scheduler?: Partial<Scheduler> } = globalThis;
  return scheduler?.yield?.() ?? sleep(0);
};

export async function withRetry<T>(
  action: () => Promise<T>,
  { max, delayInMs }: RetryPolicy,
): Promise<T> {
  if (max <= 0 || delayInMs < 0) throw new Error('invalid retry policy');
  for (let retries = 0; ; retries++) {
    try {
      return await action();
    } catch (error) {
      if (retries >= max) throw error;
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

/** Decorates a method. Calls with equal arguments share one result, even on different instances. */
export function memoizePromise({ ttlInSec = Infinity, forceParamter = -1 }: MemoizeOptions = {}) {
  return <A extends unknown[], R>(_: object, _name: string, method: AsyncMethod<A, R>): void => {
    const load = method.value;
    if (!load) return;
    // The entries are ordered by expiry time, because all have the same lifetime.
    const cache = new Map<string, { promise: Promise<R>; expiresAt: number }>();

    method.value = function (...args) {
      const now = Date.now();
      const key = JSON.stringify(args);
      const cached = cache.get(key);
      if (cached && now < cached.expiresAt && !args[forceParamter]) return cached.promise;

      const entry = { promise: load.apply(this, args), expiresAt: now + ttlInSec * 1000 };
      for (const [oldKey, { expiresAt }] of cache) {
        if (now < expiresAt) break;
        cache.delete(oldKey);
      }
      cache.delete(key); // Otherwise, the new entry would keep the position of the old one.
      cache.set(key, entry);
      const forget = () => cache.get(key) === entry && cache.delete(key);
      entry.promise.catch(forget); // The caller handles the rejection.
      return entry.promise;
    };
  };
}

/** Decorates a method. Calls on the same instance share one promise until it settles. */
export function singleFlight() {
  return <A extends unknown[], R>(_: object, name: string, method: AsyncMethod<A, R>): void => {
    const run = method.value;
    if (!run) return;
    const member = `_${name}Promise`;

    method.value = function (this: Record<string, Promise<R> | undefined>, ...args) {
      const inFlight = this[member];
      if (inFlight) return inFlight;

      const promise = run.apply(this, args);
      if (!(promise instanceof Promise)) {
        return Promise.reject(new Error(`Method '${name}' must return a Promise`));
      }
      const land = () => (this[member] = undefined);
      promise.then(land, land);
      return (this[member] = promise);
    };
  };
}
