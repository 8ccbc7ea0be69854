import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { BusinessNumberItemComponent } from '@data/business-numbers/business-number-item.component';
import { isDeletedNumber } from '@data/business-numbers/business-number-rules.model';
import { BusinessNumbersLookup } from './business-numbers-lookup';

/** Shows a number of the company, also one that has been deleted since. */
@Component({
  selector: 'app-business-number',
  imports: [BusinessNumberItemComponent],
  template: `
    @if (number(); as number) {
      <app-business-number-item
        [businessNumber]="number"
        [wide]="wide()"
        [fontSize]="wide() ? 'sm' : 'md'"
        [tooltip]="isDeleted() ? 'Former number deleted in the report period' : ''"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
})
export class BusinessNumberComponent {
  readonly businessNumber = input('');
  readonly wide = input(false, { transform: booleanAttribute });

  private readonly businessNumbersLookup = inject(BusinessNumbersLookup);

  protected readonly number = computed(() =>
    this.businessNumbersLookup.find(this.businessNumber()),
  );
  protected readonly isDeleted = computed(() => {
    const number = this.number();
    return !!number && isDeletedNumber(number);
  });
}
