/*
 * Passes messages from pages to the host's code in one of two ways. A message without an `id`
 * becomes an event for ordinary listeners. One with an `id` goes to the channel's single handler,
 * and the outcome is returned under the same `id`.
 */
import type { IpcMain } from 'electron';
import { EventEmitter } from 'node:events';
import type { BridgeMessage, HostMessage } from './bridge-script.ts';

type Handler = Parameters<IpcMain['handle']>[1];
export type BridgeSender = { sender: object; senderFrame: object };

class IpcMainEmitter extends EventEmitter implements Pick<IpcMain, 'handle' | 'removeHandler'> {
  private readonly handlers = new Map<string, Handler>();

  handle(channel: string, handler: Handler): void {
    if (this.handlers.has(channel)) {
      throw new Error(`Attempted to register a second handler for '${channel}'`);
    }
    this.handlers.set(channel, handler);
  }
  removeHandler(channel: string): void {
    this.handlers.delete(channel);
  }

  /** Handles a message from a page. If the message is a request, returns the result. */
  async receive(
    { channel, values, id }: BridgeMessage,
    sender: BridgeSender,
  ): Promise<HostMessage | undefined> {
    if (id === undefined) {
      this.emit(channel, sender, ...values);
      return undefined;
    }
    const describeFailure = (error: unknown) =>
      `Error invoking remote method '${channel}': ${error}`;
    const handler = this.handlers.get(channel);
    if (!handler) {
      // The text starts with "Error: " because a thrown Error also gets this prefix when
      // `describeFailure` puts it into a string.
      return { id, error: describeFailure(`Error: No handler registered for '${channel}'`) };
    }
    try {
      // Without `await` here, a handler's rejected promise would bypass the `catch`, and the page
      // would get no error message.
      return { id, value: await handler(sender as Parameters<Handler>[0], ...values) };
    } catch (error) {
      console.error(`Error occurred in handler for '${channel}':`, error);
      return { id, error: describeFailure(error) };
    }
  }
}

export const ipcMain = new IpcMainEmitter();
