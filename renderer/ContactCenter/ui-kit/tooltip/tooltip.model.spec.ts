/*
 * Checks the two pure functions of the tooltip model with tables of cases, without rendering
 * anything. The first table covers which contents count as blank. The second spreads its changes
 * over one shared placement, so a row names only what differs from a tooltip that fits above its
 * element.
 */
import { isBlankTooltip, placeTooltip, type TooltipContent } from './tooltip.model';

// Only title, body and note count as text, and they are trimmed first. A footer in `options`
// therefore leaves the tooltip blank, while a note alone is enough.
it.each<[TooltipContent | undefined, boolean]>([
  [undefined, true],
  [' ', true],
  [{ title: ' ', body: '' }, true],
  [{ options: { subText: 'Opens in browser' } }, true],
  ['Mute', false],
  [{ note: 'Only you hear this' }, false],
])('%o is blank: %s', (content, expected) => expect(isBlankTooltip(content)).toBe(expected));

/**
 * The element spans 200 to 260 across and 100 to 120 down, so the unchanged tooltip gets top 100 -
 * 40 = 60.
 */
const place = {
  host: { top: 100, left: 200, width: 60, height: 20 },
  bubble: { width: 100, height: 40 },
  position: 'top',
  alignment: 'start',
  window: { width: 1000, height: 600 },
  pageMargin: 32,
} as const;

// In the last row the element ends at 1020, so 20 pixels are hidden, and left is 1020 - 100 - 52 =
// 868.
it.each<[string, Partial<Parameters<typeof placeTooltip>[0]>, ReturnType<typeof placeTooltip>]>([
  ['is above its element', {}, { side: 'top', top: 60, left: 200 }],
  ['is centred above its element', { alignment: 'center' }, { side: 'top', top: 60, left: 180 }],
  [
    'is aligned with the right edge of its element',
    { alignment: 'end' },
    { side: 'top', top: 60, left: 160 },
  ],
  [
    'is below an element that has no space above it',
    { host: { ...place.host, top: 20 } },
    { side: 'bottom', top: 40, left: 200 },
  ],
  [
    'is above an element that has no space below it',
    { host: { ...place.host, top: 560 }, position: 'bottom' },
    { side: 'top', top: 520, left: 200 },
  ],
  [
    'is to the right of an element that has no space on its left',
    { host: { ...place.host, left: 40 }, position: 'left' },
    { side: 'right', top: 100, left: 100 },
  ],
  [
    'does not extend beyond the window',
    { host: { ...place.host, top: 590, left: 10 }, position: 'right', alignment: 'end' },
    { side: 'right', top: 560, left: 70 },
  ],
  [
    'is on the side with more space if neither side has enough',
    { bubble: { width: 100, height: 700 } },
    { side: 'bottom', top: 0, left: 200 },
  ],
  ['is to the left of its element', { position: 'left' }, { side: 'left', top: 100, left: 100 }],
  ['is to the right of its element', { position: 'right' }, { side: 'right', top: 100, left: 260 }],
  [
    'is aligned with the right edge of an element near the edge of the window',
    { host: { ...place.host, left: 930 } },
    { side: 'top', top: 60, left: 890 },
  ],
  [
    'keeps the page margin if the window cuts off its element',
    { host: { ...place.host, left: 960 } },
    { side: 'top', top: 60, left: 960 + 60 - 100 - (20 + 32) },
  ],
])('%s', (_, change, expected) => expect(placeTooltip({ ...place, ...change })).toEqual(expected));
