import { inject, Service } from '@angular/core';
import { CommunicationsApiService } from './communications-api.service';

@Service()
export class CommunicationsController {
  private readonly communicationsApiService = inject(CommunicationsApiService);

  /** Returns whether the history contains a call or message with any of the numbers. */
  checkPhoneHistory(numbers: string | readonly string[]): Promise<boolean> {
    return this.communicationsApiService.checkIfRequestsExist(numbers);
  }
}
