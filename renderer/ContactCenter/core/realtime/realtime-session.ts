import type { BaseRealtime } from 'ably/modular';
import { Observable } from 'rxjs';
import { TaskQueues } from '../utils/task-queues.model';
import { SharedChannel, type ChannelUse } from './shared-channel';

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
      const uses = new Map<string, ChannelUse>();
      for (const channel of channels) uses.set(channel, { subscriber, messageName: name });
      if (presence) uses.set(presence, { subscriber });

      const joinChannels = async () => {
        for (const [channel, use] of uses) {
          if (subscriber.closed) return;
          await this.queues.run(channel, () => this.getChannel(channel).join(use));
        }
        onAttached?.();
      };
      joinChannels().catch((error: unknown) => subscriber.error(error));
      return () => {
        for (const [channel, use] of uses) {
          this.queues
            .run(channel, () => this.getChannel(channel).leave(use))
            .catch((error: unknown) => console.warn('[RealtimeSession.leave]:', channel, error));
        }
      };
    });
  }

  private getChannel(name: string): SharedChannel {
    const existingChannel = this.channels.get(name);
    if (existingChannel) return existingChannel;
    const channel = new SharedChannel(this.client.channels.get(name, { attachOnSubscribe: false }));
    this.channels.set(name, channel);
    return channel;
  }
}
