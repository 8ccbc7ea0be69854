import { Service } from '@angular/core';
import { HttpListFilesApiService, ListFilesApiService } from '../list-files/list-files-api.service';
import type { TdncList } from './tdnc-list.model';

export abstract class TdncApiService extends ListFilesApiService<TdncList> {
  /** Prevents this campaign from calling the number. Other campaigns can still call the number. */
  abstract addNumberToTdnc(campaignId: string, number: string): Promise<void>;
}

@Service({ autoProvided: false })
export class HttpTdncApiService
  extends HttpListFilesApiService<TdncList>
  implements TdncApiService
{
  protected readonly serviceLogName = 'TdncApiService';
  protected readonly endpoint = 'tenantDncListsApiUrl';

  async addNumberToTdnc(campaignId: string, number: string): Promise<void> {
    await this.send(
      'addNumberToTdnc',
      'PUT',
      ['getCampaignsApiUrl', 'campaigns', campaignId, 'dnc', 'items'],
      {
        body: JSON.stringify(number.replace('+', '')),
        headers: { 'Content-Type': 'application/json' },
        keepalive: true, // The browser completes the request even if the agent closes the page
      },
    );
  }
}
