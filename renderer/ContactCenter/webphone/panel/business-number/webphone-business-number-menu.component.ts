/*
 * Turns the business numbers into entries for the generic choice list, and turns the chosen entry
 * back into a business number. A choice goes to the controller first and is then emitted to the
 * parent.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { formatPhone } from '@core/utils/phone-utils.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { WebphoneBusinessNumbersController } from '../../controllers/webphone-business-numbers.controller';
import { WebphoneChoiceListComponent } from '../choice-list/webphone-choice-list.component';

type NumberEntry = Pick<BusinessNumber, 'number' | 'label'>;

/** Menu for choosing the business number for outgoing calls. */
@Component({
  selector: 'app-webphone-business-number-menu',
  imports: [WebphoneChoiceListComponent],
  template: `
    <app-webphone-choice-list
      [choices]="choices()"
      [chosenId]="activeBusinessNumber()"
      (chosen)="select($event)"
    />
  `,
})
export class WebphoneBusinessNumberMenuComponent {
  private readonly webphoneBusinessNumbersController = inject(WebphoneBusinessNumbersController);
  /**
   * May be left unset, in which case no entry is marked as chosen.
   */
  readonly activeBusinessNumber = input<string>();
  readonly businessNumbers = input.required<readonly NumberEntry[]>();
  readonly businessNumberSelected = output<NumberEntry>();

  /**
   * The raw number serves as the id, so `activeBusinessNumber` can be matched against it and
   * `select` gets it back unformatted. Only `detail` is formatted for display.
   */
  protected readonly choices = computed(() =>
    this.businessNumbers().map(({ number, label }) => ({
      id: number,
      title: label,
      detail: formatPhone(number),
    })),
  );

  protected select(number: string): void {
    const entry = this.businessNumbers().find((candidate) => candidate.number === number);
    // A number that is no longer in the input list is ignored: nothing is changed or emitted.
    if (!entry) return;
    this.webphoneBusinessNumbersController.changeBusinessNumber(number);
    this.businessNumberSelected.emit(entry);
  }
}
