import type { InboundMessage, RealtimeChannel } from 'ably';
import type { Subscriber } from 'rxjs';

/** A subscriber to all messages with a name. Without a name, the use only makes the user present. */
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
 * Attaches a channel for its first user and detaches it after the last one. Wait for each call of `join`
 * or `leave` before the next one.
 */
export class SharedChannel {
  private readonly channel: RealtimeChannel;
  private readonly uses = new Set<ChannelUse>();

  /** The channel must have been created with `attachOnSubscribe: false`. */
  constructor(channel: RealtimeChannel) {
    this.channel = channel;
    void channel.subscribe((message) => this.receive(message));
    channel.on('failed', ({ reason }) => {
      for (const { subscriber } of [...this.uses]) subscriber.error(reason);
    });
  }

  /** Resolves when the channel is attached and, for a use without a message name, the user has entered. */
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
      // Also if leaving has failed. Otherwise, the client would enter again after a reconnection.
      if (this.uses.size === 0) await this.channel.detach();
    }
  }

  private receive(message: InboundMessage): void {
    const uses = [...this.uses].filter(({ messageName }) => messageName === message.name);
    const payload = uses.length > 0 ? readPayload(message) : null;
    if (payload !== null) for (const { subscriber } of uses) subscriber.next(payload);
  }
}
