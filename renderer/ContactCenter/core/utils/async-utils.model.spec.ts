/*
 * Tests retries, cached promises and shared pending calls. Fake timers replace the clock, so
 * waiting and expiry take no real time and can be checked to the millisecond.
 */
import { memoizePromise, singleFlight, withRetry } from './async-utils.model';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('withRetry', () => {
  it('retries the action up to `max` times, and then throws the last error', async () => {
    const start = Date.now();
    const action = vi.fn(async () => {
      throw new Error(`failure ${action.mock.calls.length}`);
    });
    const result = expect(withRetry(action, { max: 3, delayInMs: 1000 })).rejects;
    // The timers must run while the rejection is awaited, since the retries wait for them. The
    // first attempt and three retries make four failures, with three pauses of 1000 ms between
    // them.
    await Promise.all([vi.runAllTimersAsync(), result.toThrow('failure 4')]);
    expect(Date.now() - start).toBe(3000);
  });

  it.each([
    { max: 0, delayInMs: 0 },
    { max: 1, delayInMs: -1 },
  ])('rejects the policy %o without running the action', async (policy) => {
    const action = vi.fn(async () => 'done');
    await expect(withRetry(action, policy)).rejects.toThrow('invalid retry policy');
    expect(action).not.toHaveBeenCalled();
  });
});

describe('memoizePromise', () => {
  // The decorator runs once, when the class is defined, so its cache lasts across instances and
  // tests. Each test therefore uses ids of its own.
  const request = vi.fn(async (_id: string) => ({}));
  class Api {
    @memoizePromise({ ttlInSec: 10, forceParamter: 1 })
    load(id: string, _force?: boolean) {
      return request(id);
    }
  }
  beforeEach(() => void request.mockClear());

  it('loads again only for other arguments, if forced, or when the result has expired', async () => {
    const first = new Api().load('expiry');
    vi.advanceTimersByTime(9_999);
    expect(new Api().load('expiry')).toBe(first);
    expect(request).toHaveBeenCalledTimes(1);

    void new Api().load('other');
    void new Api().load('expiry', true);
    void new Api().load('expiry', true);
    // One request comes from the first call, one from the other id and two from the forced calls.
    // The forced calls have equal arguments, so the second one shows that a cached result is
    // ignored.
    expect(request).toHaveBeenCalledTimes(4);

    // Now exactly 10,000 ms have passed, and a result is valid only before its expiry time.
    vi.advanceTimersByTime(1);
    expect(new Api().load('expiry')).not.toBe(first);
  });

  it("doesn't cache a failure", async () => {
    request.mockRejectedValueOnce(new Error('offline'));
    await expect(new Api().load('failure')).rejects.toThrow('offline');
    await expect(new Api().load('failure')).resolves.toEqual({});
  });
});

describe('singleFlight', () => {
  const landings: (() => void)[] = [];
  class Loader {
    runs = 0;
    @singleFlight()
    load() {
      this.runs++;
      return new Promise<void>((resolve, reject) => {
        // The first run of each instance rejects when it lands, and later runs resolve. This shows
        // that a failure also ends the sharing.
        landings.push(this.runs === 1 ? () => reject(new Error('lost')) : resolve);
      });
    }
  }

  it('returns the same promise to all callers of an instance until it settles', async () => {
    const loader = new Loader();
    const first = loader.load();
    expect(loader.load()).toBe(first);
    expect(new Loader().load()).not.toBe(first);

    landings[0]?.();
    await expect(first).rejects.toThrow('lost');
    expect(loader.load()).not.toBe(first);
    expect(loader.runs).toBe(2);
  });
});
