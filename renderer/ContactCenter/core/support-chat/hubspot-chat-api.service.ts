/*
 * Requests the identification for the support chat through the inherited `send`.
 * `HubspotChatSettings` calls it when storage yields no identification, and handles a failure by
 * returning null.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import { singleFlight } from '@core/utils/async-utils.model';
import type { HubspotChatIdentification } from './hubspot-chat.model';

@Service()
export class HubspotChatApiService extends RestApiService {
  protected readonly serviceLogName = 'HubspotChatApiService';

  @singleFlight()
  getHubspotChatSettings(): Promise<HubspotChatIdentification> {
    return this.send('getHubspotChatSettings', 'GET', ['getHubspotChatConfigUrl']);
  }
}
