/*
 * Checks when the directive may take the focus: the same form is created once with an untouched
 * field focused outside it, and once with another field focused before the timer runs.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { page } from 'vitest/browser';
import { AutoFocusDirective } from './auto-focus.directive';

@Component({
  imports: [AutoFocusDirective],
  template: `
    <input appAutoFocus aria-label="First name" />
    <input aria-label="Last name" />
  `,
})
class NameComponent {}

const focusField = (name: string) =>
  (page.getByRole('textbox', { name }).element() as HTMLElement).focus();
/**
 * The directive queues its zero-delay timer while rendering, before this one, so it has already
 * run when the promise resolves.
 */
const runTimers = () => new Promise((resolve) => setTimeout(resolve));

it('takes the focus from a field outside, but not from one that the user has clicked since', async () => {
  const search = document.body.appendChild(document.createElement('input'));
  search.focus();
  TestBed.createComponent(NameComponent).detectChanges();
  await runTimers();
  await expect.element(page.getByRole('textbox', { name: 'First name' })).toHaveFocus();
  search.remove();
  TestBed.resetTestingModule();

  TestBed.createComponent(NameComponent).detectChanges();
  // Focus moves after rendering but before the timer, so `hasMovedOn` becomes true.
  focusField('Last name');
  await runTimers();
  await expect.element(page.getByRole('textbox', { name: 'Last name' })).toHaveFocus();
});
