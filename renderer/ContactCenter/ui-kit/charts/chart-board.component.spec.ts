import { TestBed } from '@angular/core/testing';
import { ChartBoardComponent } from './chart-board.component';
import type { ChartBoardData } from './chart-data.model';
import { DefaultEntityInfoComponent } from './default-entity-info.component';

const values = (value: number) => [
  { group: 'calls', value },
  { group: 'messages', value: 20 },
];
const data: ChartBoardData = {
  self: [
    new Map([
      ['2', values(60)], // a record would move the key 1 to the front
      ['1', values(30)],
    ]),
  ],
  meta: {
    axis: { entities: { 2: { label: 'Omar' }, 1: { label: 'Ann' } } },
    entityInfoComponent: DefaultEntityInfoComponent,
  },
};

function createBoard() {
  const fixture = TestBed.createComponent(ChartBoardComponent);
  const element: HTMLElement = fixture.nativeElement;
  // The browser's own pointer may rest here.
  element.style.cssText = 'width: 600px; height: 400px; pointer-events: none';
  fixture.componentRef.setInput('variant', 'vertical-stacked-bar');
  fixture.componentRef.setInput('data', data);
  const findBar = (entity: string) =>
    vi.waitFor(() => {
      const bar = element.querySelector(`svg [data-entity="${entity}"] rect`);
      if (!bar) throw new Error(`no bar for ${entity}`);
      return bar;
    });
  /** Those that stand out, by what they are marked with. */
  const focused = (attribute: string) => [
    ...new Set(
      [...element.querySelectorAll<SVGElement>(`svg [${attribute}]`)]
        .filter(({ style }) => style.opacity === '1')
        .map((item) => item.getAttribute(attribute)),
    ),
  ];
  return { fixture, element, findBar, focused };
}

const move = (type: string, element: Element) =>
  element.dispatchEvent(new MouseEvent(type, { bubbles: true, detail: 1 }));

it('keeps the order of the bars, with an axis that ends at a round number', async () => {
  const { element, findBar } = createBoard();
  await findBar('1');
  const texts = [...element.querySelectorAll('.entities button')].map(({ textContent }) =>
    textContent.trim(),
  );
  expect(texts).toEqual(['Omar', 'Ann']);
  expect(element.querySelector('.values')?.lastElementChild?.textContent).toBe('100');
});

it('brings forward the bar under the pointer, unless a series is chosen', async () => {
  const { fixture, findBar, focused } = createBoard();
  const hovers: unknown[] = [];
  fixture.componentInstance.entityHover.subscribe((event) => hovers.push(event));
  move('mouseover', await findBar('1'));
  await fixture.whenStable();
  expect(focused('data-entity')).toEqual(['1']);

  fixture.componentRef.setInput('focusProperty', 'messages');
  move('mouseover', await findBar('2'));
  await fixture.whenStable();
  expect(focused('data-entity')).toEqual(['2', '1']);
  expect(focused('data-entity-property')).toEqual(['messages']);
  expect(hovers).toEqual([
    { target: '1', value: true },
    { target: '1', value: false },
    { target: '2', value: true },
  ]);
});

it('opens the details of one bar after the other, which stays in front meanwhile', async () => {
  const { fixture, findBar, focused } = createBoard();
  for (const entity of ['1', '2']) {
    move('click', await findBar(entity));
    await fixture.whenStable();
    const details = document.querySelectorAll('app-default-entity-info');
    expect([...details].at(-1)?.textContent).toContain(`Entity: ${entity}`);
    expect(focused('data-entity')).toEqual([entity]);
  }
});

it('shows a placeholder while loading, and nothing when all charts are hidden', async () => {
  const { fixture, element, findBar } = createBoard();
  fixture.componentRef.setInput('loading', true);
  await findBar('0');
  fixture.componentRef.setInput('loading', false);
  await findBar('2');
  fixture.componentRef.setInput('data', { ...data, meta: { charts: [{ hidden: true }] } });
  await fixture.whenStable();
  expect(element.textContent).toBe('');
});
