/*
 * Drives the inline field in a browser with real clicks and key presses, through two small parent
 * components. One binds the editing and error state in both directions and logs the outputs in
 * order, so a test can compare sequences of events. The other binds the base field to a form
 * control. Tests wait with `whenStable` where the next step depends on a rendering.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { InputInlineBaseComponent, InputInlineComponent } from './input-inline.component';
import type { InputText, InputType } from './input.model';

@Component({
  imports: [InputInlineComponent],
  template: `<app-input-inline
      allowDelete
      [type]="type()"
      [text]="text()"
      [(edit)]="edit"
      [(error)]="error"
      (textChange)="log('text', $event)"
      (save)="log('save', $event)"
      (clearNote)="log('clear', $event)"
      (delete)="log('delete')"
    /><button id="elsewhere">Elsewhere</button>`,
})
class ContactComponent {
  readonly type = signal<InputType>('text');
  readonly text = signal<InputText>('');
  readonly edit = signal(false);
  readonly error = signal<boolean | string | null>(false);
  /**
   * An entry holds the name of the output and its value, if the template passes one, so a deletion
   * is just `['delete']`.
   */
  events: unknown[][] = [];

  protected log(...event: unknown[]): void {
    this.events.push(event);
  }
}

async function createContact(type: InputType, text: InputText) {
  const fixture = TestBed.createComponent(ContactComponent);
  const contact = fixture.componentInstance;
  contact.type.set(type);
  contact.text.set(text);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  const field = (): HTMLInputElement => fixture.nativeElement.querySelector('input');
  return { contact, element, field, fixture };
}

it('saves an email address only if it is valid', async () => {
  const { contact, element, field } = await createContact('email', 'nora@example.com');
  await userEvent.click(field());
  expect(contact.edit()).toBe(true);
  await userEvent.fill(field(), 'nora@');
  // Enter saves nothing here, because `onSave` stops while `error` is set. The log therefore holds
  // only the text event.
  await userEvent.keyboard('{Enter}');
  expect(element.textContent).toContain('Incorrect email');
  expect(contact.events).toEqual([['text', 'nora@']]);

  contact.events = [];
  await userEvent.keyboard('b.co{Enter}');
  expect(contact.error()).toBe(false);
  expect(contact.events.at(-1)).toEqual(['save', 'nora@b.co']);
});

it('Escape clears the text only during editing, and the end of editing drops unsaved text', async () => {
  const { contact, field, fixture } = await createContact('text', 'Nora');
  // Focus from a script doesn't start editing. The field is still read-only, so the x is ignored,
  // and so is Escape.
  field().focus();
  await userEvent.keyboard('x{Escape}');
  expect(contact.events).toEqual([]);
  await userEvent.keyboard(' '); // Space starts editing, like a click
  expect(contact.edit()).toBe(true);
  await fixture.whenStable();
  await userEvent.keyboard('{Escape}');
  expect(contact.events).toEqual([
    ['text', ''],
    ['clear', true],
  ]);
  // The parent hasn't taken over the empty text, so `text` is still Nora and `currentText` falls
  // back to it.
  contact.edit.set(false);
  await fixture.whenStable();
  expect(field().value).toBe('Nora');
});

it('a new text replaces the typed text, unless only the formatting differs', async () => {
  const { contact, field, fixture } = await createContact('number', 5);
  await userEvent.click(field());
  await userEvent.fill(field(), '1.0');
  // As numbers, 1 and the typed 1.0 are equal, so the field keeps 1.0 and the next key makes it
  // 1.05. Taking over the new text would lose the .0. The 7 set later differs from 1.05 and
  // replaces it.
  contact.text.set('1');
  await fixture.whenStable();
  await userEvent.keyboard('5');
  expect(field().value).toBe('1.05');
  contact.text.set(7);
  await fixture.whenStable();
  expect(field().value).toBe('7');
});

// The columns are type, saved text, typed text and whether the field is marked. The first phone
// row differs from the saved number only in format, while the second ends in another digit. An
// empty number field equals a saved null.
it.each<[InputType, InputText, string, boolean]>([
  ['text', 'Nora', 'Nora', false],
  ['text', 'Nora', 'Ann', true],
  ['phone', '5550100100', '+1 555 010 0100', false],
  ['phone', '5550100100', '+1 555 010 0101', true],
  ['number', 5, '5', false],
  ['number', null, '', false],
])('a %s of %s left as "%s" counts as unsaved: %s', async (type, text, typed, expected) => {
  const { element, field, fixture } = await createContact(type, text);
  const isMarkedUnsaved = async () => {
    await fixture.whenStable();
    return element.querySelector('.unsaved') !== null;
  };
  await userEvent.click(field());
  // Typing 1 first makes the field change even in rows where the final text equals the saved one.
  await userEvent.fill(field(), '1');
  await userEvent.fill(field(), typed);
  await userEvent.click(fixture.nativeElement.querySelector('#elsewhere'));
  expect(await isMarkedUnsaved()).toBe(expected);
  await userEvent.click(field());
  expect(await isMarkedUnsaved()).toBe(false);
});

it('asks before it deletes, also when used by keyboard', async () => {
  const { contact, element, field, fixture } = await createContact('text', 'Nora');
  const deleteByKey = async () => {
    field().focus();
    await userEvent.keyboard('{Tab}{Enter}');
    // `askToDelete` moves the focus in a timer, so the test has to wait until Cancel has it.
    await vi.waitFor(() => expect(document.activeElement?.ariaLabel).toBe('Cancel'));
  };
  await deleteByKey();
  expect(element.textContent).toContain('Delete?');
  // A click by keyboard has a `detail` of 0, which makes `onDeleteCancel` return the focus to the
  // field.
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() => expect(document.activeElement).toBe(field()));
  expect(contact.events).toEqual([]);
  await fixture.whenStable();

  await deleteByKey();
  await userEvent.keyboard('{Tab}{Enter}');
  expect(contact.events).toEqual([['delete']]);
});

/**
 * Editing is fixed to true, so the field accepts keys at once. The base component is used because
 * it registers itself with forms.
 */
@Component({
  imports: [InputInlineBaseComponent, ReactiveFormsModule],
  template: `<app-input-inline-base [edit]="true" [type]="type()" [formControl]="control" />`,
})
class ThresholdComponent {
  readonly type = signal<InputType>('number');
  readonly control = new FormControl<InputText>(20);
}

it('reports a number to the form as a number, and validates an email address', async () => {
  const fixture = TestBed.createComponent(ThresholdComponent);
  await fixture.whenStable();
  const { control, type } = fixture.componentInstance;
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  expect(field.value).toBe('20');
  await userEvent.fill(field, '35');
  expect(control.value).toBe(35);
  await userEvent.keyboard('{Escape}');
  expect(control.value).toBeNull();

  type.set('email');
  await fixture.whenStable();
  control.setValue('nora');
  expect(control.errors).toEqual({ email: 'nora' });

  const isRed = () => fixture.nativeElement.querySelector('[aria-invalid=true]') !== null;
  // The reset makes the control pristine and untouched, so `validate` reports the error to the
  // form but doesn't turn the field red. Leaving the field empty then calls `updateError`, which
  // does.
  control.reset('');
  await fixture.whenStable();
  expect([control.valid, isRed()]).toEqual([false, false]);
  await userEvent.click(fixture.nativeElement.querySelector('input'));
  await userEvent.click(document.body);
  await fixture.whenStable();
  expect(isRed()).toBe(true);
});
