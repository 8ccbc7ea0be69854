import type { InteractionDataEvent } from './interaction-event.model';
import type { ActiveStatusesEvent, CatalogEvent } from './status-events.model';
import type { Observable } from 'rxjs';
import type { ContactOperationEvent } from './contact-operation-event.model';

export type RealtimeConnectionState = 'unknown' | 'ok' | 'failed';
/** The message is empty when no reason is known. */
export type RealtimeConnectionEvent = { state: RealtimeConnectionState; message: string };

export type ContactOperationMessage = { ContactOperationEvent?: ContactOperationEvent };
/** `Scopes` are the user's new rights. */
export type AuthEventMessage = { AuthEvent?: { Data: { Scopes: string } } };

/**
 * `start`: events come from now on, soon after the page has read its first data. Only what changes every minute can be
 * old by then.
 * `break`: none came for longer, so any data can be old.
 */
export type MissedEvents = 'start' | 'break';

/**
 * What the cloud service tells by itself. Nothing is asked of it before somebody subscribes, and the
 * streams never end.
 */
export abstract class RealtimeEventsService {
  /** Changes from now on. */
  abstract readonly connectionState$: Observable<RealtimeConnectionEvent>;
  /** Events were missed that the service does not deliver any more. Data follows `ReadAgainService` instead. */
  abstract readonly missedEvents$: Observable<MissedEvents>;
  abstract subscribeForInteractionData(): Observable<InteractionDataEvent>;
  abstract subscribeForActiveStatuses(): Observable<ActiveStatusesEvent>;
  abstract subscribeForMainStatuses(): Observable<CatalogEvent>;
  abstract subscribeForContactUpdates(): Observable<ContactOperationMessage>;
  abstract subscribeForAccessUpdates(): Observable<AuthEventMessage>;
  /** Connects again when the connection is down. */
  abstract restart(): Promise<void>;
}
