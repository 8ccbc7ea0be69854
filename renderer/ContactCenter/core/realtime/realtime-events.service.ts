import type { InteractionDataEvent } from './interaction-event.model';
import type { ActiveStatusesEvent, CatalogEvent } from './status-events.model';
import type { Observable } from 'rxjs';
import type { ContactOperationEvent } from './contact-operation-event.model';

export type RealtimeConnectionState = 'unknown' | 'ok' | 'failed';
/** `message` is the reason for the new state, or empty if the reason is unknown. */
export type RealtimeConnectionEvent = { state: RealtimeConnectionState; message: string };

export type ContactOperationMessage = { ContactOperationEvent?: ContactOperationEvent };
/** `Scopes` are the user's new rights. */
export type AuthEventMessage = { AuthEvent?: { Data: { Scopes: string } } };

/**
 * - `start`: the page has just begun to receive events. It may have missed changes since it loaded
 *   its data. Data that is slow to load, such as the list of all users, is not reloaded.
 * - `break`: the page has received no events for some time, so any data may be outdated.
 */
export type MissedEvents = 'start' | 'break';

/** The realtime events of the cloud service. The first subscription opens the connection. */
export abstract class RealtimeEventsService {
  /** Emits only changes, not the current state. */
  abstract readonly connectionState$: Observable<RealtimeConnectionEvent>;
  /**
   * Emits after the page has missed events. Stores use `ReloadTriggerService` instead, which also
   * emits after the user's rights have changed.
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
