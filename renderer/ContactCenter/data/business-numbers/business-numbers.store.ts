/*
 * Holds the business numbers together with the deleted ones and the one number that messages are
 * sent from. A load fetches both lists in a single request, stores the current numbers, then the
 * deleted ones, and finally picks the sending number from what was just stored. The user's earlier
 * choice is read from local storage, and it counts only as long as that number can still send
 * messages.
 */
import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import { deepEqual } from '@core/utils/object-utils.model';
import { normalizePhone } from '@core/utils/phone-utils.model';
import type { BusinessNumber } from './business-number.model';
import { isSmsCapableNumber } from './business-number-rules.model';
import { BusinessNumbersApiService } from './business-numbers-api.service';

export type BusinessNumbersState = {
  /** The number that messages are sent from. */
  communicationNumber: BusinessNumber | null;
  /** Contains an entry for each deletion, so a number may occur more than once. */
  deletedNumbers: readonly BusinessNumber[];
};

export const COMMUNICATION_NUMBER_KEY = 'business-number-communication';

@Service()
export class BusinessNumbersStore extends BaseEntityStore<BusinessNumber, BusinessNumbersState> {
  private readonly businessNumbersApiService = inject(BusinessNumbersApiService);
  private readonly localStorage = inject(WINDOW).localStorage;
  /**
   * The key is the normalized number, whereas the entities themselves are identified by `number`
   * exactly as the backend sends it.
   */
  readonly byPhone = this.index(({ number }) => normalizePhone(number));

  constructor() {
    super(
      { communicationNumber: null, deletedNumbers: [] },
      { name: 'business-numbers', idKey: 'number' },
    );
  }

  load(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this,
      async () => {
        // A response without success or without data becomes a rejection with the backend's
        // message, so the step that writes to the store never receives an incomplete result.
        const { isSuccess, data, message } = await this.businessNumbersApiService.getAll();
        if (isSuccess && data) return data;
        throw new Error(message);
      },
      ({ phoneNumbers, deletedPhoneNumbers }) => {
        this.setIfChanged(phoneNumbers);
        // The response brings a new array on each load, so the contents are compared. Otherwise
        // the state would change even when the deleted numbers are the same.
        const isSame = deepEqual(this.getValue().deletedNumbers, deletedPhoneNumbers);
        if (!isSame) this.update({ deletedNumbers: deletedPhoneNumbers });
        // Must come after `setIfChanged`, because it selects from the stored entities. It also
        // runs when the numbers are unchanged, which applies a choice that was saved in the
        // meantime.
        this.initCommunicationNumber(this.getAll());
      },
      options,
    );
  }

  /**
   * Selects the number for sending messages: the one that the user last chose if it can still send
   * messages, otherwise the first that can.
   */
  initCommunicationNumber(numbers: readonly BusinessNumber[]): void {
    const candidates = numbers.filter((number) => isSmsCapableNumber(number));
    // Returns before the stored choice can be removed. If a later load brings that number back, it
    // is selected again.
    if (!candidates.length) return this.update({ communicationNumber: null });
    const storedNumber = this.localStorage.getItem(COMMUNICATION_NUMBER_KEY);
    const communicationNumber = candidates.find(({ number }) => number === storedNumber);
    // With candidates A and B and a stored C, C is forgotten and A is selected. A is not written
    // to local storage, so it remains a default and not a choice of the user.
    if (!communicationNumber) this.localStorage.removeItem(COMMUNICATION_NUMBER_KEY);
    this.update({ communicationNumber: communicationNumber ?? candidates[0] });
  }
}
