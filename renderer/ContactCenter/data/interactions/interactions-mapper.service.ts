import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { toLoggedError } from '@core/http/logged-error.model';
import { mapAsync } from '@core/utils/array-utils.model';
import { firstValueFrom } from 'rxjs';
import { RequestsControlService } from '../access/requests-control.service';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import type { CampaignMode } from '../campaigns/campaign.model';
import type { ContactApiModel, ContactOperationAnswer, ContactsAnswer } from './contacts-api.model';
import { InteractionDraftStorage } from './interaction-draft.storage';
import type { RequestEventRecord } from '@core/realtime/interaction-event.model';
import type { Interaction } from './interaction.model';
import {
  type InteractionsMapperContext,
  mapContacts,
  mapFromCreateContact,
} from './interactions-mapper.model';
import { needsCampaign } from './last-request.model';

/** Gives the rules of the mapper what they ask of the user, the rights and the campaigns. */
@Service()
export class InteractionsMapperService {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly requestsControlService = inject(RequestsControlService);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly interactionDraftStorage = inject(InteractionDraftStorage);

  mapFromApi(answer: ContactsAnswer): Promise<Interaction[]> {
    return this.mapContacts(answer.data?.contacts);
  }

  async mapContacts(records: readonly ContactApiModel[] = []): Promise<Interaction[]> {
    return mapContacts(
      records,
      await this.prepare(records.map((record) => record.actualInteraction)),
    );
  }

  async mapFromCreateContact(answer: ContactOperationAnswer): Promise<Interaction> {
    const [created] = answer.data?.createdContacts ?? [];
    return mapFromCreateContact(answer, await this.prepare([created?.actualInteraction]));
  }

  /** All waiting is done here, so that an event is mapped onto the entry as it then is. */
  async prepare(
    requests: readonly (RequestEventRecord | undefined)[],
  ): Promise<InteractionsMapperContext> {
    const modes = await this.loadCampaignModes(requests);
    return {
      currentUserGuid: this.configStateQuery.getValue().profile?.userGuid,
      hasRequestAccess: (scopes) => this.requestsControlService.hasRequestAccess(scopes),
      findCampaignMode: (campaignId) => modes.get(campaignId),
      readDraft: (id) => this.interactionDraftStorage.getDraft(id),
    };
  }

  private async loadCampaignModes(
    requests: readonly (RequestEventRecord | undefined)[],
  ): Promise<Map<string, CampaignMode | undefined>> {
    const ids = requests.flatMap((request) =>
      request?.campaignId && needsCampaign(request) ? request.campaignId : [],
    );
    const loadMode = async (id: string) => [id, await this.loadCampaignMode(id)] as const;
    return new Map(await mapAsync([...new Set(ids)], loadMode));
  }

  private async loadCampaignMode(id: string): Promise<CampaignMode | undefined> {
    const campaign$ = this.campaignsQuery.selectEntity(id, { preventReload: true });
    try {
      return (await firstValueFrom(campaign$))?.mode;
    } catch (error) {
      // The call then counts as one without a campaign.
      console.error('[InteractionsMapperService.loadCampaignMode]:', id, toLoggedError(error));
      return undefined;
    }
  }
}
