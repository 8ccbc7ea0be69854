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
  fromBusinessNumber,
  listTicked,
} from '@data/business-numbers/access-editor/number-access.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import type { NumbersAssignment } from '@data/user-details/user-details.model';

const noNumbers: NumbersAssignment = { all: false, calls: [], messages: [] };

/** The business numbers of a member, as a control of the page's form. */
@Component({
  selector: 'app-permissions-editor-form',
  imports: [AccessEditorComponent],
  template: `
    <app-access-editor
      viewType="form"
      showSelectAllToggle
      [state]="options() ? (hasAnyNumber() ? 'default' : 'no-access') : 'loading'"
      [options]="options()"
      [selectAllInitial]="!!written()?.all"
      [blockSelectAll]="!hasAllNumbers"
      [locked]="locked()"
      (selection)="change({ all: value().all })"
      (selectAll)="change({ all: $event })"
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
  /** Set while the numbers of the chosen role can't be changed. */
  readonly locked = input(false, { transform: booleanAttribute });

  private readonly userAccessControlService = inject(UserAccessControlService);
  protected readonly hasAllNumbers = this.userAccessControlService.hasAllNumbersAssigned();
  protected readonly hasAnyNumber = toSignal(this.userAccessControlService.hasAnyNumberAssigned(), {
    initialValue: true,
  });
  private readonly numbers = toSignal(
    inject(BusinessNumbersQuery).withLoading.selectBusinessNumbers(),
  );

  protected readonly written = signal<NumbersAssignment | null>(null);
  protected readonly value = linkedSignal(() => this.written() ?? noNumbers);
  protected readonly options = createAccessOptions(this.numbers, this.written, (numbers) =>
    this.createOptions(numbers),
  );

  private report: (value: NumbersAssignment) => void = () => undefined;
  private reportTouched: () => void = () => undefined;

  writeValue(value: NumbersAssignment | null): void {
    this.written.set(value);
  }

  registerOnChange(report: (value: NumbersAssignment) => void): void {
    this.report = report;
  }

  registerOnTouched(reportTouched: () => void): void {
    this.reportTouched = reportTouched;
  }

  /** The ticks count even while new numbers come by themselves, since that may be switched off. */
  protected change({ all }: { all: boolean }): void {
    this.value.set({ all, ...listTicked(this.options() ?? []) });
    this.report(this.value());
    this.reportTouched();
  }

  private createOptions(numbers: readonly BusinessNumber[]): AccessOptions {
    const { all, calls, messages } = untracked(this.value);
    if (all || !this.written()) {
      return numbers.map((number) => fromBusinessNumber(number, true, true));
    }
    const [withCalls, withMessages] = [new Set(calls), new Set(messages)];
    return numbers
      .map((number) => ({
        number,
        mayCall: withCalls.has(number.number),
        mayWrite: withMessages.has(number.number),
      }))
      .filter(
        ({ number, mayCall, mayWrite }) =>
          mayCall || mayWrite || this.userAccessControlService.hasAnyAccessToNumber(number),
      )
      .map(({ number, mayCall, mayWrite }) => fromBusinessNumber(number, mayCall, mayWrite));
  }
}
