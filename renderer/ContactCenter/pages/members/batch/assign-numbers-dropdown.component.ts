/*
 * Connects a dropdown of business numbers to the batch change for the selected members. Opening
 * the menu renews the options, and applying them sends the ticked numbers through
 * `BatchNumbersService`, which looks up the members itself. While a change is being sent or the
 * options aren't available yet, the dropdown shows its loading state.
 */
import { booleanAttribute, Component, inject, input, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SingleRun } from '@core/utils/task-queues.model';
import { createAccessOptions } from '@data/business-numbers/access-editor/create-access-options';
import {
  createUntickedOption,
  listTicked,
} from '@data/business-numbers/access-editor/number-access.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';
import { BatchNumbersService } from './batch-numbers.service';
import { NumbersDropdownComponent } from './numbers-dropdown.component';

/** The "Assign BN" button. Its menu assigns business numbers to the selected members. */
@Component({
  selector: 'app-assign-numbers-dropdown',
  imports: [IconPlusComponent, NumbersDropdownComponent],
  template: `
    <app-numbers-dropdown
      withNewNumbers
      buttonTestId="assign-numbers"
      [disabled]="disabled()"
      [tooltip]="tooltipText() || 'Assign business numbers'"
      [options]="options()"
      [state]="sending.isRunning() || !options() ? 'loading' : 'default'"
      (opened)="menuOpening.set({})"
      (applied)="apply($event)"
    >
      <app-icon-plus class="icon--16px" />
      Assign BN
    </app-numbers-dropdown>
  `,
})
export class AssignNumbersDropdownComponent {
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly tooltipText = input('');

  private readonly batchNumbersService = inject(BatchNumbersService);
  /**
   * Can be read only once the view exists. `apply` meets this condition because it is called from
   * an event of that same dropdown.
   */
  private readonly dropdown = viewChild.required(NumbersDropdownComponent);

  protected readonly sending = new SingleRun();
  /** Changes each time the menu opens, to reset the selected numbers. */
  protected readonly menuOpening = signal<unknown>(null);
  /**
   * Each opening stores a new `{}` in `menuOpening`. No two such objects are equal, so the signal
   * notifies its readers every time, which setting a constant such as `true` wouldn't do.
   */
  protected readonly options = createAccessOptions(
    toSignal(inject(BusinessNumbersQuery).withLoading.selectBusinessNumbers()),
    this.menuOpening,
    (numbers) => numbers.map(createUntickedOption),
  );

  /**
   * Assigns the ticked numbers to the selected members. With `all`, assigns every number, including
   * those that the company adds later.
   */
  protected async apply(all: boolean): Promise<void> {
    // With `all`, both lists stay empty and the flag alone stands for every number, so ticks are
    // ignored. Otherwise the lists come from the ticked options, or from an empty array if the
    // options are still undefined.
    const numbers = all
      ? { all: true, calls: [], messages: [] }
      : { all: false, ...listTicked(this.options() ?? []) };
    // Runs through `sending`, so that the template can show the loading state until the request
    // has been answered.
    await this.sending.run(async () => {
      const areAssigned = await this.batchNumbersService.changeNumbers(numbers, 'assign');
      // After a failure the menu stays open. `menuOpening` doesn't change then, so it doesn't
      // reset the ticks and the user can try again.
      if (areAssigned) this.dropdown().closeMenu();
    });
  }
}
