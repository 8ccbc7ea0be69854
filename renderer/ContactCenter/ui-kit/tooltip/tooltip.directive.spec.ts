/*
 * Tests nested tooltips, partly with a real pointer and partly with dispatched events where the
 * exact sequence matters. The delay of 0 still goes through a timer, so the tests poll for a
 * bubble instead of expecting it at once. The signal of the test component disables only the outer
 * tooltip.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { page, userEvent } from 'vitest/browser';
import { TooltipDirective } from './tooltip.directive';

@Component({
  imports: [TooltipDirective],
  template: `
    <p
      appTooltip="You can't manage this number"
      [appTooltipShowDelay]="0"
      [appTooltipDisabled]="isManaged()"
    >
      <b appTooltip="Service hotline" [appTooltipShowDelay]="0">Service</b> <i>800</i>
    </p>
    <h1>Numbers</h1>
  `,
})
class RowComponent {
  readonly isManaged = signal(false);
}

/**
 * A bubble stays in the document until its animations have ended, so the ones that are fading out
 * are excluded.
 */
const bubbles = () =>
  [...document.querySelectorAll('app-tooltip:not(.leaving)')].map((bubble) =>
    bubble.textContent.trim(),
  );

it('shows only the tooltip of the innermost hovered element', async () => {
  await TestBed.createComponent(RowComponent).whenStable();
  // The order matters. From "Service" back to "800", the pointer never leaves the paragraph, so no
  // new `mouseenter` fires there. The outer tooltip has to be restored when the inner hover ends.
  for (const [target, texts] of [
    // An earlier test may have left the pointer where the row appears.
    ['Numbers', []],
    ['800', ["You can't manage this number"]],
    ['Service', ['Service hotline']],
    // The tooltip appears again although it is still fading out.
    ['800', ["You can't manage this number"]],
    ['Numbers', []],
  ] as const) {
    await userEvent.hover(page.getByText(target, { exact: true }));
    // Comparing the whole list also shows that the outer tooltip is gone while the inner one is
    // visible.
    await expect.poll(bubbles).toEqual(texts);
  }
});

it('an element that appears under a resting pointer shows its tooltip only after a move', async () => {
  const fixture = TestBed.createComponent(RowComponent);
  await fixture.whenStable();
  const host: HTMLElement = fixture.nativeElement.querySelector('p');
  // After a layout change, the browser sends this event without a move.
  host.dispatchEvent(new MouseEvent('mouseenter'));
  // Long enough for a tooltip with a delay of 0 to appear if entering alone had triggered it.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(bubbles()).toEqual([]);
  host.dispatchEvent(new MouseEvent('mousemove'));
  await expect.poll(bubbles).toHaveLength(1);
});

it('a tooltip that is enabled during a hover appears with the next move', async () => {
  const fixture = TestBed.createComponent(RowComponent);
  fixture.componentInstance.isManaged.set(true);
  await fixture.whenStable();
  const host: HTMLElement = fixture.nativeElement.querySelector('p');
  const move = () => host.dispatchEvent(new MouseEvent('mousemove'));
  host.dispatchEvent(new MouseEvent('mouseenter'));
  // This move finds the tooltip disabled. It must not use up the listener, or the later move would
  // have no effect.
  move();
  fixture.componentInstance.isManaged.set(false);
  await fixture.whenStable();
  // Enabling the tooltip doesn't show it while the pointer rests.
  expect(bubbles()).toEqual([]);
  move();
  await expect.poll(bubbles).toHaveLength(1);
});
