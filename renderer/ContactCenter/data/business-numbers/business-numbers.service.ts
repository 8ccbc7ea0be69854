/*
 * Handles the user's actions on business numbers: choosing the number for messages, remembering
 * the last one called from and reloading. The choices go to local storage, while the loaded
 * numbers live in `BusinessNumbersStore`.
 */
import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import type { LoadOptions } from '@core/store/run-load';
import type { BusinessNumber } from './business-number.model';
import { BusinessNumbersStore, COMMUNICATION_NUMBER_KEY } from './business-numbers.store';

export const LAST_USED_NUMBER_KEY = 'business-number-last-used';

@Service()
export class BusinessNumbersService {
  private readonly businessNumbersStore = inject(BusinessNumbersStore);
  private readonly localStorage = inject(WINDOW).localStorage;

  setCommunicationNumber(communicationNumber: BusinessNumber): void {
    // Storage keeps only the phone number, whereas the store receives the whole object.
    this.localStorage.setItem(COMMUNICATION_NUMBER_KEY, communicationNumber.number);
    this.businessNumbersStore.update({ communicationNumber });
  }

  /** Unlike other reloads, shows no loading indicator by default. */
  reload({ skipLoadingIndication = true }: LoadOptions = {}): Promise<boolean> {
    return this.businessNumbersStore.load({ skipLoadingIndication });
  }

  /**
   * Writes to storage alone. `lastUsedNumber$` reads the key when the numbers emit, so saving
   * doesn't trigger it.
   */
  saveLastUsed(number: string): void {
    this.localStorage.setItem(LAST_USED_NUMBER_KEY, number);
  }
}
