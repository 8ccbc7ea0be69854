/*
 * Runs the search input inside a form in a browser and records what reaches the surrounding
 * component: control values, bubbling keydown events, `cleared` events and form resets. One test
 * goes through typing, Escape, a value set by the form and the clear button, so later counts
 * include the earlier steps.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { SearchInputComponent } from './search-input.component';

@Component({
  imports: [ReactiveFormsModule, SearchInputComponent],
  template: `<form (reset)="resets = resets + 1" (keydown)="keys.push($event.key)">
    <app-search-input [formControl]="search" (cleared)="clearings = clearings + 1" />
  </form>`,
})
class SearchFormComponent {
  readonly search = new FormControl('');
  readonly keys: string[] = [];
  resets = 0;
  clearings = 0;
}

it('reports typed and cleared text, and neither passes Escape on nor resets the form', async () => {
  const fixture = TestBed.createComponent(SearchFormComponent);
  await fixture.whenStable();
  const page = fixture.componentInstance;
  const values: (string | null)[] = [];
  page.search.valueChanges.subscribe((value) => values.push(value));
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  const clearButton = () => fixture.nativeElement.querySelector('button');
  expect(clearButton()).toBeNull();

  await userEvent.type(field, 'ab');
  expect(values).toEqual(['a', 'ab']);
  // Typing is enough to mark the control as touched, because the component calls `onTouched` with
  // each change once the form has written its first value.
  expect(page.search.touched).toBe(true);
  await userEvent.keyboard('{Escape}');
  expect([page.search.value, page.clearings]).toEqual(['', 1]);
  // Escape is missing here because its keydown event must not bubble up to the form.
  expect(page.keys).toEqual(['a', 'b']);

  page.search.setValue('Ann');
  await fixture.whenStable();
  expect(field.value).toBe('Ann');
  await userEvent.click(clearButton());
  expect([page.search.value, page.clearings, page.resets]).toEqual(['', 2, 0]);
  expect(document.activeElement).toBe(field);
});
