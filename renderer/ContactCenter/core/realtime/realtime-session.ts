import type { BaseRealtime } from 'ably/modular';
import { Observable } from 'rxjs';
import { SharedChannel, type ChannelUse } from './shared-channel';

/** Where messages of one kind come from. With `presence` the user is seen there as soon as they do. */
export type MessageSource = { name: string; channels: string[]; presence?: string };

/** What all listeners have in common while one connection lasts. */
export class RealtimeSession {
  private readonly client: BaseRealtime;
  private readonly channels = new Map<string, SharedChannel>();

  constructor(client: BaseRealtime) {
    this.client = client;
  }

  listen<Payload>({ name, channels, presence }: MessageSource): Observable<Payload> {
    return new Observable((subscriber) => {
      const uses = channels.map((channel): [string, ChannelUse] => [
        channel,
        { subscriber, messageName: name },
      ]);
      if (presence) uses.push([presence, { subscriber }]);

      const join = async () => {
        for (const [channel, use] of uses) {
          if (!subscriber.closed) await this.getChannel(channel).join(use);
        }
      };
      join().catch((error: unknown) => subscriber.error(error));
      return () => {
        for (const [channel, use] of uses) {
          this.getChannel(channel)
            .leave(use)
            .catch((error: unknown) =>
              console.warn('[RealtimeSession.listen]: cannot leave', channel, error),
            );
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
