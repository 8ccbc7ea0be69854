import type { InteractionDataEvent } from './interaction-event.model';
import type { ActiveStatusesEvent, CatalogEvent } from './status-events.model';
import type { Observable } from 'rxjs';
import type { ContactOperationEvent } from './contact-operation-event.model';

export type RealtimeConnectionState = 'unknown' | 'ok' | 'failed';
/** The message is empty if the reason is unknown. */
export type RealtimeConnectionEvent = { state: RealtimeConnectionState; message: string };

export type ContactOperationMessage = { ContactOperationEvent?: ContactOperationEvent };
/** `Scopes` are the user's new rights. */
export type AuthEventMessage = { AuthEvent?: { Data: { Scopes: string } } };

/**
 * `start`: the first events arrive, shortly after the page has loaded its data. What has changed in
 * between is missing, and short lists are read again for it. `break`: no events arrived for a longer
 * time, so any data may be outdated.
 */
export type MissedEvents = 'start' | 'break';

/**
 * The realtime events of the cloud service. The first subscription connects, and the streams never
 * complete.
 */
export abstract class RealtimeEventsService {
  /** Emits only future changes. */
  abstract readonly connectionState$: Observable<RealtimeConnectionEvent>;
  /**
   * Emits after events were missed. Stores use `ReadAgainService` instead, which also covers
   * changes of the rights.
   */
  abstract readonly missedEvents$: Observable<MissedEvents>;
  abstract subscribeForInteractionData(): Observable<InteractionDataEvent>;
  abstract subscribeForActiveStatuses(): Observable<ActiveStatusesEvent>;
  abstract subscribeForMainStatuses(): Observable<CatalogEvent>;
  abstract subscribeForContactUpdates(): Observable<ContactOperationMessage>;
  abstract subscribeForAccessUpdates(): Observable<AuthEventMessage>;
  /** Reconnects if the connection is down. */
  abstract restart(): Promise<void>;
}
