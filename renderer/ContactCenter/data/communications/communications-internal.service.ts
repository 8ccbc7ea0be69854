import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { transaction } from '@core/store/transaction';
import { sleep } from '@core/utils/async-utils.model';
import { hasContactNumber } from '@core/utils/phone-utils.model';
import { Subject } from 'rxjs';
import { RequestEventsService } from '../interactions/request-events.service';
import { UsersStore } from '../users/users.store';
import { ActiveContactKind } from './active-contact.model';
import type { CommunicationRequest } from './communication-request.model';
import { CommunicationsStore } from './communications.store';

type RequestParties = Pick<CommunicationRequest, 'origin' | 'client' | 'users'>;

const MAX_ANSWER_WAIT_MS = 3000;

/** Updates the `CommunicationsStore`. Only the services in this folder may use this class. */
@Service()
export class CommunicationsInternalService {
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly usersStore = inject(UsersStore);
  private readonly requestEventsService = inject(RequestEventsService);
  private readonly messagesInFlight = new Set<{ sending: Promise<unknown>; text: string }>();
  private readonly immediateChanges = new Subject<void>();
  /**
   * Emits after changes that the user expects to see immediately, such as a sent message. For large
   * tenants, all other changes are shown with a delay.
   */
  readonly immediateChanges$ = this.immediateChanges.asObservable();

  /** Whether the call or message is with the client or colleague whose history is open. */
  isContactActive(request: RequestParties): boolean {
    const { activeContact } = this.communicationsStore.getValue();
    if (!activeContact) return false;
    const isInternal = request.origin === 'internal';
    if (activeContact.kind === ActiveContactKind.Collegue) {
      return isInternal && this.findColleagueGuid(request) === activeContact.userId;
    }
    return !isInternal && includesAddress(activeContact.phones, request.client?.address ?? '');
  }

  /** Adds calls and messages to the store, or updates them if they are already in the store. */
  addOrUpdate(requests: readonly CommunicationRequest[]): void {
    transaction(() => {
      for (const request of requests) {
        const { requestGuid } = request;
        const hasCallEnded = this.requestEventsService.hasEnded(requestGuid);
        const isFromBeforeCallEnd = hasCallEnded && request.realtimeCallStatus !== undefined;
        const isNewerVersionStored =
          isFromBeforeCallEnd && !!this.communicationsStore.getEntity(requestGuid);
        if (isNewerVersionStored) continue;
        // Only a call in progress has a status.
        const realtimeCallStatus = hasCallEnded ? undefined : request.realtimeCallStatus;
        this.communicationsStore.upsert(requestGuid, { ...request, realtimeCallStatus });
      }
    });
  }

  /**
   * Shows the latest changes immediately. For large tenants, changes are otherwise shown with a
   * delay.
   */
  showChangesImmediately(): void {
    this.immediateChanges.next();
  }

  /** Remembers a message that this page is sending, for `waitForMessageInFlight`. */
  trackSending(sending: Promise<unknown>, text: string): void {
    const message = { sending, text };
    this.messagesInFlight.add(message);
    const forgetMessage = () => this.messagesInFlight.delete(message);
    sending.then(forgetMessage, forgetMessage);
  }

  /**
   * If this page is sending a message with this text, waits up to three seconds for the message to
   * appear in the history.
   */
  async waitForMessageInFlight(text: string): Promise<void> {
    const messages = [...this.messagesInFlight].filter((message) => message.text === text);
    if (messages.length === 0) return;
    const allSent = Promise.allSettled(messages.map(({ sending }) => sending));
    await Promise.race([allSent, sleep(MAX_ANSWER_WAIT_MS)]);
  }

  /** Returns the guid of the participant who isn't the current user. */
  private findColleagueGuid({ users = [] }: RequestParties): string | undefined {
    const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
    const colleague = users.find(({ id }) => id !== currentUserGuid);
    if (colleague?.id) return colleague.id;
    return this.usersStore.byExtension.get(colleague?.extension ?? '')[0]?.userGuid;
  }
}

function includesAddress(phones: readonly string[], address: string): boolean {
  // The address of a website visitor isn't a phone number, so it has to match exactly.
  if (phones.includes(address)) return true;
  // Unlike `includes`, `hasContactNumber` also finds numbers that were stored without their country
  // prefix.
  const channels = phones.map((phone) => ({ phone }));
  return hasContactNumber(channels, address);
}
