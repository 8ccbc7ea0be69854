import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { transaction } from '@core/store/transaction';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { concatMap, firstValueFrom, Subject } from 'rxjs';
import { RequestsControlService } from '../access/requests-control.service';
import { BusinessNumbersQuery } from '../business-numbers/business-numbers.query';
import { BusinessNumbersStore } from '../business-numbers/business-numbers.store';
import type {
  InteractionDataEvent,
  RequestEventRecord,
} from '@core/realtime/interaction-event.model';
import { InteractionsQuery } from '../interactions/interactions.query';
import { RequestEventsService } from '../interactions/request-events.service';
import { UsersQuery } from '../users/users.query';
import {
  isOwnMessage,
  isRequestEvent,
  isWholeRequest,
  mapRequestEvent,
  mapRequestParties,
} from './communication-event.model';
import type { CommunicationRequest } from './communication-request.model';
import { CommunicationsInternalService } from './communications-internal.service';
import { CommunicationsLoader } from './communications-loader';
import { CommunicationsStore } from './communications.store';

/** Keeps the open history current while people call and write. */
@Service()
export class CommunicationsRealtimeService {
  private readonly reloadTriggerService = inject(ReloadTriggerService);
  private readonly requestEventsService = inject(RequestEventsService);
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly internalService = inject(CommunicationsInternalService);
  private readonly loader = inject(CommunicationsLoader);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly businessNumbersStore = inject(BusinessNumbersStore);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly requestsControlService = inject(RequestsControlService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly destroyRef = inject(DestroyRef);
  private readonly clientMessages = new Subject<CommunicationRequest>();
  /** Emits what the client of the open history writes, when it comes. */
  readonly clientMessages$ = this.clientMessages.asObservable();

  init(): void {
    this.requestEventsService.events$
      .pipe(
        // In their order: a call's end must not be overtaken by its beginning.
        concatMap((event) => this.processRealtimeEvent(event)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
    this.reloadTriggerService
      .on('start', 'break', 'rights')
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((reason) => {
        transaction(() => {
          if (reason === 'rights') this.forgetAccess();
          this.loader.reload();
        });
        // What the user may no longer see disappears at once, also in a large company.
        this.internalService.announceOwnChange();
      });
  }

  /** Logs and ignores an event that cannot be read. */
  async processRealtimeEvent(event: InteractionDataEvent): Promise<void> {
    const { requestGuid, interaction } = event;
    const { activeContact } = this.communicationsStore.getValue();
    if (!activeContact || !interaction?.businessNumber || !isRequestEvent(interaction)) return;
    try {
      // Without the numbers nobody can tell whether the event is for this user.
      if (!this.businessNumbersQuery.getHasCache()) {
        await firstValueFrom(this.businessNumbersQuery.withLoading.selectBusinessNumbers());
      }
      if (isOwnMessage(interaction, this.configStateQuery.getValue().profile?.userGuid)) {
        void this.addOwnMessage(event, interaction);
      } else this.updateRequest(event, interaction);
    } catch (error) {
      console.error(
        '[CommunicationsRealtimeService.processRealtimeEvent]:',
        requestGuid,
        interaction.evt,
        error,
      );
    }
  }

  /** The history lacks what the user has sent from another device. */
  private async addOwnMessage(
    event: InteractionDataEvent,
    record: RequestEventRecord,
  ): Promise<void> {
    await this.internalService.waitForSending(record.text ?? '');
    if (!this.communicationsStore.getEntity(event.requestGuid)) this.updateRequest(event, record);
  }

  private updateRequest(event: InteractionDataEvent, record: RequestEventRecord): void {
    const findUser = (guid: string) => this.usersQuery.getExistingUser(guid);
    // Most events of a company are about somebody else.
    if (!this.internalService.isContactActive(mapRequestParties(record, findUser))) return;
    const phone = normalizePhone(record.businessNumber ?? '');
    const [businessNumber] = this.businessNumbersStore.byPhone.get(phone);
    if (!businessNumber) return;
    const isAllowed = this.requestsControlService.hasRequestAccess(record.scopes ?? []);
    if (!isAllowed && this.areOthersHidden()) return;
    const request = mapRequestEvent(event, record, {
      findUser,
      businessNumber,
      businessNumbersCount: this.businessNumbersStore.getCount(),
      isAllowed,
    });
    const isNew = !this.communicationsStore.getEntity(event.requestGuid);
    if (isNew && record.evt === 'smsMms' && request.origin === 'inbound') {
      this.clientMessages.next(request);
    }
    const isWhole = isWholeRequest(request, record);
    if (isWhole) this.internalService.add([request]);
    // Only the service knows the recording of a call.
    const isRecorded = record.evt === 'completed' && request.state === 'connected';
    if (!isWhole || isRecorded) this.loader.load([event.requestGuid]);
  }

  /**
   * The user may no longer have the right to see what is shown, and may have rights that were
   * missing.
   */
  private forgetAccess(): void {
    this.communicationsStore.clear();
    this.communicationsStore.update({ accessChecksRequired: true, blockedRequests: {} });
  }

  /** Whether the user sees nothing of requests whose content is not for them. */
  private areOthersHidden(): boolean {
    const isUnansweredTab = this.interactionsQuery.getActiveTab() === 'Unanswered';
    return isUnansweredTab || this.requestsControlService.isPersonalRecent();
  }
}
