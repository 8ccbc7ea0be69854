import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ActiveContact } from './active-contact.model';
import type { CommunicationRequest } from './communication-request.model';

export type CommunicationsState = {
  activeContact: ActiveContact | null;
  /** Whether the oldest request has been loaded. */
  isFull: boolean;
  /** The guids that were requested but haven't loaded yet. */
  wantedGuids: readonly string[];
  /** The operations in progress, by request guid. */
  loadingByRequests: Record<string, { note?: boolean; access?: boolean }>;
  /** The requests whose content the user may not open, by request guid. */
  blockedRequests: Record<string, boolean>;
  /**
   * Set when the user's rights have changed. From then on, access is checked before a request's
   * content is opened.
   */
  accessChecksRequired: boolean;
};

/** Contains only the calls and messages of the open history. */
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
        wantedGuids: [],
        loadingByRequests: {},
        blockedRequests: {},
        accessChecksRequired: false,
      },
      { name: 'communications', idKey: 'requestGuid' },
    );
  }
}
