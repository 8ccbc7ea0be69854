/*
 * Checks that the tab stop of a scrollable container survives a new measurement at the right end,
 * where content is hidden only on the left.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ScrollbarComponent } from './scrollbar.component';

@Component({
  imports: [ScrollbarComponent],
  template: `
    <app-scrollbar style="width: 100px">
      <div style="width: 300px" [style.height.px]="height()"></div>
    </app-scrollbar>
  `,
})
class WideContentComponent {
  readonly height = signal(20);
}

it('a container that is scrolled to its right end can still be scrolled by keyboard', async () => {
  const fixture = TestBed.createComponent(WideContentComponent);
  const host: HTMLElement = fixture.nativeElement;
  const findTabStop = () => host.querySelector('[tabindex="0"]');
  await expect.poll(findTabStop).not.toBeNull();

  // The browser limits 1000 to the real end, at about 200 px.
  findTabStop()?.scrollTo(1000, 0);
  // Scrolling alone doesn't update the tab stop. The new height triggers the resize observer,
  // which does.
  fixture.componentInstance.height.set(30);
  await fixture.whenStable();
  await new Promise(requestAnimationFrame); // The component notices its new size in this frame.
  await new Promise(requestAnimationFrame);

  expect(findTabStop()).not.toBeNull();
});
