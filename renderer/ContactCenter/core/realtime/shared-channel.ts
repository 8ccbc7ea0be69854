import type { InboundMessage, RealtimeChannel } from 'ably';
import type { Subscriber } from 'rxjs';

/**
 * A subscriber to the messages with a name. Without a name, the user only enters the channel's
 * presence.
 */
export type ChannelUse = { subscriber: Subscriber<unknown>; messageName?: string };

/** Returns null for broken JSON and for whatever is no record. */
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
 * A channel that is attached for its first use and detached after its last one. `join` and `leave`
 * must not overlap.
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

  /** Resolves when the channel is attached and the user has entered, if the use asks for it. */
  async join(use: ChannelUse): Promise<void> {
    this.uses.add(use);
    await this.channel.attach();
    // This is repeated for each use, because the service responds to each entry with the current
    // statuses.
    if (!use.messageName) await this.channel.presence.enter();
  }

  async leave(use: ChannelUse): Promise<void> {
    if (!this.uses.delete(use)) return;
    const isSeen = [...this.uses].some(({ messageName }) => !messageName);
    try {
      if (!use.messageName && !isSeen) await this.channel.presence.leave();
    } finally {
      // An attached channel would enter its presence again after a break.
      if (this.uses.size === 0) await this.channel.detach();
    }
  }

  private receive(message: InboundMessage): void {
    const uses = [...this.uses].filter(({ messageName }) => messageName === message.name);
    const payload = uses.length > 0 ? readPayload(message) : null;
    if (payload !== null) for (const { subscriber } of uses) subscriber.next(payload);
  }
}
