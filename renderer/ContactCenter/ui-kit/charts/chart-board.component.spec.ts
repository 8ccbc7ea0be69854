/*
 * Tests the chart board through the page: mouse events go to the SVG bars, and labels, highlights
 * and popups are read back from the DOM. Each test creates its own board, waits with `findBar`
 * until the bars are drawn, and waits for the fixture to be stable before it checks highlights. A
 * highlighted element is recognised by its opacity of 1.
 */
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
      ['2', values(60)], // A plain object would put the numeric key 1 first
      ['1', values(30)],
    ]),
  ],
  meta: {
    axis: { entities: { 2: { label: 'Omar' }, 1: { label: 'Ann' } } },
    entityInfoComponent: DefaultEntityInfoComponent,
  },
};

/**
 * Returns before the bars are drawn, so a test must await `findBar` before it reads the chart.
 */
function createBoard() {
  const fixture = TestBed.createComponent(ChartBoardComponent);
  const element: HTMLElement = fixture.nativeElement;
  // The real mouse pointer must not be over a bar during the test.
  element.style.cssText = 'width: 600px; height: 400px; pointer-events: none';
  fixture.componentRef.setInput('variant', 'vertical-stacked-bar');
  fixture.componentRef.setInput('data', data);
  // Throwing makes `waitFor` try again. If the bar never appears, the test fails with this
  // message.
  const findBar = (entity: string) =>
    vi.waitFor(() => {
      const bar = element.querySelector(`svg [data-entity="${entity}"] rect`);
      if (!bar) throw new Error(`no bar for ${entity}`);
      return bar;
    });
  /** Returns the value that the given attribute has in each highlighted bar or series. */
  const findHighlighted = (attribute: string) => [
    ...new Set(
      [...element.querySelectorAll<SVGElement>(`svg [${attribute}]`)]
        .filter(({ style }) => style.opacity === '1')
        .map((item) => item.getAttribute(attribute)),
    ),
  ];
  return { fixture, element, findBar, findHighlighted };
}

/**
 * The board listens on its host, so the events must bubble. A `detail` of 0 would make a click
 * count as a key press, which places the popup below the label instead of at the pointer.
 */
const sendMouseEvent = (type: string, element: Element) =>
  element.dispatchEvent(new MouseEvent(type, { bubbles: true, detail: 1 }));

it('shows the bars in the given order, with an axis that ends at a round number', async () => {
  const { element, findBar } = createBoard();
  await findBar('1');
  const texts = [...element.querySelectorAll('.entities button')].map(({ textContent }) =>
    textContent.trim(),
  );
  expect(texts).toEqual(['Omar', 'Ann']);
  // The highest bar totals 60 + 20 = 80, so the axis has to end above it, at 100.
  expect(element.querySelector('.values')?.lastElementChild?.textContent).toBe('100');
});

it('highlights the hovered bar, unless a series is highlighted', async () => {
  const { fixture, findBar, findHighlighted } = createBoard();
  const hovers: unknown[] = [];
  fixture.componentInstance.entityHover.subscribe((event) => hovers.push(event));
  sendMouseEvent('mouseover', await findBar('1'));
  await fixture.whenStable();
  expect(findHighlighted('data-entity')).toEqual(['1']);

  fixture.componentRef.setInput('focusProperty', 'messages');
  sendMouseEvent('mouseover', await findBar('2'));
  await fixture.whenStable();
  // The focused series replaces the highlight of the hovered bar, so both bars have full opacity.
  // They are listed in the order of the data.
  expect(findHighlighted('data-entity')).toEqual(['2', '1']);
  expect(findHighlighted('data-entity-property')).toEqual(['messages']);
  // Moving straight from one bar to the next ends the first hover before the second begins. The
  // events are still sent while a series has the highlight.
  expect(hovers).toEqual([
    { target: '1', value: true },
    { target: '1', value: false },
    { target: '2', value: true },
  ]);
});

it('a click on a bar opens its details and highlights the bar', async () => {
  const { fixture, findBar, findHighlighted } = createBoard();
  for (const entity of ['1', '2']) {
    sendMouseEvent('click', await findBar(entity));
    await fixture.whenStable();
    const details = document.querySelectorAll('app-default-entity-info');
    // Takes the last popup, so one from the previous round that is still in the page does not
    // matter.
    expect([...details].at(-1)?.textContent).toContain(`Entity: ${entity}`);
    expect(findHighlighted('data-entity')).toEqual([entity]);
  }
});

it('shows a loading placeholder, and nothing when all charts are hidden', async () => {
  const { fixture, element, findBar } = createBoard();
  fixture.componentRef.setInput('loading', true);
  // The test data has no bar 0, but the placeholder's keys run from 0 to 3, so this waits for the
  // placeholder.
  await findBar('0');
  fixture.componentRef.setInput('loading', false);
  await findBar('2');
  fixture.componentRef.setInput('data', { ...data, meta: { charts: [{ hidden: true }] } });
  await fixture.whenStable();
  expect(element.textContent).toBe('');
});
