/*
 * Checks that when two focused controls disappear in quick succession, the later one decides where
 * the focus goes, here to a heading that isn't normally focusable.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { page } from 'vitest/browser';
import { passFocusOn } from './pass-focus-on';

@Component({
  template: `
    @for (name of ['Softphone', 'Clients']; track name) {
      <section (focusout)="focusHeading($event)">
        <h2>{{ name }}</h2>
        <button>Close</button>
      </section>
    }
  `,
})
class PanelsComponent {
  protected focusHeading(event: FocusEvent): void {
    passFocusOn(event, (panel) => panel.querySelector('h2'));
  }
}

it('focus stays in the panel that the user went to last when the buttons of both panels disappear', async () => {
  const fixture = TestBed.createComponent(PanelsComponent);
  await fixture.whenStable();
  const host: HTMLElement = fixture.nativeElement;
  // The loop never yields, so both `focusout` events precede the first timer. That timer then
  // finds a newer event and does nothing.
  for (const button of host.querySelectorAll('button')) {
    button.focus();
    button.remove();
  }
  await expect.element(page.getByRole('heading', { name: 'Clients' })).toHaveFocus();
});
