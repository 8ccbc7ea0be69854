import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { BusinessNumberItemComponent } from '@data/business-numbers/business-number-item.component';
import { isDeletedNumber } from '@data/business-numbers/business-number-rules.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { BusinessNumbersLookup } from './business-numbers-lookup';
import { EmptyMarkComponent } from './empty-mark.component';

/** Shows one of the company's phone numbers, even if it was deleted. */
@Component({
  selector: 'app-business-number',
  imports: [BusinessNumberItemComponent, CutTextDirective, EmptyMarkComponent, PhonePipe],
  template: `
    @if (number(); as number) {
      <app-business-number-item
        [businessNumber]="number"
        [wide]="wide()"
        [fontSize]="wide() ? 'sm' : 'md'"
        [tooltip]="isDeleted() ? 'Former number deleted in the report period' : ''"
      />
    } @else if (showsUnknown()) {
      @if (businessNumber()) {
        <span appCutText>{{ businessNumber() | phone }}</span>
      } @else {
        <app-empty-mark />
      }
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    span {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class BusinessNumberComponent {
  readonly businessNumber = input('');
  readonly wide = input(false, { transform: booleanAttribute });
  /**
   * Whether to show numbers that never belonged to the company, and a dash if there is no number.
   * By default, the cell is empty in both cases.
   */
  readonly showsUnknown = input(false, { transform: booleanAttribute });

  private readonly businessNumbersLookup = inject(BusinessNumbersLookup);

  protected readonly number = computed(() =>
    this.businessNumbersLookup.find(this.businessNumber()),
  );
  protected readonly isDeleted = computed(() => {
    const number = this.number();
    return !!number && isDeletedNumber(number);
  });
}
