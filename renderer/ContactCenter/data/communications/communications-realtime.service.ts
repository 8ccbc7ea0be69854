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

/** Applies realtime events about calls and messages to the open history. */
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
  /** Emits each new message from the client whose history is open. */
  readonly clientMessages$ = this.clientMessages.asObservable();

  init(): void {
    this.requestEventsService.events$
      .pipe(
        // Processes the events one after another. Otherwise an early event of a call that takes
        // long to process could overwrite the end of the call.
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
        // For large tenants, changes are shown with a delay. Calls and messages that the user may
        // no longer see must disappear immediately, so this skips the delay.
        this.internalService.announceOwnChange();
      });
  }

  /** Logs and skips an event that can't be read. */
  async processRealtimeEvent(event: InteractionDataEvent): Promise<void> {
    const { requestGuid, interaction } = event;
    const { activeContact } = this.communicationsStore.getValue();
    if (!activeContact || !interaction?.businessNumber || !isRequestEvent(interaction)) return;
    try {
      // The business numbers are needed to decide whether the event concerns this user.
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

  /**
   * Adds a message that the user sent from another device. This page adds its own messages right
   * after sending them.
   */
  private async addOwnMessage(
    event: InteractionDataEvent,
    record: RequestEventRecord,
  ): Promise<void> {
    await this.internalService.waitForSending(record.text ?? '');
    if (!this.communicationsStore.getEntity(event.requestGuid)) this.updateRequest(event, record);
  }

  private updateRequest(event: InteractionDataEvent, record: RequestEventRecord): void {
    const findUser = (guid: string) => this.usersQuery.getExistingUser(guid);
    // Most events are about clients whose history isn't open, so this check comes first.
    if (!this.internalService.isContactActive(mapRequestParties(record, findUser))) return;
    const phone = normalizePhone(record.businessNumber ?? '');
    const [businessNumber] = this.businessNumbersStore.byPhone.get(phone);
    if (!businessNumber) return;
    const isAllowed = this.requestsControlService.hasRequestAccess(record.scopes ?? []);
    if (!isAllowed && this.areForbiddenRequestsHidden()) return;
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
    // Events don't contain the recording of a call, so it has to be loaded.
    const isRecorded = record.evt === 'completed' && request.state === 'connected';
    if (!isWhole || isRecorded) this.loader.load([event.requestGuid]);
  }

  /** Removes everything that was loaded before the user's rights changed. */
  private forgetAccess(): void {
    this.communicationsStore.clear();
    this.communicationsStore.update({ accessChecksRequired: true, blockedRequests: {} });
  }

  /** Whether a call or message is left out of the history if the user may not see its content. */
  private areForbiddenRequestsHidden(): boolean {
    const isUnansweredTab = this.interactionsQuery.getActiveTab() === 'Unanswered';
    return isUnansweredTab || this.requestsControlService.isPersonalRecent();
  }
}
