import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { transaction } from '@core/store/transaction';
import { hasContactNumber } from '@core/utils/phone-utils.model';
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

  /** Whether the request belongs to the open history. */
  isContactActive(request: CommunicationRequest): boolean {
    const { activeContact } = this.communicationsStore.getValue();
    const isInternal = request.origin === 'internal';
    if (activeContact?.kind === ActiveContactKind.Collegue) {
      return isInternal && this.findColleague(request) === activeContact.userId;
    }
    if (!activeContact || isInternal) return false;
    // Like in the list of interactions, a stored number may lack its country prefix.
    const channels = activeContact.phones.map((phone) => ({ phone }));
    return hasContactNumber(channels, request.client?.address ?? '');
  }

  /** Merges requests into those that are there. */
  add(requests: readonly CommunicationRequest[]): void {
    transaction(() => {
      for (const request of requests) {
        const { requestGuid, realtimeCallStatus } = request;
        // A call that has ended comes without a status, which has to end the one it had.
        this.communicationsStore.upsert(requestGuid, { ...request, realtimeCallStatus });
      }
    });
  }

  /** The guid of the user at the other end. */
  private findColleague({ users = [] }: CommunicationRequest): string | undefined {
    const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
    const colleague = users.find(({ id }) => id !== currentUserGuid);
    if (colleague?.id) return colleague.id;
    return this.usersStore.byExtension.get(colleague?.extension ?? '')[0]?.userGuid;
  }
}
