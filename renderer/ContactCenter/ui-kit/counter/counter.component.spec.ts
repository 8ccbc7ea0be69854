/*
 * Checks which numbers the counter emits and what its text field shows afterwards. Every test
 * renders the component through `createCounter`, acts on the returned button or field, and then
 * reads the collected emissions and errors. The `count` input is never updated in response, so a
 * changed field comes from the component's own state.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CounterComponent } from './counter.component';

function createCounter(inputs: { count: number; minCount?: number; maxCount?: number }) {
  const handleError = vi.fn<(error: Error) => void>();
  // With `rethrowApplicationErrors` off, an error thrown in an event listener only reaches the
  // mocked `ErrorHandler`. Otherwise it would fail the test for empty input.
  TestBed.configureTestingModule({
    providers: [{ provide: ErrorHandler, useValue: { handleError } }],
    rethrowApplicationErrors: false,
  });
  const fixture = TestBed.createComponent(CounterComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  const emitted: number[] = [];
  fixture.componentInstance.countChange.subscribe((count) => emitted.push(count));
  const element: HTMLElement = fixture.nativeElement;
  const field = element.querySelector('input');
  return {
    emitted,
    field,
    errors: () => handleError.mock.calls.map(([error]) => error.message),
    button: (name: string) =>
      element.querySelector<HTMLButtonElement>(`button[aria-label="${name}"]`),
    // Assigning `value` in a script fires no event, so the Enter key has to be dispatched to make
    // the component read the text.
    type: (text: string) => {
      if (!field) throw new Error('The number cannot be typed');
      field.focus();
      field.value = text;
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    },
  };
}

it('emits the next number without showing it, and disables a button at the limit', () => {
  const { button, emitted, field } = createCounter({ count: 1, minCount: 1, maxCount: 5 });
  expect(button('Previous')?.disabled).toBe(true);
  button('Next')?.click();
  expect(emitted).toEqual([2]);
  expect(field?.value).toBe('1');
});

it('offers a text field only if both limits are set', () =>
  expect(createCounter({ count: 1, maxCount: 5 }).field).toBeNull());

// 3 is within 1 to 5 and is kept. 1 equals the current number, so nothing is emitted. 7 is put
// back silently, while empty text parses to NaN, which restores the field and then throws.
it.each([
  ['3', [3], '3', []],
  ['1', [], '1', []],
  ['7', [], '1', []],
  ['', [], '1', ['invalid input value: ']],
])('typing "%s" emits %o and then shows %s', (text, expected, shown, expectedErrors) => {
  const { type, emitted, field, errors } = createCounter({ count: 1, minCount: 1, maxCount: 5 });
  type(text);
  expect(emitted).toEqual(expected);
  expect(field?.value).toBe(shown);
  expect(errors()).toEqual(expectedErrors);
});
