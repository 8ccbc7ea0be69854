import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ActiveContact } from './active-contact.model';
import type { CommunicationRequest } from './communication-request.model';

export type CommunicationsState = {
  activeContact: ActiveContact | null;
  /** There are no older requests than those that are loaded. */
  isFull: boolean;
  /** By request guid, like the next one: what runs for that request. */
  loadingByRequests: Record<string, { note?: boolean; access?: boolean }>;
  /** The user may not hear or see what belongs to the request. */
  blockedRequests: Record<string, boolean>;
  /** Set once the user's rights have changed; until then everything loaded may be opened. */
  accessChecksRequired: boolean;
};

/** The calls and messages with the one contact or colleague whose history is open. */
@Service()
export class CommunicationsStore extends BaseEntityStore<
  CommunicationRequest,
  CommunicationsState
> {
  constructor() {
    super(
      {
        loading: false,
        activeContact: null,
        isFull: false,
        loadingByRequests: {},
        blockedRequests: {},
        accessChecksRequired: false,
      },
      { name: 'communications', idKey: 'requestGuid' },
    );
  }
}
