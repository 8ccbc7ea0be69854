import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { normalizePhone } from '@core/utils/phone-utils.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { map } from 'rxjs';

/** Looks up the company's phone numbers, including deleted ones, for all cells of a report. */
@Service()
export class BusinessNumbersLookup {
  private readonly byPhone = toSignal(
    inject(BusinessNumbersQuery).all$.pipe(
      map((numbers) => new Map(numbers.map((entry) => [normalizePhone(entry.number), entry]))),
    ),
  );

  /** Returns undefined if the company never had this number, or while the numbers are loading. */
  find(phone: string): BusinessNumber | undefined {
    return this.byPhone()?.get(normalizePhone(phone));
  }
}
