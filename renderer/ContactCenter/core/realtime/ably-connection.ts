import type { ClientOptions, ConnectionStateChange } from 'ably';
import type { BaseRealtime } from 'ably/modular';
import { defer, Observable, retry, switchMap, timer } from 'rxjs';

/** How long to wait before retrying a failed subscription or connection. */
export const retryPauseMs = 15_000;

/**
 * Emits an Ably client when it is connected, and a new client after a permanent failure. After a
 * temporary failure, the same client reconnects by itself and keeps its channels.
 */
export const connectToAbly = (
  options: ClientOptions,
  report: (change: ConnectionStateChange, connectionId?: string) => void,
): Observable<BaseRealtime> =>
  defer(() => import('ably/modular')).pipe(
    switchMap(
      ({ BaseRealtime, FetchRequest, RealtimePresence, WebSocketTransport }) =>
        new Observable<BaseRealtime>((subscriber) => {
          const plugins = { FetchRequest, RealtimePresence, WebSocketTransport };
          const client = new BaseRealtime({ ...options, plugins });
          client.connection.once('connected', () => subscriber.next(client));
          client.connection.once('failed', ({ reason }) => subscriber.error(reason));
          client.connection.on((change) => report(change, client.connection.id));
          return () => {
            client.connection.off();
            client.close();
          };
        }),
    ),
    retry({ delay: () => timer(retryPauseMs) }),
  );
