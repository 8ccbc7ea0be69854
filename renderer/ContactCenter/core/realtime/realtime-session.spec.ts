/*
 * Tests `RealtimeSession` together with the real `SharedChannel`, against a fake client that opens
 * no connection. The fake writes down attaching, detaching, entering and leaving as text such as
 * `attach tenant`, so that tests can compare the order of these steps. Subscribing and
 * unsubscribing only start asynchronous work, so the tests wait with `settle` before they check
 * the steps.
 */
import type { InboundMessage, RealtimeChannel } from 'ably';
import type { BaseRealtime } from 'ably/modular';
import { RealtimeSession } from './realtime-session';

/** Replaces the Ably client. Records how the session uses its channels, and delivers messages. */
class FakeClient {
  readonly steps: string[] = [];
  private readonly receivers = new Map<string, (message: InboundMessage) => void>();
  /** Channels finish detaching when this promise resolves. */
  detaching: Promise<void> = Promise.resolve();
  /**
   * Stays set once a test has set it, so that each later step fails, not just one.
   */
  failNext = false;

  readonly session = new RealtimeSession({
    channels: { get: (name: string) => this.createChannel(name) },
  } as unknown as Pick<BaseRealtime, 'channels'>);

  deliver(channel: string, name: string, data: unknown): void {
    this.receivers.get(channel)?.({ name, data } as InboundMessage);
  }

  private createChannel(name: string): RealtimeChannel {
    const step = (kind: string) => async () => {
      // Recorded before the step can fail, so that a refused attempt also appears in `steps`.
      this.steps.push(`${kind} ${name}`);
      if (kind === 'detach') await this.detaching;
      if (this.failNext) throw new Error('refused');
    };
    const channel = {
      subscribe: async (receive: (message: InboundMessage) => void) =>
        void this.receivers.set(name, receive),
      on: () => undefined,
      attach: step('attach'),
      detach: step('detach'),
      presence: { enter: step('enter'), leave: step('leave') },
    };
    return channel as unknown as RealtimeChannel;
  }
}

const statuses = { name: 'statuses', channels: ['tenant', 'user'], presence: 'global' };
const contacts = { name: 'contacts', channels: ['tenant'] };
/**
 * A timer fires only after the promise callbacks that are already due, and those that they
 * trigger, have run.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

it('attaches channels in order, and detaches each one after its last listener has left', async () => {
  const { session, steps } = new FakeClient();
  const statusListener = session.listen(statuses).subscribe();
  await settle();
  // `splice(0)` also empties the list, so that the next check sees only new steps.
  expect(steps.splice(0)).toEqual([
    'attach tenant',
    'attach user',
    'attach global',
    'enter global',
  ]);

  const contactListener = session.listen(contacts).subscribe();
  const catalogListener = session.listen({ ...statuses, name: 'catalog' }).subscribe();
  await settle();
  // The user enters the presence channel again, so that the service sends the current statuses to
  // the new listener.
  expect(steps.splice(0)).toContain('enter global');
  statusListener.unsubscribe();
  await settle();
  // The catalog listener still uses all three channels, so nothing is left or detached.
  expect(steps.splice(0)).toEqual([]);
  catalogListener.unsubscribe();
  await settle();
  // Sorted, because each channel has its own queue and the order between channels doesn't matter.
  // `tenant` stays attached for the contacts listener.
  expect(steps.splice(0).sort()).toEqual(['detach global', 'detach user', 'leave global']);
  contactListener.unsubscribe();
  await settle();
  expect(steps).toEqual(['detach tenant']);
});

it('detaches a presence channel even if leaving it fails', async () => {
  const client = new FakeClient();
  vi.spyOn(console, 'warn').mockReturnValue();
  const listening = client.session.listen(statuses).subscribe();
  await settle();
  // Set only after the channels are attached, so that leaving is the first step to fail.
  client.failNext = true;
  listening.unsubscribe();
  await settle();
  expect(client.steps.slice(-2)).toEqual(['leave global', 'detach global']);
});

it('attaches a channel again for a listener that subscribes while the channel is detaching', async () => {
  const client = new FakeClient();
  const { promise, resolve } = Promise.withResolvers<void>();
  client.detaching = promise;
  const first = client.session.listen(contacts).subscribe();
  await settle();
  first.unsubscribe();
  // This join waits in the queue of `tenant` until the detach of the first listener has finished.
  client.session.listen(contacts).subscribe();
  await settle();
  expect(client.steps).toEqual(['attach tenant', 'detach tenant']);
  resolve();
  await settle();
  expect(client.steps.at(-1)).toBe('attach tenant');
});

it('passes each listener the messages with its name, as objects or parsed from JSON', async () => {
  const client = new FakeClient();
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  const received: unknown[] = [];
  client.session.listen(contacts).subscribe((message) => received.push(message));
  await settle();
  client.deliver('tenant', 'contacts', '{"id":1}');
  client.deliver('tenant', 'contacts', { id: 2 });
  // Only `{` is a syntax error and gets logged. The other values yield null or a primitive, which
  // is dropped silently.
  for (const invalidData of ['{', 'null', '0', 'false', '""', null]) {
    client.deliver('tenant', 'contacts', invalidData);
  }
  client.deliver('tenant', 'statuses', { id: 3 });
  // The fake messages have no timestamp, so `publishedAt` is undefined, which `toEqual` ignores.
  expect(received).toEqual([{ id: 1 }, { id: 2 }]);
  expect(logged).toHaveBeenCalledTimes(1);
  logged.mockRestore();
});

it("passes the error to the listener when a channel can't be attached", async () => {
  const client = new FakeClient();
  client.failNext = true;
  const error = vi.fn();
  vi.spyOn(console, 'warn').mockReturnValue();
  client.session.listen(statuses).subscribe({ error });
  await settle();
  expect(error).toHaveBeenCalledWith(new Error('refused'));
  // The failure on `tenant` ends the loop before `user` and `global`. The session then leaves all
  // three, but only `tenant` has gained a member, so only `tenant` is detached.
  expect(client.steps).toEqual(['attach tenant', 'detach tenant']);
});
