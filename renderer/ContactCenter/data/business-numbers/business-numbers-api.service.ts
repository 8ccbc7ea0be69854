/*
 * Loads the tenant's active and deleted numbers over HTTP and makes sure that each has a label.
 * `getAll` wraps the private `load` in retries, and the abstract class lets other code depend on
 * the request without knowing how it is sent.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import { singleFlight, withRetry } from '@core/utils/async-utils.model';
import type { BusinessNumber } from './business-number.model';

export type BusinessNumbersResponse = {
  isSuccess: boolean;
  message: string;
  /**
   * Can be missing, so callers have to check it before they read the numbers.
   */
  data?: { phoneNumbers: BusinessNumber[]; deletedPhoneNumbers: BusinessNumber[] };
};

export abstract class BusinessNumbersApiService {
  abstract getAll(): Promise<BusinessNumbersResponse>;
}

@Service({ autoProvided: false })
export class HttpBusinessNumbersApiService
  extends RestApiService
  implements BusinessNumbersApiService
{
  protected readonly serviceLogName = 'BusinessNumbersApiService';

  @singleFlight()
  getAll(): Promise<BusinessNumbersResponse> {
    // Takes a function rather than a promise, so that each attempt can send a new request. The
    // delay is three seconds.
    return withRetry(() => this.load(), { max: 3, delayInMs: 3000 });
  }

  private async load(): Promise<BusinessNumbersResponse> {
    const answer = await this.send<BusinessNumbersResponse>('getAll', 'GET', [
      'getBusinessNumbers',
    ]);
    // Passes an answer without data on as it is, with its `isSuccess` and `message`. Destructuring
    // the missing data would throw.
    if (!answer.data) return answer;
    const { phoneNumbers, deletedPhoneNumbers } = answer.data;
    const data = {
      phoneNumbers: phoneNumbers.map(withLabel),
      deletedPhoneNumbers: deletedPhoneNumbers.map(withLabel),
    };
    return { ...answer, data };
  }
}

function withLabel(number: BusinessNumber): BusinessNumber {
  // Handles a missing label as well as a blank one, although the type requires a string.
  if (number.label?.trim()) return number;
  console.error(`Business number ${number.number} does not have a label.`);
  return { ...number, label: 'Label' };
}
