import type { InboundMessage, RealtimeChannel } from 'ably';
import type { Subscriber } from 'rxjs';

/** One listener's use of a channel: it wants the messages of a name, or only to be seen there. */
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

/** Is attached for the first who uses it, and detached after the last. Its steps must come one after another. */
export class SharedChannel {
  private readonly channel: RealtimeChannel;
  private readonly uses = new Set<ChannelUse>();

  /** The channel must not attach by itself when it is subscribed to. */
  constructor(channel: RealtimeChannel) {
    this.channel = channel;
    void channel.subscribe((message) => this.receive(message));
    channel.on('failed', ({ reason }) => {
      for (const { subscriber } of [...this.uses]) subscriber.error(reason);
    });
  }

  /** Ends when the messages come in, or when the user can be seen. */
  async join(use: ChannelUse): Promise<void> {
    this.uses.add(use);
    await this.channel.attach();
    // Also when another use has entered: the service greets everybody who does.
    if (!use.messageName) await this.channel.presence.enter();
  }

  async leave(use: ChannelUse): Promise<void> {
    if (!this.uses.delete(use)) return;
    const isSeen = [...this.uses].some(({ messageName }) => !messageName);
    try {
      if (!use.messageName && !isSeen) await this.channel.presence.leave();
    } finally {
      // A channel that stayed attached would enter its presence again after a break.
      if (this.uses.size === 0) await this.channel.detach();
    }
  }

  private receive(message: InboundMessage): void {
    const uses = [...this.uses].filter(({ messageName }) => messageName === message.name);
    const payload = uses.length > 0 ? readPayload(message) : null;
    if (payload !== null) for (const { subscriber } of uses) subscriber.next(payload);
  }
}
