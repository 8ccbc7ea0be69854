/*
 * Tests the inline text editor in a real browser: opening, saving, cancelling, switching records,
 * focus and double clicks. Some tests use `NoteComponent` as a parent that records what the editor
 * emits, while others create the editor directly and set its inputs. Saving and loading are
 * simulated by changing the inputs by hand, so each test decides whether a save succeeds. Most
 * checks retry until the page has rendered, and the plain `expect` calls check the state at that
 * very moment.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { page, userEvent } from 'vitest/browser';
import { TextInputInlineComponent } from './text-input-inline.component';

/**
 * A parent that collects the emitted texts but never writes them back to `text`. Until a test sets
 * `text` itself, each save therefore looks like a failed one.
 */
@Component({
  imports: [TextInputInlineComponent],
  template: `<app-text-input-inline
    type="multiline"
    [minLength]="3"
    [maxLength]="10"
    [text]="text()"
    [recordId]="client()"
    [loading]="isSaving()"
    (textChange)="changes.push($event)"
    (save)="saved.push($event)"
  />`,
})
class NoteComponent {
  readonly text = signal('Callback');
  /**
   * With null, a change of the saved text counts as a different text. With an id, the typed text
   * survives such a change.
   */
  readonly client = signal<string | null>(null);
  readonly isSaving = signal(false);
  readonly saved: string[] = [];
  changes: string[] = [];
}

/**
 * `exact` is needed because a name would otherwise also match as part of a longer button name.
 */
async function createNote() {
  const fixture = TestBed.createComponent(NoteComponent);
  await fixture.whenStable();
  const field = page.getByRole('textbox');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  return { note: fixture.componentInstance, field, button };
}

it('saves a text only if it has changed and has a valid length', async () => {
  const { note, field, button } = await createNote();
  await button('Edit').click();
  await expect.element(field).toHaveFocus();
  await expect.element(button('Save')).toBeDisabled();
  // The counter includes the spaces, so it shows 6, but the length check trims the text first. The
  // remaining 2 characters are below the minimum of 3, so Enter saves nothing.
  await field.fill('  ab  ');
  await expect.element(page.getByText('6/10')).toBeVisible();
  await userEvent.keyboard('{Enter}');
  expect(note.saved).toEqual([]);

  await field.fill(' Lunch');
  // Drops the changes emitted while typing, so that the next check sees only what the save itself
  // emits.
  note.changes = [];
  await userEvent.keyboard('{Enter}');
  expect([note.saved, note.changes]).toEqual([[' Lunch'], [' Lunch']]);
  // The parent has neither accepted the text nor set `loading`, so the closed field falls back to
  // the saved text.
  await expect.element(field).toHaveValue('Callback');
  note.text.set(' Lunch');
  await expect.element(field).toHaveValue(' Lunch');
});

it('takes the next letter immediately after a click, a space or a click on the pencil', async () => {
  const { note, field, button } = await createNote();
  const textArea = field.element() as HTMLTextAreaElement;
  // Dispatches the event directly, so that nothing is awaited between the key press and the check
  // of `readOnly`. A synthetic event doesn't type a space.
  const pressSpace = () => {
    textArea.focus();
    textArea.dispatchEvent(new KeyboardEvent('keydown', { key: ' ', bubbles: true }));
  };
  const clickPencil = () => (button('Edit').element() as HTMLElement).click();
  for (const open of [() => textArea.click(), pressSpace, clickPencil]) {
    await expect.element(field).toHaveAttribute('readonly');
    open();
    // Passes because `changeEditing` calls `detectChanges` itself. With a later render, the first
    // letter typed after opening would be lost.
    expect(textArea.readOnly).toBe(false); // Before the page renders
    await button('Cancel').click();
  }
  // Waits for the pencil to return after the last Cancel, because `clickPencil` looks it up only
  // once, without retrying.
  await expect.element(button('Edit')).toBeVisible();
  clickPencil();
  expect(document.activeElement).toBe(textArea);
  expect(note.saved).toEqual([]);
});

