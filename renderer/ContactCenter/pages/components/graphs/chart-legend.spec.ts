import { TestBed } from '@angular/core/testing';
import { createStackedData } from './demo-charts';
import { GraphDemoComponent } from './graph-demo.component';

function createBoard() {
  const fixture = TestBed.createComponent(GraphDemoComponent);
  fixture.componentRef.setInput('heading', 'Bars');
  fixture.componentRef.setInput('variant', 'vertical-stacked-bar');
  fixture.componentRef.setInput('initial', createStackedData({ count: 4, labelWidth: 80 }));
  const element: HTMLElement = fixture.nativeElement;
  element.style.cssText = 'display: block; width: 1200px';
  const find = (selector: string) => element.querySelector<HTMLElement>(selector);
  const count = (selector: string) => element.querySelectorAll(selector).length;
  const hideButton = (block: number) => find(`[data-blockindex="${block}"] button`);
  const toggle = async (block: number) => {
    hideButton(block)?.click();
    await fixture.whenStable();
  };
  return { fixture, find, count, hideButton, toggle };
}

it('hides the charts or lines of a legend block, but never the last visible charts', async () => {
  const { fixture, count, hideButton, toggle } = createBoard();
  await vi.waitFor(() => expect(count('svg rect')).toBeGreaterThan(0));
  expect([count('app-stacked-chart'), count('.indicator-line')]).toEqual([4, 6]);
  await toggle(2);
  expect([count('app-stacked-chart'), count('.indicator-line')]).toEqual([4, 0]);
  await toggle(0);
  expect(count('app-stacked-chart')).toBe(2);
  expect(hideButton(1)).toHaveProperty('disabled', true);
  await toggle(0);
  expect(count('app-stacked-chart')).toBe(4);
  await fixture.whenStable();
});

it('highlights a series while the pointer is over its legend entry', async () => {
  const { fixture, find, count } = createBoard();
  await vi.waitFor(() => expect(count('svg rect')).toBeGreaterThan(0));
  const opacity = (series: string) => find(`svg [data-entity-property="${series}"]`)?.style.opacity;
  find('[data-id="dnd"]')?.dispatchEvent(new MouseEvent('mouseenter'));
  await fixture.whenStable();
  expect([opacity('dnd'), opacity('available')]).toEqual(['1', '0.2']);
  find('[data-id="dnd"]')?.dispatchEvent(new MouseEvent('mouseleave'));
  await fixture.whenStable();
  expect(opacity('available')).toBe('1');
});
