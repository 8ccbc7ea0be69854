/*
 * Sends a user's new main status to the backend with a PUT request. Callers depend on the abstract
 * class, which also serves as the injection token, so another implementation can replace the HTTP
 * one.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import type { ActiveStatus } from './main-status.model';

export abstract class ActiveStatusesApiService {
  /** Returns the user's new status, or null if an event will contain it instead. */
  abstract updateMain(userGuid: string, statusId: string): Promise<ActiveStatus | null>;
}

@Service({ autoProvided: false })
export class HttpActiveStatusesApiService
  extends RestApiService
  implements ActiveStatusesApiService
{
  protected readonly serviceLogName = 'ActiveStatusesApiService';

  async updateMain(userGuid: string, statusId: string): Promise<ActiveStatus | null> {
    const body = { status: statusId };
    const statusOrText = await this.send<ActiveStatus | string | null>(
      'updateMain',
      'PUT',
      ['userStatusesUrl', 'main', userGuid],
      { body },
    );
    // `typeof null` is also "object", so null passes through unchanged. A text answer contains no
    // status and becomes null.
    return typeof statusOrText === 'object' ? statusOrText : null;
  }
}
