import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { page, userEvent } from 'vitest/browser';
import { TooltipDirective } from './tooltip.directive';

@Component({
  imports: [TooltipDirective],
  template: `
    <p appTooltip="You can't manage this number" [appTooltipShowDelay]="0">
      <b appTooltip="Service hotline" [appTooltipShowDelay]="0">Service</b> <i>800</i>
    </p>
    <h1>Numbers</h1>
  `,
})
class RowComponent {}

it('shows one tooltip at a time, that of the innermost host under the pointer', async () => {
  await TestBed.createComponent(RowComponent).whenStable();
  const bubbles = () =>
    [...document.querySelectorAll('app-tooltip:not(.leaving)')].map((bubble) =>
      bubble.textContent.trim(),
    );
  for (const [target, texts] of [
    // An earlier test may have left the pointer where the row appears.
    ['Numbers', []],
    ['800', ["You can't manage this number"]],
    ['Service', ['Service hotline']],
    // Comes back although it has hardly left.
    ['800', ["You can't manage this number"]],
    ['Numbers', []],
  ] as const) {
    await userEvent.hover(page.getByText(target, { exact: true }));
    await expect.poll(bubbles).toEqual(texts);
  }
});
