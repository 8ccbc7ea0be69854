/*
 * Numbers messages with one counter that all channels share, and keeps the latest 200 per channel
 * in memory. A page that reconnects names the last serial it saw, and since() returns what its
 * channel got later.
 */
import { type WireMessage } from './wire.ts';

const KEPT_MESSAGES = 200;

/** Stores each channel's latest messages, with serial numbers, for pages that reconnect. */
export class ChannelLog {
  private readonly messages = new Map<string, WireMessage[]>();
  private lastSerial = 0;

  add(channel: string, message: WireMessage): WireMessage {
    const numbered = { ...message, channel, channelSerial: String(++this.lastSerial) };
    const messages = [...(this.messages.get(channel) ?? []), numbered];
    this.messages.set(channel, messages.slice(-KEPT_MESSAGES));
    return numbered;
  }

  get serial(): string {
    return String(this.lastSerial);
  }

  since(channel: string, serial: string): WireMessage[] {
    const messages = this.messages.get(channel) ?? [];
    // Compares numbers, because as strings "10" would come before "9".
    return messages.filter(({ channelSerial }) => Number(channelSerial) > Number(serial));
  }
}
