/*
 * Drives the time field in a real browser through a host form, to check what happens when limits
 * or values change from outside during typing. The host signals write into the field, and typed
 * times come back through ngModel.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { TimeInputComponent } from './time-input.component';

@Component({
  imports: [FormsModule, TimeInputComponent],
  template: `<app-time-input [max]="max()" [(ngModel)]="time" />`,
})
class ClosingTimeComponent {
  readonly time = signal('08:15:00');
  readonly max = signal('20:00:00');
}

it('new limits do not change the time while the user is typing', async () => {
  const fixture = TestBed.createComponent(ClosingTimeComponent);
  await fixture.whenStable();
  const minute: HTMLInputElement = fixture.nativeElement.querySelector('[name=minute]');
  await userEvent.click(minute);
  await userEvent.keyboard('3');
  fixture.componentInstance.max.set('19:00:00');
  await fixture.whenStable();
  // The second digit fills the last field, which removes the focus, and only that blur reports
  // 08:30:00.
  await userEvent.keyboard('0');
  await fixture.whenStable();
  expect([minute.value, fixture.componentInstance.time()]).toEqual(['30', '08:30:00']);
});

it('a new time replaces the number in the focused field, unless the user has typed there', async () => {
  const fixture = TestBed.createComponent(ClosingTimeComponent);
  await fixture.whenStable();
  const [hour, minute] = fixture.nativeElement.querySelectorAll('input');
  await userEvent.click(hour);
  fixture.componentInstance.time.set('19:45:00');
  await fixture.whenStable();
  // Focus alone doesn't protect the hour, so 19:45 shows as 07 and 45, with 07 selected again for
  // the next digit.
  expect([hour.value, minute.value]).toEqual(['07', '45']);

  await userEvent.keyboard('1');
  expect(hour.value).toBe('1');
  fixture.componentInstance.time.set('18:30:00');
  await fixture.whenStable();
  // Typing has begun, so 18:30 updates only the minute.
  expect([hour.value, minute.value]).toEqual(['1', '30']);
  await userEvent.keyboard('0');
  expect(hour.value).toBe('10');
});
