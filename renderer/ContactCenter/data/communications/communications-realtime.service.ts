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
  isSentByUser,
  isRequestEvent,
  hasAllRequestDetails,
  mapRequestEvent,
  mapRequestParties,
} from './communication-event.model';
import type { CommunicationRequest } from './communication-request.model';
import { CommunicationsInternalService } from './communications-internal.service';
import { CommunicationsLoader } from './communications-loader';
import { CommunicationsStore } from './communications.store';

/** Applies realtime events about calls and messages to the `CommunicationsStore`. */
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
  /** Emits each new message from the open client. */
  readonly clientMessages$ = this.clientMessages.asObservable();

  init(): void {
    this.requestEventsService.events$
      .pipe(
        // Processes the events one after another. Otherwise a slowly processed event from the start
        // of a call could overwrite the end of the call.
        concatMap((event) => this.processRealtimeEvent(event)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
    this.reloadTriggerService
      .on('start', 'break', 'rights')
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((reason) => {
        transaction(() => {
          if (reason === 'rights') this.clearAfterRightsChange();
          this.loader.reload();
        });
        // Calls and messages that the user has lost access to must disappear without a delay.
        this.internalService.showChangesImmediately();
      });
  }

  /** Applies an event to the store. Logs and skips an event that can't be read. */
  async processRealtimeEvent(event: InteractionDataEvent): Promise<void> {
    const { requestGuid, interaction: record } = event;
    const { activeContact } = this.communicationsStore.getValue();
    if (!activeContact || !record?.businessNumber || !isRequestEvent(record)) return;
    try {
      // `addOrUpdateRequest` looks up the record's business number.
      const canFindBusinessNumber = this.businessNumbersQuery.getHasCache();
      if (!canFindBusinessNumber) {
        await firstValueFrom(this.businessNumbersQuery.withLoading.selectBusinessNumbers());
      }
      const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
      if (isSentByUser(record, currentUserGuid)) {
        void this.addMessageUnlessSentHere(event, record);
      } else {
        this.addOrUpdateRequest(event, record);
      }
    } catch (error) {
      console.error(
        '[CommunicationsRealtimeService.processRealtimeEvent]:',
        requestGuid,
        record.evt,
        error,
      );
    }
  }

  /**
   * Adds a message that the user has sent from another device or window. Messages from this window
   * are already in the history.
   */
  private async addMessageUnlessSentHere(
    event: InteractionDataEvent,
    record: RequestEventRecord,
  ): Promise<void> {
    await this.internalService.waitForMessageInFlight(record.text ?? '');
    const wasSentByThisPage = !!this.communicationsStore.getEntity(event.requestGuid);
    if (!wasSentByThisPage) this.addOrUpdateRequest(event, record);
  }

  private addOrUpdateRequest(event: InteractionDataEvent, record: RequestEventRecord): void {
    const findUser = (guid: string) => this.usersQuery.getExistingUser(guid);
    // Most events aren't about the open client, so this check comes first.
    if (!this.internalService.isContactActive(mapRequestParties(record, findUser))) return;
    const phone = normalizePhone(record.businessNumber ?? '');
    const [businessNumber] = this.businessNumbersStore.byPhone.get(phone);
    const concernsUser = businessNumber !== undefined;
    if (!concernsUser) return;
    const isAllowed = this.requestsControlService.hasRequestAccess(record.scopes ?? []);
    if (!isAllowed && this.areForbiddenRequestsHidden()) return;
    const request = mapRequestEvent(event, record, {
      findUser,
      businessNumber,
      businessNumbersCount: this.businessNumbersStore.getCount(),
      isAllowed,
    });
    const isNew = !this.communicationsStore.getEntity(event.requestGuid);
    const isClientMessage = record.evt === 'smsMms' && request.origin === 'inbound';
    if (isNew && isClientMessage) this.clientMessages.next(request);
    this.showRequest(request, record);
  }

  /** Shows the request if the event contains enough details. Loads the missing details. */
  private showRequest(request: CommunicationRequest, record: RequestEventRecord): void {
    const canBeShown = hasAllRequestDetails(request, record);
    if (canBeShown) this.internalService.addOrUpdate([request]);
    // Events don't contain the recording of a call, so it has to be loaded.
    const hasRecording = record.evt === 'completed' && request.state === 'connected';
    if (!canBeShown || hasRecording) this.loader.load([request.requestGuid]);
  }

  /** Removes everything that was loaded before the user's rights changed. */
  private clearAfterRightsChange(): void {
    this.communicationsStore.clear();
    this.communicationsStore.update({ accessChecksRequired: true, blockedRequests: {} });
  }

  /**
   * If the user has no access to the content of a call or message, the history hides either the
   * whole entry or only its content. Returns true if the whole entry is hidden.
   */
  private areForbiddenRequestsHidden(): boolean {
    const isUnansweredTab = this.interactionsQuery.getActiveTab() === 'Unanswered';
    return isUnansweredTab || this.requestsControlService.isPersonalRecent();
  }
}
