import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ActiveContact } from './active-contact.model';
import type { CommunicationRequest } from './communication-request.model';

export type CommunicationsState = {
  activeContact: ActiveContact | null;
  /** Whether the oldest request has been loaded. */
  isFull: boolean;
  /** The requests that were asked for by their guid and have not been answered. */
  wantedGuids: readonly string[];
  /** The running operations, by request guid. */
  loadingByRequests: Record<string, { note?: boolean; access?: boolean }>;
  /** By request guid: whether the user may not open the content. */
  blockedRequests: Record<string, boolean>;
  /** Whether the rights have changed. Until then, the user may open all loaded requests. */
  accessChecksRequired: boolean;
};

/** The calls and messages of the open history. */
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
