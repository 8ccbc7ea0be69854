import { booleanAttribute, Component, inject, input, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SingleRun } from '@core/utils/task-queues.model';
import { createAccessOptions } from '@data/business-numbers/access-editor/create-access-options';
import {
  fromBusinessNumber,
  listTicked,
} from '@data/business-numbers/access-editor/number-access.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';
import { BatchNumbersService } from './batch-numbers.service';
import { NumbersDropdownComponent } from './numbers-dropdown.component';

/** The button "Assign BN", whose menu assigns business numbers to the selected members. */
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
  private readonly dropdown = viewChild.required(NumbersDropdownComponent);

  protected readonly sending = new SingleRun();
  /** A new object each time the menu opens, so that the choices in the menu are reset. */
  protected readonly menuOpening = signal<unknown>(null);
  protected readonly options = createAccessOptions(
    toSignal(inject(BusinessNumbersQuery).withLoading.selectBusinessNumbers()),
    this.menuOpening,
    (numbers) => numbers.map((number) => fromBusinessNumber(number, false, false)),
  );

  /** `all` also assigns numbers that the company gets in the future. */
  protected async apply(all: boolean): Promise<void> {
    const ticked = listTicked(this.options() ?? []);
    const numbers = all ? { all, calls: [], messages: [] } : { all, ...ticked };
    await this.sending.run(async () => {
      if (await this.batchNumbersService.changeNumbers(numbers, 'assign'))
        this.dropdown().closeMenu();
    });
  }
}
