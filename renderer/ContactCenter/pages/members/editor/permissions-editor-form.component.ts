/*
 * Connects the access editor to Angular forms. What the form writes lands in `writtenValue`, and
 * both `value` and the editor's `options` start from it. Ticks travel the other way: the editor's
 * events call `reportChoices`, which collects the ticked numbers from `options`, stores them in
 * `value` and hands them to the form. The form's value therefore contains nothing that `options`
 * leaves out.
 */
import {
  booleanAttribute,
  Component,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { AccessEditorComponent } from '@data/business-numbers/access-editor/access-editor.component';
import {
  type AccessOptions,
  createAccessOptions,
} from '@data/business-numbers/access-editor/create-access-options';
import {
  type BusinessNumberAccessOption,
  createTickedOption,
  fromBusinessNumber,
  listTicked,
} from '@data/business-numbers/access-editor/number-access.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import type { NumbersAssignment } from '@data/user-details/user-details.model';

const noNumbers: NumbersAssignment = { all: false, calls: [], messages: [] };

/** A form control for the business numbers that a member may use. */
@Component({
  selector: 'app-permissions-editor-form',
  imports: [AccessEditorComponent],
  template: `
    <app-access-editor
      viewType="form"
      showSelectAllToggle
      [state]="options() ? (hasAnyNumber() ? 'default' : 'no-access') : 'loading'"
      [options]="options()"
      [selectAllInitial]="!!writtenValue()?.all"
      [blockSelectAll]="!hasAllNumbers"
      [locked]="locked()"
      (selection)="reportChoices({ all: value().all })"
      (selectAll)="reportChoices({ all: $event })"
    />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: PermissionsEditorFormComponent, multi: true },
  ],
})
export class PermissionsEditorFormComponent implements ControlValueAccessor {
  /** Whether the chosen role prevents the user from changing the numbers. */
  readonly locked = input(false, { transform: booleanAttribute });

  private readonly userAccessControlService = inject(UserAccessControlService);
  /** Whether the signed-in user has access to all business numbers. */
  protected readonly hasAllNumbers = this.userAccessControlService.hasAllNumbersAssigned();
  /**
   * Starts as true so that the "no-access" state can't flash up before the first answer arrives.
   */
  protected readonly hasAnyNumber = toSignal(this.userAccessControlService.hasAnyNumberAssigned(), {
    initialValue: true,
  });
  private readonly numbers = toSignal(
    inject(BusinessNumbersQuery).withLoading.selectBusinessNumbers(),
  );

  protected readonly writtenValue = signal<NumbersAssignment | null>(null);
  /**
   * Follows `writtenValue`, but `reportChoices` can overwrite it. The next different written value
   * replaces the user's edits.
   */
  protected readonly value = linkedSignal(() => this.writtenValue() ?? noNumbers);
  protected readonly options = createAccessOptions(this.numbers, this.writtenValue, (numbers) =>
    this.createOptions(numbers),
  );

  private report: (value: NumbersAssignment) => void = () => undefined;
  private reportTouched: () => void = () => undefined;

  writeValue(value: NumbersAssignment | null): void {
    this.writtenValue.set(value);
  }

  registerOnChange(report: (value: NumbersAssignment) => void): void {
    this.report = report;
  }

  registerOnTouched(reportTouched: () => void): void {
    this.reportTouched = reportTouched;
  }

  /**
   * Passes the ticked numbers to the form. `all` says whether the member also gets numbers that the
   * company adds later.
   */
  protected reportChoices({ all }: { all: boolean }): void {
    // Ticking a single number passes the current `all` back in, so only the "select all" toggle
    // changes that flag.
    this.value.set({ all, ...listTicked(this.options() ?? []) });
    this.report(this.value());
    this.reportTouched();
  }

  private createOptions(numbers: readonly BusinessNumber[]): AccessOptions {
    // Reads `value` untracked, so that a tick, which sets `value`, is no reason to build the
    // options again. When they are rebuilt for another reason, the user's latest ticks are used
    // instead of the written ones.
    const { all: mayMemberUseAll, calls, messages } = untracked(this.value);
    // A null written value ticks everything, although `value` then holds `noNumbers`.
    const areAllTicked = mayMemberUseAll || !this.writtenValue();
    if (areAllTicked) return numbers.map(createTickedOption);
    const [callNumbers, messageNumbers] = [new Set(calls), new Set(messages)];
    const options: BusinessNumberAccessOption[] = [];
    for (const businessNumber of numbers) {
      const mayCall = callNumbers.has(businessNumber.number);
      const mayWrite = messageNumbers.has(businessNumber.number);
      // Numbers that the member already has stay listed even if the signed-in user has no access
      // to them. Without this, the next report would silently drop them. With calls ['1', '2'] and
      // messages ['2'], number 1 is ticked for calls only, number 2 for both, and number 3 appears
      // unticked only if the signed-in user has access to it.
      const isOffered =
        mayCall || mayWrite || this.userAccessControlService.hasAnyAccessToNumber(businessNumber);
      if (isOffered) options.push(fromBusinessNumber(businessNumber, mayCall, mayWrite));
    }
    return options;
  }
}
