import { SlicePipe } from '@angular/common';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { RowWindowDirective } from './row-window.directive';

const heights = Array<number>(1000).fill(20);

@Component({
  imports: [RowWindowDirective, SlicePipe],
  template: `
    <div class="card">
      <div class="page">
        <div class="growing">
          <div #list="rowWindow" [appRowWindow]="heights">
            @let window = list.window();
            <div [style.height.px]="window.above"></div>
            @for (row of heights | slice: window.start : window.end; track $index) {
              <p>{{ window.start + $index }}</p>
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
    p {
      height: 20px;
      margin: 0;
    }
  `,
})
class CardComponent {
  protected readonly heights = heights;
}

it('renders only the visible rows, whichever parent scrolls them', async () => {
  const fixture = TestBed.createComponent(CardComponent);
  const host: HTMLElement = fixture.nativeElement;
  const card = host.querySelector('.card');
  const readRowAt = (y: number) => document.elementFromPoint(5, y)?.textContent;

  await expect.poll(() => readRowAt(190)).toBe('9');
  card?.scrollTo(0, 10_000);
  await expect.poll(() => [readRowAt(10), readRowAt(190)]).toEqual(['500', '509']);
  expect(host.querySelectorAll('p').length).toBeLessThan(40);
});
