import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { BusinessNumberItemComponent } from '@data/business-numbers/business-number-item.component';
import { isDeletedNumber } from '@data/business-numbers/business-number-rules.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { BusinessNumbersLookup } from './business-numbers-lookup';
import { EmptyMarkComponent } from './empty-mark.component';

/** Shows a number of the company, also one that has been deleted since. */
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
    } @else if (keepsUnknown()) {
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
  /** Also names a number that the company never had, and marks calls without one. */
  readonly keepsUnknown = input(false, { transform: booleanAttribute });

  private readonly businessNumbersLookup = inject(BusinessNumbersLookup);

  protected readonly number = computed(() =>
    this.businessNumbersLookup.find(this.businessNumber()),
  );
  protected readonly isDeleted = computed(() => {
    const number = this.number();
    return !!number && isDeletedNumber(number);
  });
}
