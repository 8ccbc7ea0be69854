import { isBlankTooltip, placeTooltip, type TooltipContent } from './tooltip.model';

it.each<[TooltipContent | undefined, boolean]>([
  [undefined, true],
  [' ', true],
  [{ title: ' ', body: '' }, true],
  [{ options: { subText: 'Opens in browser' } }, true],
  ['Mute', false],
  [{ note: 'Only you hear this' }, false],
])('%o is blank: %s', (content, expected) => expect(isBlankTooltip(content)).toBe(expected));

const place = {
  host: { top: 100, left: 200, width: 60, height: 20 },
  bubble: { width: 100, height: 40 },
  position: 'top',
  alignment: 'start',
  window: { width: 1000, height: 600 },
  pageMargin: 32,
} as const;

it.each<[string, Partial<Parameters<typeof placeTooltip>[0]>, ReturnType<typeof placeTooltip>]>([
  ['stands on its host', {}, { side: 'top', top: 60, left: 200 }],
  ['is centred', { alignment: 'center' }, { side: 'top', top: 60, left: 180 }],
  ['ends with its host', { alignment: 'end' }, { side: 'top', top: 60, left: 160 }],
  [
    'goes below a host without room above it',
    { host: { ...place.host, top: 20 } },
    { side: 'bottom', top: 40, left: 200 },
  ],
  [
    'goes above a host without room below it',
    { host: { ...place.host, top: 560 }, position: 'bottom' },
    { side: 'top', top: 520, left: 200 },
  ],
  [
    'goes behind a host without room before it',
    { host: { ...place.host, left: 40 }, position: 'left' },
    { side: 'right', top: 100, left: 100 },
  ],
  [
    'is moved in from the edge of the window',
    { host: { ...place.host, top: 590, left: 10 }, position: 'right', alignment: 'end' },
    { side: 'right', top: 560, left: 70 },
  ],
  [
    'takes the side with more room where neither has enough, and is moved in',
    { bubble: { width: 100, height: 700 } },
    { side: 'bottom', top: 0, left: 200 },
  ],
  ['stands before its host', { position: 'left' }, { side: 'left', top: 100, left: 100 }],
  ['stands behind its host', { position: 'right' }, { side: 'right', top: 100, left: 260 }],
  [
    'ends with a host at the right edge',
    { host: { ...place.host, left: 930 } },
    { side: 'top', top: 60, left: 890 },
  ],
  [
    'leaves the page margin beside a host that the edge cuts',
    { host: { ...place.host, left: 960 } },
    { side: 'top', top: 60, left: 960 + 60 - 100 - (20 + 32) },
  ],
])('%s', (_, change, expected) => expect(placeTooltip({ ...place, ...change })).toEqual(expected));
