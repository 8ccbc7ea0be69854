/*
 * Puts a small value accessor into a real reactive form and checks which of its values reach the
 * form control. A button stands for the user, and `setValue` stands for the form.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, NG_VALUE_ACCESSOR, ReactiveFormsModule } from '@angular/forms';
import { BaseValueAccessor } from './base-value-accessor';

@Component({
  selector: 'app-days',
  template: `<button (click)="_setValue([2, 3])">Choose</button>`,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: DaysComponent, multi: true }],
})
class DaysComponent extends BaseValueAccessor<number[]> {}

@Component({
  imports: [ReactiveFormsModule, DaysComponent],
  template: `<app-days [formControl]="days" />`,
})
class FormComponent {
  readonly days = new FormControl([1]);
}

it("reports the user's changes to the form, but not the values that the form has set", () => {
  const fixture = TestBed.createComponent(FormComponent);
  fixture.detectChanges();
  const { days } = fixture.componentInstance;
  const choose = () => fixture.nativeElement.querySelector('button').click();

  // The form has already set [2, 3], so choosing the same list is no change and the control stays
  // untouched.
  days.setValue([2, 3]);
  choose();
  expect(days.touched).toBe(false);

  days.setValue([1]);
  const changes: unknown[] = [];
  days.valueChanges.subscribe((value) => changes.push(value));
  choose();
  choose();
  // The first click differs from [1] and is reported. The second has the same JSON as the first
  // and is dropped.
  expect(changes).toEqual([[2, 3]]);
  expect(days.touched).toBe(true);
});