// The state is both a part of the test title and the name of the input that is set to true.
it.each(['readonly', 'disabled'])('can not be edited while it is %s', async (state) => {
  const fixture = TestBed.createComponent(TextInputInlineComponent);
  fixture.componentRef.setInput('text', 'Callback');
  fixture.componentRef.setInput(state, true);
  const field = page.getByRole('textbox');
  await expect.element(field).toHaveValue('Callback');
  (field.element() as HTMLInputElement).click();
  // Gives an editor opened by mistake time to render. Otherwise the next check could pass too
  // early.
  await fixture.whenStable();
  await expect.element(field).toHaveAttribute('readonly');
});

it('opens again with a text that could not be saved, until the user cancels', async () => {
  const { note, field, button } = await createNote();
  await field.click();
  await field.fill('Lunch');
  await button('Save').click();
  await expect.element(field).toHaveValue('Callback');
  // `submittedText` still has "Lunch", because neither the record nor the saved text has changed
  // since the save. The editor therefore opens with it instead of "Callback", and the text can be
  // saved again.
  await field.click();
  await expect.element(field).toHaveValue('Lunch');
  await button('Save').click();
  expect(note.saved).toEqual(['Lunch', 'Lunch']);

  await button('Edit').click();
  await button('Cancel').click();
  // Cancel clears `submittedText` and emits the saved text, so that the parent also forgets
  // "Lunch".
  expect(note.changes.at(-1)).toBe('Callback');
  await button('Edit').click();
  await expect.element(field).toHaveValue('Callback');
  await expect.element(button('Save')).toBeDisabled();
});

it('keeps a typed text when its record is updated, and drops it for another record', async () => {
  const { note, field, button } = await createNote();
  // The id is set before the editor opens, because a later change of the id would close it.
  note.client.set('nora');
  note.text.set('');
  await field.click();
  await field.fill('For Nora');
  // The record is the same and the typed text differs from the old saved text, an empty string, so
  // "For Nora" stays. It is now compared with "Changed", so Save is enabled.
  note.text.set('Changed');
  await expect.element(button('Save')).toBeEnabled();
  await expect.element(field).toHaveValue('For Nora');

  note.client.set('ben');
  note.text.set('');
  await expect.element(field).toHaveValue('');
  await expect.element(button('Save')).not.toBeInTheDocument();
  await field.click();
  await expect.element(field).toHaveValue('');
});

it('drops the error and the delete question when another record is shown', async () => {
  const { componentRef } = TestBed.createComponent(TextInputInlineComponent);
  const show = (recordId: string) => {
    componentRef.setInput('recordId', recordId);
    componentRef.setInput('text', `${recordId}@b.co`);
  };
  componentRef.setInput('type', 'email');
  componentRef.setInput('allowDelete', true);
  show('nora');
  const [field, question] = [page.getByRole('textbox'), page.getByRole('emphasis')];
  await field.click();
  await field.fill('nora@');
  await expect.element(page.getByText('Incorrect email')).toBeVisible();
  // The new id makes `shownError` compute again. The parent's `error` is false and the editor has
  // closed, so no message is left.
  show('ben');
  await expect.element(page.getByText('Incorrect email')).not.toBeInTheDocument();

  await page.getByRole('button', { name: 'Delete' }).click();
  await expect.element(question).toBeVisible();
  // `isDeletePending` depends on the id, so it returns to false. A question left open would now
  // refer to Ann's text instead of Ben's.
  show('ann');
  await expect.element(question).not.toBeInTheDocument();
  await expect.element(field).toHaveValue('ann@b.co');
});

it('shows a text while it is being saved, but not for another record', async () => {
  const { note, field } = await createNote();
  note.client.set('nora');
  await field.click();
  await field.fill('Lunch');
  await userEvent.keyboard('{Enter}');
  // While `loading` is set and the editor is closed, the field shows the submitted text instead of
  // the old saved text.
  note.isSaving.set(true);
  await expect.element(field).toHaveValue('Lunch');

  // The id is the only thing that changes here, so the submitted text must be dropped because of
  // the id, not because of a new saved text.
  note.client.set('ben'); // Ben's note has the same text as Nora's
  await expect.element(field).toHaveValue('Callback');
  note.isSaving.set(false);
  await field.click();
  await expect.element(field).toHaveValue('Callback');
});

