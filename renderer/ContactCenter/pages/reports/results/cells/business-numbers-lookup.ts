import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { normalizePhone } from '@core/utils/phone-utils.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { map } from 'rxjs';

/** Finds a number of the company for all cells, also one that has been deleted since. */
@Service()
export class BusinessNumbersLookup {
  private readonly byPhone = toSignal(
    inject(BusinessNumbersQuery).all$.pipe(
      map((numbers) => new Map(numbers.map((entry) => [normalizePhone(entry.number), entry]))),
    ),
  );

  /** Returns undefined while the numbers load, too. */
  find(phone: string): BusinessNumber | undefined {
    return this.byPhone()?.get(normalizePhone(phone));
  }
}
