/*
 * Keeps the store of interactions in step with contact events that arrive over the realtime
 * connection. `init` subscribes, and each event with a payload goes to `handleEvent`, which either
 * starts the refresh after an import or turns the event's records into created, updated and
 * deleted interactions. These go to the actualizer together in one call. An updated record is
 * first merged with what the store holds for the same id.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  type ContactEventContact,
  ContactEventType,
  type ContactEventUser,
  type ContactOperationEvent,
} from '@core/realtime/contact-operation-event.model';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { InteractionsActualizer } from './interactions-actualizer';
import {
  type InteractionsMapperContext,
  mapCreatedContact,
  mapCreatedUser,
  mapRecords,
  mergeInteractionWithUpdate,
} from './interactions-mapper.model';
import { InteractionsMapperService } from './interactions-mapper.service';
import { InteractionsStore } from './interactions.store';

const getContactId = ({ ContactId }: ContactEventContact) => ContactId;
const getUserGuid = ({ UserGuid }: ContactEventUser) => UserGuid;

/** Applies realtime events about contacts and colleagues to the `InteractionsStore`. */
@Service()
export class ContactsRealtimeService {
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly interactionsMapper = inject(InteractionsMapperService);
  private readonly actualizer = inject(InteractionsActualizer);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Each call adds another subscription, so a second call would handle every event twice. The
   * subscription ends when this service is destroyed.
   */
  init(): void {
    this.realtimeEventsService
      .subscribeForContactUpdates()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(({ ContactOperationEvent: event }) => event && this.handleEvent(event));
  }

  handleEvent(event: ContactOperationEvent): void {
    // An import event ends here: its record lists aren't read, and the actualizer works from the
    // active interaction instead.
    if (event.eventType === ContactEventType.Import) {
      void this.actualizer.actualizeOnImport(this.interactionsStore.getActive());
      return;
    }
    const { createdContacts, updatedContacts, createdUsers } = event;
    const { context } = this.interactionsMapper;
    const mapCreated = (record: ContactEventContact) => mapCreatedContact(record, context);
    const mapUpdated = (record: ContactEventContact) => this.mapUpdatedContact(record, context);
    const created = [
      ...mapRecords(createdContacts, mapCreated, { getIdForLog: getContactId }),
      ...mapRecords(createdUsers, mapCreatedUser, { getIdForLog: getUserGuid }),
    ];
    const updated = mapRecords(updatedContacts, mapUpdated, { getIdForLog: getContactId });
    // Either list may be absent, and spreading undefined into the array below would throw.
    const { deletedContactIds = [], deletedUserGuids = [] } = event;
    this.actualizer.actualize({
      created,
      updated,
      deletedIds: [...deletedContactIds, ...deletedUserGuids],
    });
  }

  private mapUpdatedContact(record: ContactEventContact, context: InteractionsMapperContext) {
    // A contact that the store doesn't hold starts as an object with only an id, so its update
    // still produces an interaction.
    const current = this.interactionsStore.getEntity(record.ContactId) ?? { id: record.ContactId };
    return mergeInteractionWithUpdate(current, record, context);
  }
}