it('Enter and an outside click close the editor, but an outside click keeps a changed text', async () => {
  const fixture = TestBed.createComponent(TextInputInlineComponent);
  for (const [name, value] of [
    ['type', 'email'],
    ['text', 'a@b.co'],
    ['closeUnchanged', true],
  ] as const) {
    fixture.componentRef.setInput(name, value);
  }
  const [field, save] = [page.getByRole('textbox'), page.getByRole('button', { name: 'Save' })];
  await page.getByRole('button', { name: 'Edit' }).click();
  await expect.element(field).toHaveFocus();
  await expect.element(save).toBeVisible();
  await userEvent.keyboard('{Enter}');
  await expect.element(save).not.toBeInTheDocument();
  await field.click();
  await expect.element(save).toBeVisible();
  await userEvent.click(document.body);
  await expect.element(save).not.toBeInTheDocument();
  await field.click();
  await field.fill(' new@b.co ');
  // The text has changed, so `closeIfUnchanged` leaves the editor open and the typed address is
  // not lost.
  await userEvent.click(document.body);
  await expect.element(save).toBeEnabled();
  const saved: string[] = [];
  fixture.componentInstance.save.subscribe((text) => saved.push(text));
  await save.click();
  // `onSave` emits the current text without trimming it, so the spaces around the address must be
  // gone before the text gets there.
  expect(saved).toEqual(['new@b.co']);
});

it('the second click of a double click does not press a button that has just appeared', async () => {
  const fixture = TestBed.createComponent(TextInputInlineComponent);
  const { componentInstance: input, componentRef } = fixture;
  componentRef.setInput('text', 'a@b.co');
  componentRef.setInput('allowDelete', true);
  componentRef.setInput('closeUnchanged', true);
  // Acts as a parent whose save succeeds at once, so the field shows the new text after Save.
  input.save.subscribe((text) => componentRef.setInput('text', text));
  const [field, cancel] = [page.getByRole('textbox'), page.getByRole('button', { name: 'Cancel' })];
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await expect.element(field).toBeVisible();
  // The first click hit the element that opened the field.
  const secondPress = new MouseEvent('mousedown', { bubbles: true, cancelable: true, detail: 2 });
  // The directive has seen no first click yet, so its target is still `outside`. A press with
  // `detail` 2 on the text differs from that and is blocked.
  field.element().dispatchEvent(secondPress);
  expect(secondPress.defaultPrevented).toBe(true);
  // The first click replaces the pencil with other buttons. If the second click reached Cancel,
  // the editor would close again.
  await button('Edit').dblClick();
  await expect.element(field).toHaveFocus();
  await expect.element(cancel).toBeVisible();
  await cancel.dblClick();
  await expect.element(cancel).not.toBeInTheDocument();
  await field.click();
  await field.fill('new@b.co');
  await button('Save').dblClick();
  await expect.element(field).toHaveValue('new@b.co');
  // Neither the editor nor the delete confirmation is open.
  await expect.element(cancel).not.toBeInTheDocument();
  // The second click must not answer the question that the first click has opened.
  await button('Delete').dblClick();
  await expect.element(page.getByRole('emphasis')).toHaveTextContent('Delete?');
});

it('does not take the focus if the user has moved on to another field before the next timer', async () => {
  const fixture = TestBed.createComponent(TextInputInlineComponent);
  fixture.componentRef.setInput('focusIfEdit', true);
  await fixture.whenStable();
  const message = document.createElement('textarea');
  fixture.nativeElement.append(message);
  fixture.componentRef.setInput('edit', true);
  // Renders the editing state right away, so that the user's move to the other field comes after
  // the render but before any timer.
  fixture.detectChanges();
  message.focus();
  // This timer runs after the timers without a delay that were queued earlier, so a delayed
  // attempt to take the focus would have happened before the check.
  await new Promise((resolve) => setTimeout(resolve));
  expect(document.activeElement).toBe(message);
});
