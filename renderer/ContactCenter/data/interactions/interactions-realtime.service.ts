import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { TaskQueues } from '@core/utils/task-queues.model';
import type {
  InteractionDataEvent,
  InteractionEventKind,
} from '@core/realtime/interaction-event.model';
import type { Interaction } from './interaction.model';
import { InteractionsInternalService } from './interactions-internal.service';
import { mapFromRealtimeEvent, setReadFlag } from './interactions-mapper.model';
import { InteractionsMapperService } from './interactions-mapper.service';
import { InteractionsStore } from './interactions.store';

/** They tell nothing of what the list shows. */
const ignoredKinds: readonly (InteractionEventKind | undefined)[] = [
  'supervisorsChanged',
  'tooManySmsMmsRequests',
];

/** Keeps the list current while people call and write. */
@Service()
export class InteractionsRealtimeService {
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly internal = inject(InteractionsInternalService);
  private readonly interactionsMapper = inject(InteractionsMapperService);
  private readonly destroyRef = inject(DestroyRef);
  /** By the client's number: a call's end must not be overtaken by its beginning. */
  private readonly queues = new TaskQueues<string>();

  init(): void {
    this.realtimeEventsService
      .subscribeForInteractionData()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((event) => void this.processRealtimeEvent(event));
  }

  /** An event that can't be understood is left out. */
  async processRealtimeEvent(event: InteractionDataEvent): Promise<void> {
    const evt = event.interaction?.evt;
    if (ignoredKinds.includes(evt)) return;
    try {
      const number = getClientNumber(event);
      const key = normalizePhone(number, { omitPlus: true });
      await this.queues.run(key, () => this.updateInteraction(event, number));
    } catch (error) {
      const { requestGuid } = event;
      console.error('[InteractionsRealtimeService.processRealtimeEvent]:', requestGuid, evt, error);
    }
  }

  private async updateInteraction(event: InteractionDataEvent, number: string): Promise<void> {
    const context = await this.interactionsMapper.prepare([event.interaction]);
    if (event.interaction?.callOrigin === 'internal') {
      const colleague = this.findColleague(event, context.currentUserGuid);
      if (colleague) this.write(mapFromRealtimeEvent(event, colleague, context));
      return;
    }
    const known =
      this.interactionsStore.findByPhone(number) ?? this.interactionsStore.findSynthetic(number);
    if (event.interaction?.evt === 'clientRead') {
      if (known) this.write(setReadFlag(known));
      return;
    }
    const mapped = mapFromRealtimeEvent(event, known, context);
    if (mapped.id === known?.id) return this.write(mapped);
    // The number belongs to a contact, which may be here already, under another number.
    const contact = this.interactionsStore.getEntity(mapped.id);
    const interaction = contact ? mapFromRealtimeEvent(event, contact, context) : mapped;
    if (known) this.internal.replace(known.id, interaction);
    else this.write(interaction);
  }

  /** A call between two colleagues belongs to the other one's entry, if the user took part at all. */
  private findColleague(
    { interaction }: InteractionDataEvent,
    currentUserGuid?: string,
  ): Interaction | undefined {
    const guids = interaction?.users?.map(({ guid }) => guid) ?? [];
    const otherGuid = guids.find((guid) => guid !== currentUserGuid);
    if (!otherGuid || !guids.includes(currentUserGuid)) return undefined;
    return this.interactionsStore.getEntity(otherGuid);
  }

  private write(interaction: Interaction): void {
    this.interactionsStore.upsert(interaction.id, interaction);
  }
}

function getClientNumber({ interaction, crmResolvedContacts }: InteractionDataEvent): string {
  const isResolved = interaction?.evt === 'crmResolved';
  const number = isResolved ? crmResolvedContacts?.number : interaction?.clientAddress;
  if (number) return number;
  throw new Error(isResolved ? 'crm contact info has no phone' : 'event has no client address');
}
