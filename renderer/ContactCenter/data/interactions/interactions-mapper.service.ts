/*
 * Connects the pure mapping functions to the services that know the user's profile, access rights,
 * campaign modes and drafts. `context` gathers these lookups, and the mapping methods pass it on
 * together with the backend's data. Lists leave out records that can't be mapped, whereas a failed
 * mapping of a created contact throws to the caller.
 */
import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { RequestsControlService } from '../access/requests-control.service';
import { AbandonedCallsActualizer } from './abandoned-calls.actualizer';
import type { ContactApiModel, ContactOperationAnswer, ContactsAnswer } from './contacts-api.model';
import { InteractionDraftStorage } from './interaction-draft.storage';
import type { Interaction } from './interaction.model';
import {
  type InteractionsMapperContext,
  mapContacts,
  mapFromCreateContact,
} from './interactions-mapper.model';

/** Converts clients and colleagues from the backend's format to `Interaction` objects. */
@Service()
export class InteractionsMapperService {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly requestsControlService = inject(RequestsControlService);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);
  private readonly abandonedCallsActualizer = inject(AbandonedCallsActualizer);

  /**
   * Builds a new object on each access, so `currentUserGuid` is as recent as that access, and
   * undefined while there is no profile. The functions look up their values only when the mapper
   * calls them.
   */
  get context(): InteractionsMapperContext {
    return {
      currentUserGuid: this.configStateQuery.getValue().profile?.userGuid,
      hasRequestAccess: (scopes) => this.requestsControlService.hasRequestAccess(scopes),
      findCampaignMode: (id) => this.abandonedCallsActualizer.findCampaignMode(id),
      readDraft: (id) => this.interactionDraftStorage.getDraft(id),
    };
  }

  mapFromApi(answer: ContactsAnswer): Interaction[] {
    return this.mapContacts(answer.data?.contacts);
  }

  mapContacts(records: readonly ContactApiModel[] = []): Interaction[] {
    // Reads `context` once, so the whole list is mapped for the same user.
    return mapContacts(records, this.context);
  }

  mapFromCreateContact(answer: ContactOperationAnswer): Interaction {
    return mapFromCreateContact(answer, this.context);
  }
}
