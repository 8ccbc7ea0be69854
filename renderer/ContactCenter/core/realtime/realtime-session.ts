import type { BaseRealtime } from 'ably/modular';
import { Observable } from 'rxjs';
import { TaskQueues } from '../utils/task-queues.model';
import { SharedChannel, type ChannelUse } from './shared-channel';

/** The channels that carry one kind of message. */
export type MessageSource = {
  name: string;
  channels: string[];
  /** The presence channel that the user enters once the channels are attached. */
  presence?: string;
  /** Called when the channels are attached. */
  onAttached?: () => void;
};

/** Shares the channels of one connection between all subscribers. */
export class RealtimeSession {
  private readonly client: Pick<BaseRealtime, 'channels'>;
  private readonly channels = new Map<string, SharedChannel>();
  /** A channel can't attach while it detaches, or detach while it attaches. */
  private readonly queues = new TaskQueues<string>();

  constructor(client: Pick<BaseRealtime, 'channels'>) {
    this.client = client;
  }

  listen<Payload>({ name, channels, presence, onAttached }: MessageSource): Observable<Payload> {
    return new Observable((subscriber) => {
      const uses = new Map<string, ChannelUse>();
      for (const channel of channels) uses.set(channel, { subscriber, messageName: name });
      if (presence) uses.set(presence, { subscriber });

      const join = async () => {
        for (const [channel, use] of uses) {
          if (subscriber.closed) return;
          await this.queues.run(channel, () => this.getChannel(channel).join(use));
        }
        onAttached?.();
      };
      join().catch((error: unknown) => subscriber.error(error));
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
    const known = this.channels.get(name);
    if (known) return known;
    const channel = new SharedChannel(this.client.channels.get(name, { attachOnSubscribe: false }));
    this.channels.set(name, channel);
    return channel;
  }
}
