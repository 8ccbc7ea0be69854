/*
 * Checks the duration field inside a form that stores bare seconds and writes each one back.
 * Reports reach the form after a short delay, so the tests wait for the stored value, while
 * numberTyped emits at once.
 */
import { Component, computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormsModule } from '@angular/forms';
import { type PeriodUnitValue, secondsPeriod } from '@core/utils/period.model';
import { userEvent } from 'vitest/browser';
import { PeriodUnitInputComponent } from './period-unit-input.component';

/** Stores only the seconds, so the field gets each reported value back as a new object. */
@Component({
  imports: [FormsModule, PeriodUnitInputComponent],
  template: `<app-period-unit-input
    maxUnit="seconds"
    [ngModel]="period()"
    (ngModelChange)="store($event)"
    (numberTyped)="typedNumbers.push($event)"
  />`,
})
class WrapUpTimeComponent {
  readonly seconds = signal(30);
  /**
   * Each change builds a new object, so the field can recognize its own value only by comparing
   * contents, not identity.
   */
  readonly period = computed(() => secondsPeriod(this.seconds()));
  readonly typedNumbers: (number | null)[] = [];
  /**
   * Runs inside the change callback, before Angular writes the stored value back to the field.
   */
  whenStored = (): void => {};

  protected store({ value }: PeriodUnitValue): void {
    this.seconds.set(value);
    this.whenStored();
  }
}

async function createWrapUpTime() {
  const fixture = TestBed.createComponent(WrapUpTimeComponent);
  await fixture.whenStable();
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  await vi.waitFor(() => expect(field.value).toBe('30'));
  return { wrapUpTime: fixture.componentInstance, field };
}

it('keeps a digit that is typed before the caller writes the reported number back', async () => {
  const { wrapUpTime, field } = await createWrapUpTime();
  // Types 45 at the moment 4 is reported. The write-back of 4 then equals the last reported value
  // and is skipped, otherwise it would erase the 5.
  wrapUpTime.whenStored = () => {
    if (wrapUpTime.seconds() !== 4) return;
    wrapUpTime.whenStored = () => {};
    field.value = '45';
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  };
  await userEvent.fill(field, '4');
  await vi.waitFor(() => expect(wrapUpTime.seconds()).toBe(45));
  expect(field.value).toBe('45');

  // 20 differs from the last reported 45, so it counts as an outside change and is shown.
  wrapUpTime.seconds.set(20);
  await vi.waitFor(() => expect(field.value).toBe('20'));
});

it('emits a typed number above the limit, but does not report it to the form', async () => {
  const { wrapUpTime, field } = await createWrapUpTime();
  const stored: number[] = [];
  wrapUpTime.whenStored = () => stored.push(wrapUpTime.seconds());
  await userEvent.fill(field, '75');
  expect(wrapUpTime.typedNumbers).toEqual([75]);
  field.blur();
  // Blur corrects 75 to 59 and reports it immediately. The delayed report may store 59 again, so
  // the test doesn't count entries.
  await vi.waitFor(() => expect(stored).toContain(59));
  expect(stored).not.toContain(75);
});
