import { limit } from '@core/utils/number-utils.model';

export type TooltipVariant = 'default' | 'error' | 'hint' | 'info' | 'secondary' | 'warning';
export type TooltipPosition = 'top' | 'left' | 'bottom' | 'right';
export type TooltipAlignment = 'start' | 'center' | 'end';
export type TooltipEvent = 'hover' | 'focus';
/** "manual" shows the tooltip by `appTooltipShown` instead of events. */
export type TooltipMode = 'onEvent' | 'manual';
export type TooltipTextType = 'text' | 'html';

/** The footer of a tooltip. */
export type TooltipOptions = {
  subText?: string;
  showBrowserIcon?: boolean;
  iconColor?: 'warn-130' | 'accent-130' | 'accent-140' | 'secondary-110' | 'secondary-260';
  iconText?: string;
};

/** Plain strings, `body` and `note` are rendered as markup, so use `escapeHtml` for data. */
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

/**
 * Where the bubble's corner goes. Its size includes the gap to the host. Without room on its side it
 * goes to the other one, and in any case it stays within the window.
 */
export function placeTooltip({
  host,
  bubble,
  position,
  alignment,
  window,
  pageMargin,
}: {
  host: Box;
  bubble: Size;
  position: TooltipPosition;
  alignment: TooltipAlignment;
  window: Size;
  pageMargin: number;
}): { side: TooltipPosition; top: number; left: number } {
  const bottom = host.top + host.height;
  const right = host.left + host.width;
  const room = {
    top: host.top - bubble.height,
    bottom: window.height - bottom - bubble.height,
    left: host.left - bubble.width,
    right: window.width - right - bubble.width,
  };
  const other = opposite[position];
  const side = room[position] < 0 && room[other] > room[position] ? other : position;

  const aligned =
    host.left + { start: 0, center: 0.5, end: 1 }[alignment] * (host.width - bubble.width);
  const hidden = host.width - Math.max(0, Math.min(right, window.width) - Math.max(host.left, 0));
  const left =
    aligned < window.width - bubble.width
      ? aligned
      : aligned + host.width - bubble.width - (hidden > 0 ? hidden + pageMargin : 0);
  const place = {
    top: { top: host.top - bubble.height, left },
    bottom: { top: bottom, left },
    left: { top: host.top, left: host.left - bubble.width },
    right: { top: host.top, left: right },
  }[side];
  return {
    side,
    top: limit(place.top, { min: 0, max: Math.max(0, window.height - bubble.height) }),
    left: limit(place.left, { min: 0, max: Math.max(0, window.width - bubble.width) }),
  };
}
