import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ActiveContact } from './active-contact.model';
import type { CommunicationRequest } from './communication-request.model';

export type CommunicationsState = {
  activeContact: ActiveContact | null;
  /** Whether the history has been loaded completely, back to its oldest call or message. */
  isFull: boolean;
  /** The guids of calls and messages that should be loaded but haven't been yet. */
  wantedGuids: readonly string[];
  /** Whether a note is being changed or access is being checked, by request guid. */
  loadingByRequests: Record<string, { note?: boolean; access?: boolean }>;
  /** The calls and messages whose content the backend has refused to show, by request guid. */
  blockedRequests: Record<string, boolean>;
  /**
   * True once the user's rights have changed. From then on, the page checks with the backend
   * whether the user still has access before it downloads or deletes a recording.
   */
  accessChecksRequired: boolean;
};

/** Contains only the calls and messages with the open client or colleague. */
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
