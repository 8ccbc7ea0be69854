/*
 * Tests the directive in a reactive form with real key presses, so the browser itself edits the
 * text and moves the caret before the mask runs. The second test sets values from the form and
 * switches the validation off.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { PhoneNumberInputDirective } from './phone-number-input.directive';

@Component({
  imports: [ReactiveFormsModule, PhoneNumberInputDirective],
  template: `<input
    appPhoneNumberInput
    [formControl]="phone"
    [omitValidation]="omitValidation()"
  />`,
})
class PhoneFormComponent {
  readonly phone = new FormControl('');
  readonly omitValidation = signal(false);
}

function createForm() {
  const fixture = TestBed.createComponent(PhoneFormComponent);
  fixture.detectChanges();
  const input: HTMLInputElement = fixture.nativeElement.querySelector('input');
  // The key presses go to the focused element.
  input.focus();
  return { fixture, input, phone: fixture.componentInstance.phone };
}

it('formats a number while it is typed, also when it is edited in the middle', async () => {
  const { input, phone } = createForm();
  await userEvent.keyboard('5550100000');
  expect(phone.value).toBe('+1 555 010 0000');
  expect(input.selectionStart).toBe(15);

  input.setSelectionRange(6, 6); // After the first 555.
  // The first Delete only moves the caret over the blank, and the second removes the 0, which
  // gives "+1 555 100 000". Typing 2 gives "+1 555 210 0000", and the arrow moves the caret behind
  // the 1, where the 3 is inserted.
  await userEvent.keyboard('{Delete}{Delete}2{ArrowRight}3');
  expect(input.value).toBe('+1 555 213 00000');
  await userEvent.keyboard('{Backspace}{Backspace}{Backspace}');
  expect(phone.value).toBe('+1 555 000 00');
});

it('formats and validates a value that the form sets', async () => {
  const { fixture, input, phone } = createForm();
  phone.setValue('15550100000');
  expect([input.value, phone.value]).toEqual(['+1 555 010 0000', '+1 555 010 0000']);

  phone.setValue('5550');
  expect(phone.errors).toEqual({ phone: true });
  fixture.componentInstance.omitValidation.set(true);
  // The changed input makes the directive ask the form to validate again, although the value is
  // still "5550".
  fixture.detectChanges();
  expect(phone.errors).toBeNull();
});
