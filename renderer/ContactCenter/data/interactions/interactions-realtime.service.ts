import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type {
  InteractionDataEvent,
  InteractionEventKind,
} from '@core/realtime/interaction-event.model';
import type { Interaction } from './interaction.model';
import { InteractionsInternalService } from './interactions-internal.service';
import { mapFromRealtimeEvent } from './interactions-mapper.model';
import { InteractionsMapperService } from './interactions-mapper.service';
import { InteractionsStore } from './interactions.store';
import { pickLastRequest } from './last-request.model';
import { RequestEventsService } from './request-events.service';

/** These events don't change any client or colleague. */
const ignoredEventKinds: readonly (InteractionEventKind | undefined)[] = [
  'supervisorsChanged',
  'tooManySmsMmsRequests',
];

/** Applies realtime events about calls and messages to the `InteractionsStore`. */
@Service()
export class InteractionsRealtimeService {
  private readonly requestEventsService = inject(RequestEventsService);
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly internal = inject(InteractionsInternalService);
  private readonly interactionsMapper = inject(InteractionsMapperService);
  private readonly destroyRef = inject(DestroyRef);

  init(): void {
    this.requestEventsService.events$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((event) => this.processRealtimeEvent(event));
  }

  /** Updates the client or colleague in the event. Logs and skips an event that can't be read. */
  processRealtimeEvent(event: InteractionDataEvent): void {
    const evt = event.interaction?.evt;
    if (ignoredEventKinds.includes(evt)) return;
    try {
      if (event.interaction?.callOrigin === 'internal') this.updateColleague(event);
      else this.updateClient(event);
    } catch (error) {
      const { requestGuid } = event;
      console.error('[InteractionsRealtimeService.processRealtimeEvent]:', requestGuid, evt, error);
    }
  }

  private updateClient(event: InteractionDataEvent): void {
    const address = getClientAddress(event);
    const knownInteraction =
      this.interactionsStore.findByPhone(address) ?? this.interactionsStore.findSynthetic(address);
    if (event.interaction?.evt === 'clientRead') this.markAsRead(event, knownInteraction);
    else this.updateLastRequest(event, knownInteraction);
  }

  private markAsRead(event: InteractionDataEvent, interaction: Interaction | undefined): void {
    if (!interaction || this.hasLaterRequest(interaction, event)) return;
    this.write({ ...interaction, isLastRequestRead: true });
  }

  private updateLastRequest(
    event: InteractionDataEvent,
    knownInteraction: Interaction | undefined,
  ): void {
    const updatedInteraction = this.applyEvent(event, knownInteraction);
    const { id: numberOwnerId } = updatedInteraction;
    const isSameContact = numberOwnerId === knownInteraction?.id;
    if (isSameContact) return this.write(updatedInteraction);
    // The event shows that the number belongs to another contact. The store may already contain
    // this contact, but without the number.
    const storedOwner = this.interactionsStore.getEntity(numberOwnerId);
    const successor = storedOwner ? this.applyEvent(event, storedOwner) : updatedInteraction;
    if (knownInteraction) this.internal.replace(knownInteraction.id, successor);
    else this.write(successor);
  }

  /**
   * Updates the colleague with whom the user had an internal call. Ignores calls between other
   * people.
   */
  private updateColleague(event: InteractionDataEvent): void {
    const { currentUserGuid } = this.interactionsMapper.context;
    const participantGuids = event.interaction?.users?.map(({ guid }) => guid) ?? [];
    const colleagueGuid = participantGuids.find((guid) => guid !== currentUserGuid);
    if (!colleagueGuid || !participantGuids.includes(currentUserGuid)) return;
    const colleague = this.interactionsStore.getEntity(colleagueGuid) ?? {
      id: colleagueGuid,
      userGuid: colleagueGuid,
      created: new Date(),
    };
    this.write(this.applyEvent(event, colleague));
  }

  /**
   * Returns a copy of the interaction, updated with the event. If the event is about an older call
   * or message, the last call or message stays the same.
   */
  private applyEvent(event: InteractionDataEvent, interaction?: Interaction): Interaction {
    const updatedInteraction = mapFromRealtimeEvent(
      event,
      interaction,
      this.interactionsMapper.context,
    );
    const isLatestRequest = !interaction || !this.hasLaterRequest(interaction, event);
    if (isLatestRequest) return updatedInteraction;
    const { recentAgents } = updatedInteraction;
    const laterRequest = pickLastRequest(interaction);
    return Object.assign(updatedInteraction, laterRequest, { recentAgents });
  }

  /**
   * Whether the interaction's last call or message began after the call or message in the event.
   */
  private hasLaterRequest(interaction: Interaction, event: InteractionDataEvent): boolean {
    const timestamp = event.interaction?.timestamp;
    const eventRequest = {
      requestGuid: event.requestGuid,
      lastRequestTime: timestamp ? new Date(timestamp) : undefined,
      hasServiceTime: true,
    };
    return this.requestEventsService.isLaterRequest(interaction, eventRequest);
  }

  private write(interaction: Interaction): void {
    this.interactionsStore.upsert(interaction.id, interaction);
  }
}

function getClientAddress({ interaction, crmResolvedContacts }: InteractionDataEvent): string {
  if (interaction?.evt === 'crmResolved') {
    if (!crmResolvedContacts?.number) throw new Error('crm contact info has no phone');
    return crmResolvedContacts.number;
  }
  if (!interaction?.clientAddress) throw new Error('event has no client address');
  return interaction.clientAddress;
}
