import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { transaction } from '@core/store/transaction';
import { hasContactNumber } from '@core/utils/phone-utils.model';
import { RequestEventsService } from '../interactions/request-events.service';
import { UsersStore } from '../users/users.store';
import { ActiveContactKind } from './active-contact.model';
import type { CommunicationRequest } from './communication-request.model';
import { CommunicationsStore } from './communications.store';

/** What all who add requests to the open history share. */
@Service()
export class CommunicationsInternalService {
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly usersStore = inject(UsersStore);
  private readonly requestEventsService = inject(RequestEventsService);
  private sending: Promise<unknown> = Promise.resolve();

  /** Whether the request belongs to the open history. */
  isContactActive(request: CommunicationRequest): boolean {
    const { activeContact } = this.communicationsStore.getValue();
    const isInternal = request.origin === 'internal';
    if (activeContact?.kind === ActiveContactKind.Collegue) {
      return isInternal && this.findColleague(request) === activeContact.userId;
    }
    if (!activeContact || isInternal) return false;
    const address = request.client?.address ?? '';
    // A visitor of the web site has an address that is no number.
    if (activeContact.phones.includes(address)) return true;
    // Like in the list of interactions, a stored number may lack its country prefix.
    const channels = activeContact.phones.map((phone) => ({ phone }));
    return hasContactNumber(channels, address);
  }

  /** Merges requests into those that are there. */
  add(requests: readonly CommunicationRequest[]): void {
    transaction(() => {
      for (const request of requests) {
        const { requestGuid } = request;
        const isOver = this.requestEventsService.hasEnded(requestGuid);
        const isOutdated = isOver && request.realtimeCallStatus !== undefined;
        if (isOutdated && this.communicationsStore.getEntity(requestGuid)) continue;
        // A call that has ended comes without a status, which has to end the one it had.
        const realtimeCallStatus = isOver ? undefined : request.realtimeCallStatus;
        this.communicationsStore.upsert(requestGuid, { ...request, realtimeCallStatus });
      }
    });
  }

  /** Keeps the events of messages waiting that this page is about to add by itself. */
  trackSending(sending: Promise<unknown>): void {
    this.sending = Promise.allSettled([this.sending, sending]);
  }

  /** Resolves when the messages that this page sends are in the history. */
  async waitForSending(): Promise<void> {
    await this.sending;
  }

  /** The guid of the user at the other end. */
  private findColleague({ users = [] }: CommunicationRequest): string | undefined {
    const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
    const colleague = users.find(({ id }) => id !== currentUserGuid);
    if (colleague?.id) return colleague.id;
    return this.usersStore.byExtension.get(colleague?.extension ?? '')[0]?.userGuid;
  }
}
