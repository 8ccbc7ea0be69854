/*
 * Turns a `MessageSource` into an observable that joins its channels one after another and leaves
 * them when the subscription ends. Listeners with a channel in common use the same
 * `SharedChannel`, which keeps them as members. A failed join reaches the subscriber as an error,
 * while a failed leave is only logged.
 */
import type { BaseRealtime } from 'ably/modular';
import { Observable } from 'rxjs';
import { TaskQueues } from '../utils/task-queues.model';
import { SharedChannel, type ChannelMember } from './shared-channel';

/** The channels that carry one kind of message. */
export type MessageSource = {
  name: string;
  channels: string[];
  /** The presence channel that the user enters after the channels are attached. */
  presence?: string;
  onAttached?: () => void;
};

/** Shares the channels of a connection between all listeners. */
export class RealtimeSession {
  private readonly client: Pick<BaseRealtime, 'channels'>;
  private readonly channels = new Map<string, SharedChannel>();
  /** One queue for each channel, because attaching and detaching must not overlap. */
  private readonly queues = new TaskQueues<string>();

  constructor(client: Pick<BaseRealtime, 'channels'>) {
    this.client = client;
  }

  listen<Payload>({ name, channels, presence, onAttached }: MessageSource): Observable<Payload> {
    return new Observable((subscriber) => {
      const members = new Map<string, ChannelMember>();
      for (const channel of channels) members.set(channel, { subscriber, messageName: name });
      if (presence) members.set(presence, { subscriber });

      const joinChannels = async () => {
        for (const [channel, member] of members) {
          // Unsubscribing has already queued a `leave` for each channel. A `join` queued after it
          // would never be undone and would keep the channel attached.
          if (subscriber.closed) return;
          await this.queues.run(channel, () => this.getChannel(channel).join(member));
        }
        onAttached?.();
      };
      joinChannels().catch((error: unknown) => subscriber.error(error));
      return () => this.leaveChannels(members);
    });
  }

  /**
   * Also covers channels that were not joined yet, because `SharedChannel.leave` ignores unknown
   * members.
   */
  private leaveChannels(members: ReadonlyMap<string, ChannelMember>): void {
    for (const [channel, member] of members) {
      this.queues
        .run(channel, () => this.getChannel(channel).leave(member))
        .catch((error: unknown) => console.warn('[RealtimeSession.leave]:', channel, error));
    }
  }

  private getChannel(name: string): SharedChannel {
    // Channels stay in the map after detaching. A second `SharedChannel` with the same name would
    // have its own members and could detach a channel that others still use.
    const existingChannel = this.channels.get(name);
    if (existingChannel) return existingChannel;
    const channel = new SharedChannel(this.client.channels.get(name, { attachOnSubscribe: false }));
    this.channels.set(name, channel);
    return channel;
  }
}
