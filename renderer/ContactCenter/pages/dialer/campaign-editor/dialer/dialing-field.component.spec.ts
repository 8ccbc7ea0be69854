/*
 * Checks which numbers the field emits while its value input lags behind the user. The helper
 * collects the emissions in order, so that a repeated or a missing number makes the comparison
 * fail.
 */
import { TestBed } from '@angular/core/testing';
import { userEvent } from 'vitest/browser';
import { DialingFieldComponent } from './dialing-field.component';
import { autoAnswerTime, type DialingField, fieldGroups } from './dialing-fields.model';

/** `value` never changes here, as if the parent component hadn't rendered the new number yet. */
async function createField(dialingField: DialingField | undefined, value: number) {
  const fixture = TestBed.createComponent(DialingFieldComponent);
  fixture.componentRef.setInput('field', dialingField);
  fixture.componentRef.setInput('value', value);
  const reportedNumbers: number[] = [];
  fixture.componentInstance.valueChange.subscribe((number) => reportedNumbers.push(number));
  await fixture.whenStable();
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  // Waits for the initial text, because a late write could replace what the test enters.
  await vi.waitFor(() => expect(field.value).toBe(String(value)));
  return { field, reportedNumbers };
}

it('reports that Escape has restored a period, even right after reporting the typed one', async () => {
  const { field, reportedNumbers } = await createField(autoAnswerTime, 50);
  await userEvent.click(field);
  await userEvent.fill(field, '7');
  await vi.waitFor(() => expect(reportedNumbers).toEqual([7]));
  await userEvent.keyboard('{Escape}');
  // 50 is emitted although value is still 50, because the last emitted number was 7.
  expect(reportedNumbers).toEqual([7, 50]);
});

it('reports that the user has changed a number back, but no number twice', async () => {
  const maxAttempts = fieldGroups.Preview.flatMap(({ fields }) => fields).find(
    ({ kind }) => kind === 'number',
  );
  const { field, reportedNumbers } = await createField(maxAttempts, 3);
  // The first 7 differs from 3 and is emitted, the second repeats it and is dropped, and 3 differs
  // from 7. A comparison with value would lose that last 3.
  for (const text of ['7', '7', '3']) {
    field.value = text;
    field.dispatchEvent(new Event('change'));
  }
  expect(reportedNumbers).toEqual([7, 3]);
});
