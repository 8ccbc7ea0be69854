import { limit } from '@core/utils/number-utils.model';

export type TooltipVariant = 'default' | 'error' | 'hint' | 'info' | 'secondary' | 'warning';
export type TooltipPosition = 'top' | 'left' | 'bottom' | 'right';
export type TooltipAlignment = 'start' | 'center' | 'end';
export type TooltipEvent = 'hover' | 'focus';
/** With "manual", the tooltip is controlled by `appTooltipShown` instead of events. */
export type TooltipMode = 'onEvent' | 'manual';
export type TooltipTextType = 'text' | 'html';

/** The footer of a tooltip. */
export type TooltipOptions = {
  subText?: string;
  showBrowserIcon?: boolean;
  iconColor?: 'warn-130' | 'accent-130' | 'accent-140' | 'secondary-110' | 'secondary-260';
  iconText?: string;
};

/**
 * Call `escapeHtml` for names and other data, because `body`, `note` and plain strings are rendered
 * as HTML.
 */
export type TooltipContent =
  string | { title?: string; body?: string; note?: string; options?: TooltipOptions };

export function isBlankTooltip(content: TooltipContent | null | undefined): boolean {
  if (content == null) return true;
  const texts =
    typeof content === 'string' ? [content] : [content.title, content.body, content.note];
  return texts.every((text) => !text?.trim());
}

type Size = { width: number; height: number };
type Box = Size & { top: number; left: number };

const opposite = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const;
const alignmentFactors = { start: 0, center: 0.5, end: 1 } as const;

type TooltipPlacement = {
  host: Box;
  bubble: Size;
  position: TooltipPosition;
  alignment: TooltipAlignment;
  window: Size;
  pageMargin: number;
};

/**
 * Returns the left edge of a tooltip above or below its element. With the alignment "start", the
 * tooltip begins where the element begins. If the tooltip would then extend beyond the window, it
 * ends where the element ends.
 */
function findLeftEdge({ host, bubble, alignment, window, pageMargin }: TooltipPlacement): number {
  const alignedLeft = host.left + alignmentFactors[alignment] * (host.width - bubble.width);
  const fitsInWindow = alignedLeft < window.width - bubble.width;
  if (fitsInWindow) return alignedLeft;
  const hostRight = host.left + host.width;
  const visibleHostWidth = Math.max(0, Math.min(hostRight, window.width) - Math.max(host.left, 0));
  const hiddenHostWidth = host.width - visibleHostWidth;
  const distanceFromHostRight = hiddenHostWidth > 0 ? hiddenHostWidth + pageMargin : 0;
  const leftIfEndingWithHost = alignedLeft + host.width - bubble.width;
  return leftIfEndingWithHost - distanceFromHostRight;
}

/**
 * Returns the side and the upper left corner of a tooltip. If the tooltip doesn't fit on the
 * preferred side, it moves to the opposite side, unless there is even less space. The size of
 * `bubble` includes the gap between the tooltip and the element.
 */
export function placeTooltip(placement: TooltipPlacement): {
  side: TooltipPosition;
  top: number;
  left: number;
} {
  const { host, bubble, position, window } = placement;
  const bottom = host.top + host.height;
  const right = host.left + host.width;
  const spareSpace = {
    top: host.top - bubble.height,
    bottom: window.height - bottom - bubble.height,
    left: host.left - bubble.width,
    right: window.width - right - bubble.width,
  };
  const oppositeSide = opposite[position];
  const isOppositeSideBetter =
    spareSpace[position] < 0 && spareSpace[oppositeSide] > spareSpace[position];
  const side = isOppositeSideBetter ? oppositeSide : position;

  const left = findLeftEdge(placement);
  const corner = {
    top: { top: host.top - bubble.height, left },
    bottom: { top: bottom, left },
    left: { top: host.top, left: host.left - bubble.width },
    right: { top: host.top, left: right },
  }[side];
  return {
    side,
    top: limit(corner.top, { min: 0, max: Math.max(0, window.height - bubble.height) }),
    left: limit(corner.left, { min: 0, max: Math.max(0, window.width - bubble.width) }),
  };
}
