import { inject, Service } from '@angular/core';
import { CommunicationsApiService } from './communications-api.service';

@Service()
export class CommunicationsController {
  private readonly communicationsApiService = inject(CommunicationsApiService);

  /** Whether there was ever a call or message with one of the numbers. */
  checkPhoneHistory(numbers: string | readonly string[]): Promise<boolean> {
    return this.communicationsApiService.checkIfRequestsExist(numbers);
  }
}
