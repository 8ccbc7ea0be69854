import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { transaction } from '@core/store/transaction';
import { hasContactNumber } from '@core/utils/phone-utils.model';
import { Subject } from 'rxjs';
import { RequestEventsService } from '../interactions/request-events.service';
import { UsersStore } from '../users/users.store';
import { ActiveContactKind } from './active-contact.model';
import type { CommunicationRequest } from './communication-request.model';
import { CommunicationsStore } from './communications.store';

/** Changes of the open history that several services need. */
@Service()
export class CommunicationsInternalService {
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly usersStore = inject(UsersStore);
  private readonly requestEventsService = inject(RequestEventsService);
  private sending = Promise.resolve();
  private readonly ownChanges = new Subject<void>();
  /** Emits after changes that the user waits for, as opposed to what others do meanwhile. */
  readonly ownChanges$ = this.ownChanges.asObservable();

  /** Whether the request belongs to the open history. */
  isContactActive(request: CommunicationRequest): boolean {
    const { activeContact } = this.communicationsStore.getValue();
    const isInternal = request.origin === 'internal';
    if (activeContact?.kind === ActiveContactKind.Collegue) {
      return isInternal && this.findColleague(request) === activeContact.userId;
    }
    if (!activeContact || isInternal) return false;
    const address = request.client?.address ?? '';
    // The address of a web-site visitor is not a number.
    if (activeContact.phones.includes(address)) return true;
    // As in the list of interactions, a stored number may lack its country prefix.
    const channels = activeContact.phones.map((phone) => ({ phone }));
    return hasContactNumber(channels, address);
  }

  /** Adds requests, or merges them into existing ones. */
  add(requests: readonly CommunicationRequest[]): void {
    transaction(() => {
      for (const request of requests) {
        const { requestGuid } = request;
        const isOver = this.requestEventsService.hasEnded(requestGuid);
        const isOutdated = isOver && request.realtimeCallStatus !== undefined;
        if (isOutdated && this.communicationsStore.getEntity(requestGuid)) continue;
        // An ended call has no status, and the previous one must not stay.
        const realtimeCallStatus = isOver ? undefined : request.realtimeCallStatus;
        this.communicationsStore.upsert(requestGuid, { ...request, realtimeCallStatus });
      }
    });
  }

  announceOwnChange(): void {
    this.ownChanges.next();
  }

  /** Delays the events about own messages, since this page adds what it sends itself. */
  trackSending(sending: Promise<unknown>): void {
    // Without the results, which would pile up.
    this.sending = Promise.allSettled([this.sending, sending]).then(() => undefined);
  }

  /** Resolves when all messages that this page is sending are in the history. */
  async waitForSending(): Promise<void> {
    await this.sending;
  }

  /** Returns the guid of the other user. */
  private findColleague({ users = [] }: CommunicationRequest): string | undefined {
    const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
    const colleague = users.find(({ id }) => id !== currentUserGuid);
    if (colleague?.id) return colleague.id;
    return this.usersStore.byExtension.get(colleague?.extension ?? '')[0]?.userGuid;
  }
}
