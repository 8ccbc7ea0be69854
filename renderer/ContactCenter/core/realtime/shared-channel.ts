import type { InboundMessage, RealtimeChannel } from 'ably';
import type { Subscriber } from 'rxjs';

/**
 * A channel stays attached as long as it has members. A member with a `messageName` receives the
 * messages with that name. A member without one makes the user present in the channel.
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
 * Attaches a channel for its first member and detaches it after the last one. Await each call of
 * `join` or `leave` before making the next one.
 */
export class SharedChannel {
  private readonly channel: RealtimeChannel;
  private readonly members = new Set<ChannelMember>();

  /** The channel must have been created with `attachOnSubscribe: false`. */
  constructor(channel: RealtimeChannel) {
    this.channel = channel;
    void channel.subscribe((message) => this.deliver(message));
    channel.on('failed', ({ reason }) => {
      for (const { subscriber } of [...this.members]) subscriber.error(reason);
    });
  }

  /**
   * Resolves when the channel is attached and, for a member without a `messageName`, the user is
   * present.
   */
  async join(member: ChannelMember): Promise<void> {
    this.members.add(member);
    await this.channel.attach();
    // Enters even if the user is already present, because the service responds with the current statuses.
    if (needsPresence(member)) await this.channel.presence.enter();
  }

  async leave(member: ChannelMember): Promise<void> {
    if (!this.members.delete(member)) return;
    const isPresenceStillNeeded = [...this.members].some(needsPresence);
    try {
      if (needsPresence(member) && !isPresenceStillNeeded) await this.channel.presence.leave();
    } finally {
      // Detaches even if leaving has failed. Otherwise, the client would enter the presence channel
      // again after a reconnection.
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
