import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type {
  InteractionDataEvent,
  InteractionEventKind,
} from '@core/realtime/interaction-event.model';
import type { Interaction } from './interaction.model';
import { InteractionsInternalService } from './interactions-internal.service';
import { mapFromRealtimeEvent, setReadFlag } from './interactions-mapper.model';
import { InteractionsMapperService } from './interactions-mapper.service';
import { InteractionsStore } from './interactions.store';
import { pickLastRequest } from './last-request.model';
import { RequestEventsService } from './request-events.service';

/** Events that don't change any client or colleague. */
const ignoredKinds: readonly (InteractionEventKind | undefined)[] = [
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

  /** Logs and skips an event that can't be read. */
  processRealtimeEvent(event: InteractionDataEvent): void {
    const evt = event.interaction?.evt;
    if (ignoredKinds.includes(evt)) return;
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
    if (event.interaction?.evt === 'clientRead') {
      const isCurrent = knownInteraction && !this.isOutdated(event, knownInteraction);
      if (isCurrent) this.write(setReadFlag(knownInteraction));
      return;
    }
    const mapped = this.mapEvent(event, knownInteraction);
    if (mapped.id === knownInteraction?.id) return this.write(mapped);
    // The event may name a contact who is already in the store, but without this number.
    const contact = this.interactionsStore.getEntity(mapped.id);
    const interaction = contact ? this.mapEvent(event, contact) : mapped;
    if (knownInteraction) this.internal.replace(knownInteraction.id, interaction);
    else this.write(interaction);
  }

  /** If the user took part in the internal call, updates the colleague on the other end. */
  private updateColleague(event: InteractionDataEvent): void {
    const { currentUserGuid } = this.interactionsMapper.context;
    const guids = event.interaction?.users?.map(({ guid }) => guid) ?? [];
    const otherGuid = guids.find((guid) => guid !== currentUserGuid);
    if (!otherGuid || !guids.includes(currentUserGuid)) return;
    const colleague = this.interactionsStore.getEntity(otherGuid) ?? {
      id: otherGuid,
      userGuid: otherGuid,
      created: new Date(),
    };
    this.write(this.mapEvent(event, colleague));
  }

  /**
   * Applies the event to `current`. If the event is about an earlier call or message than the last
   * one, the last one stays unchanged.
   */
  private mapEvent(event: InteractionDataEvent, current?: Interaction): Interaction {
    const mapped = mapFromRealtimeEvent(event, current, this.interactionsMapper.context);
    if (!current || !this.isOutdated(event, current)) return mapped;
    const { recentAgents } = mapped;
    return Object.assign(mapped, pickLastRequest(current), { recentAgents });
  }

  private isOutdated({ requestGuid, interaction }: InteractionDataEvent, current: Interaction) {
    const { timestamp } = interaction ?? {};
    const lastRequestTime = timestamp ? new Date(timestamp) : undefined;
    const request = { requestGuid, lastRequestTime, hasServiceTime: true };
    return this.requestEventsService.isLater(current, request);
  }

  private write(interaction: Interaction): void {
    this.interactionsStore.upsert(interaction.id, interaction);
  }
}

function getClientAddress({ interaction, crmResolvedContacts }: InteractionDataEvent): string {
  const isResolved = interaction?.evt === 'crmResolved';
  const address = isResolved ? crmResolvedContacts?.number : interaction?.clientAddress;
  if (address) return address;
  throw new Error(isResolved ? 'crm contact info has no phone' : 'event has no client address');
}
