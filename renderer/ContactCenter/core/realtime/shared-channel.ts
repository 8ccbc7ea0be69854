import type { InboundMessage, RealtimeChannel } from 'ably';
import type { Subscriber } from 'rxjs';

/**
 * A reason to keep a channel attached. With `messageName`, the subscriber receives the messages with that
 * name. Without it, the user is only present in the channel.
 */
export type ChannelUse = { subscriber: Subscriber<unknown>; messageName?: string };

/** Returns null if the data is neither an object nor the JSON text of an object. */
function readPayload({ name, data, timestamp }: InboundMessage): object | null {
  try {
    const payload: unknown = typeof data === 'string' ? JSON.parse(data) : data;
    if (typeof payload !== 'object' || !payload) return null;
    return { ...payload, publishedAt: timestamp };
  } catch (error) {
    console.error('[SharedChannel.readPayload]: cannot parse', name, error);
    return null;
  }
}

/**
 * Attaches a channel for its first use and detaches it after the last one. Await each call of
 * `join` or `leave` before making the next one.
 */
export class SharedChannel {
  private readonly channel: RealtimeChannel;
  private readonly uses = new Set<ChannelUse>();

  /** The channel must have been created with `attachOnSubscribe: false`. */
  constructor(channel: RealtimeChannel) {
    this.channel = channel;
    void channel.subscribe((message) => this.deliver(message));
    channel.on('failed', ({ reason }) => {
      for (const { subscriber } of [...this.uses]) subscriber.error(reason);
    });
  }

  /** Resolves when the channel is attached and, without a `messageName`, the user has entered it. */
  async join(use: ChannelUse): Promise<void> {
    this.uses.add(use);
    await this.channel.attach();
    // Enters again for each use, because the service then sends the current statuses again.
    if (!use.messageName) await this.channel.presence.enter();
  }

  async leave(use: ChannelUse): Promise<void> {
    if (!this.uses.delete(use)) return;
    const isPresenceUsed = [...this.uses].some(({ messageName }) => !messageName);
    try {
      if (!use.messageName && !isPresenceUsed) await this.channel.presence.leave();
    } finally {
      // Detaches even if leaving has failed. Otherwise, the client would enter the presence channel
      // again after a reconnection.
      if (this.uses.size === 0) await this.channel.detach();
    }
  }

  private deliver(message: InboundMessage): void {
    const uses = [...this.uses].filter(({ messageName }) => messageName === message.name);
    const payload = uses.length > 0 ? readPayload(message) : null;
    if (payload !== null) for (const { subscriber } of uses) subscriber.next(payload);
  }
}
