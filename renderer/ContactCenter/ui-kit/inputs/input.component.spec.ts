/*
 * Tests the labelled field and the password field in a browser, each inside a small parent
 * component. The login parent passes errors in through signals and collects saved texts and
 * editing states in arrays, while the password parent uses a form control. Tests wait for
 * rendering before they read the page, except where the last one checks what happens before it.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { InputComponent } from './input.component';
import { PasswordInputComponent } from './password-input.component';

@Component({
  imports: [InputComponent],
  template: `<app-input
    label="E-mail"
    bottomInfo="Used to log in"
    type="email"
    [edit]="edit()"
    [hasError]="hasError()"
    [errorText]="errorText()"
    (save)="saved.push($event)"
    (editStateChanged)="edits.push($event)"
  />`,
})
class LoginComponent {
  readonly edit = signal(true);
  readonly hasError = signal(true);
  readonly errorText = signal('This login is taken');
  readonly saved: string[] = [];
  readonly edits: boolean[] = [];
}

it('shows an error from the caller until the text is valid or editing ends', async () => {
  const fixture = TestBed.createComponent(LoginComponent);
  const login = fixture.componentInstance;
  const element: HTMLElement = fixture.nativeElement;
  const text = async () => {
    await fixture.whenStable();
    return element.textContent.trim();
  };
  expect(await text()).toBe('E-mailThis login is taken');
  await userEvent.fill(fixture.nativeElement.querySelector('input'), 'nora@example');
  expect(await text()).toBe('E-mailIncorrect email');
  // Unlike in the inline field, Enter saves a text that is in error. The .com that follows makes
  // the text valid, which removes the message though `hasError` is still true.
  await userEvent.keyboard('{Enter}.com');
  expect(login.saved).toEqual(['nora@example']);
  expect(await text()).toBe('E-mailUsed to log in');

  login.hasError.set(false);
  // Without this wait, both changes would be merged into one rendering and the field wouldn't see
  // `hasError` change.
  await fixture.whenStable();
  login.hasError.set(true);
  login.errorText.set('No such user');
  expect(await text()).toBe('E-mailNo such user');
  login.edit.set(false);
  expect(await text()).toBe('E-mailUsed to log in');
  // Editing again doesn't bring the message back, although the parent's error inputs are
  // unchanged.
  login.edit.set(true);
  expect(await text()).toBe('E-mailUsed to log in');
  expect(login.edits).toEqual([true, false, true]);
});

@Component({
  imports: [PasswordInputComponent, ReactiveFormsModule],
  template: `<app-password-input label="Password" [formControl]="password" />`,
})
class PasswordFormComponent {
  readonly password = new FormControl('');
}

it('showing and hiding a typed password does not change the form', async () => {
  const fixture = TestBed.createComponent(PasswordFormComponent);
  await fixture.whenStable();
  const { password } = fixture.componentInstance;
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  await userEvent.type(field, 'ab');
  const values: (string | null)[] = [];
  // Subscribing after the typing leaves only the changes caused by the button in the list.
  password.valueChanges.subscribe((value) => values.push(value));
  for (const [name, type] of [
    ['Show password', 'text'],
    ['Hide password', 'password'],
  ]) {
    // The button gets another name with each click, so the second round can find it only after the
    // first has been rendered.
    await userEvent.click(fixture.nativeElement.querySelector(`[aria-label="${name}"]`));
    await fixture.whenStable();
    expect([field.type, field.value]).toEqual([type, 'ab']);
  }
  expect(values).toEqual([]);
  password.reset('');
  await fixture.whenStable();
  expect(field.value).toBe('');
});

it('the next letter after a click on "Clear" begins a new text', async () => {
  const fixture = TestBed.createComponent(LoginComponent);
  await fixture.whenStable();
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  await userEvent.fill(field, 'nora@example.com');
  await fixture.whenStable();
  // Waiting for `whenStable` after this click would let the normal rendering empty the field, so
  // the test would pass even without the immediate one in `clearByButton`.
  fixture.nativeElement.querySelector('[aria-label="Clear"]').click();
  await Promise.resolve(); // The page hasn't rendered yet.
  expect([document.activeElement, field.value]).toEqual([field, '']);
});
