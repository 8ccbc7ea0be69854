import type { InboundMessage, RealtimeChannel } from 'ably';
import type { Subscriber } from 'rxjs';

/**
 * A subscriber to a channel's messages with the name `messageName`. Without a name, the subscriber
 * gets no messages, but keeps the user present in the channel.
 */
export type ChannelMember = { subscriber: Subscriber<unknown>; messageName?: string };

const needsPresence = ({ messageName }: ChannelMember): boolean => !messageName;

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
 * Attaches a channel when the first member joins, and detaches it when the last member leaves. Wait
 * for each `join` or `leave` to finish before you call the next.
 */
export class SharedChannel {
  private readonly channel: RealtimeChannel;
  private readonly members = new Set<ChannelMember>();

  /** The channel needs `attachOnSubscribe: false`. Otherwise, it attaches before a member joins. */
  constructor(channel: RealtimeChannel) {
    this.channel = channel;
    void channel.subscribe((message) => this.deliver(message));
    channel.on('failed', ({ reason }) => {
      for (const { subscriber } of [...this.members]) subscriber.error(reason);
    });
  }

  /**
   * Resolves when the channel is attached. For a member without a `messageName`, also waits until
   * the user is present.
   */
  async join(member: ChannelMember): Promise<void> {
    this.members.add(member);
    await this.channel.attach();
    // Even if the user is already present, `enter` makes the service send the current statuses.
    if (needsPresence(member)) await this.channel.presence.enter();
  }

  async leave(member: ChannelMember): Promise<void> {
    if (!this.members.delete(member)) return;
    const isPresenceStillNeeded = [...this.members].some(needsPresence);
    try {
      if (needsPresence(member) && !isPresenceStillNeeded) await this.channel.presence.leave();
    } finally {
      // Detaches the channel even if `presence.leave` has failed. An attached channel would make
      // the user present again after a reconnection.
      if (this.members.size === 0) await this.channel.detach();
    }
  }

  private deliver(message: InboundMessage): void {
    const receivers = [...this.members].filter(({ messageName }) => messageName === message.name);
    if (receivers.length === 0) return;
    const payload = readPayload(message);
    if (payload === null) return;
    for (const { subscriber } of receivers) subscriber.next(payload);
  }
}
