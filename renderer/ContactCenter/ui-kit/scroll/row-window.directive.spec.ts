/*
 * Checks the row window in a real layout, with a list inside nested elements of which only the
 * outermost scrolls. Both tests scroll the card and poll, because the directive measures and
 * renders the rows asynchronously.
 */
import { SlicePipe } from '@angular/common';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { RowWindowDirective } from './row-window.directive';

const rows = Array.from({ length: 1000 }, (_, index) => index);
const heights = rows.map(() => 20);

/**
 * `.growing` becomes as tall as its content, so it never scrolls, and `.page` has no box, so its
 * `overflow` has no effect. The directive has to find `.card` beyond both.
 */
@Component({
  imports: [RowWindowDirective, SlicePipe],
  template: `
    <input />
    <div class="card">
      <div class="page">
        <div class="growing">
          <div #list="rowWindow" [appRowWindow]="heights">
            @let window = list.window();
            <div [style.height.px]="window.above"></div>
            @for (row of rows | slice: window.start : window.end; track row) {
              <button>{{ row }}</button>
            }
            <div [style.height.px]="window.below"></div>
          </div>
        </div>
      </div>
    </div>
  `,
  styles: `
    .card {
      position: fixed;
      inset: 0 auto auto 0;
      height: 200px;
      overflow: auto;
    }
    .page {
      display: contents;
      overflow: clip;
    }
    .growing {
      overflow: auto;
    }
    button {
      display: block;
      height: 20px;
    }
  `,
})
class CardComponent {
  protected readonly rows = rows;
  protected readonly heights = heights;
}

it('renders only the visible rows, whichever parent scrolls them', async () => {
  const fixture = TestBed.createComponent(CardComponent);
  const host: HTMLElement = fixture.nativeElement;
  const card = host.querySelector('.card');
  // The card is fixed to the top left corner, so `y` is also the distance from its top edge.
  const readRowAt = (y: number) => document.elementFromPoint(5, y)?.textContent;

  await expect.poll(() => readRowAt(190)).toBe('9');
  card?.scrollTo(0, 10_000);
  await expect.poll(() => [readRowAt(10), readRowAt(190)]).toEqual(['500', '509']);
  // Ten rows are visible at 20 px each. With 150 px of margin on both sides, rows 492 to 517 are
  // rendered, which makes 26.
  expect(host.querySelectorAll('button').length).toBeLessThan(40);
});

it('moves the focus from a removed row to a visible one, unless the user has left the list', async () => {
  const fixture = TestBed.createComponent(CardComponent);
  const host: HTMLElement = fixture.nativeElement;
  const card = host.querySelector('.card');
  const search = host.querySelector('input');
  const readFirstRow = () => host.querySelector('button')?.textContent;

  await expect.poll(readFirstRow).toBe('0');
  host.querySelector('button')?.focus();
  card?.scrollTo(0, 10_000);
  // The margin can put rows before 500 into the DOM, but they are above the visible part and must
  // not get the focus.
  await expect.poll(() => document.activeElement?.textContent).toBe('500');

  // This listener runs before the rows are rendered.
  card?.addEventListener('scroll', () => search?.focus());
  // The directive's own scroll listener was added earlier, so it still sees the focus on row 500.
  // When that row is removed, the search already has the focus and must keep it.
  card?.scrollTo(0, 0);
  await expect.poll(readFirstRow).toBe('0');
  expect(document.activeElement).toBe(search);
});
