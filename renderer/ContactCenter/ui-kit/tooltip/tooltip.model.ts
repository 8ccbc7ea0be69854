export type TooltipVariant = 'default' | 'error' | 'hint' | 'info' | 'secondary' | 'warning';
export type TooltipPosition = 'top' | 'left' | 'bottom' | 'right';
export type TooltipAlignment = 'start' | 'center' | 'end';
export type TooltipEvent = 'hover' | 'focus';
/** Driven by the events, or by `appTooltipShown`. */
export type TooltipMode = 'onEvent' | 'manual';
export type TooltipTextType = 'text' | 'html';

/** The footer of a tooltip. */
export type TooltipOptions = {
  subText?: string;
  showBrowserIcon?: boolean;
  iconColor?: 'warn-130' | 'accent-130' | 'accent-140' | 'secondary-110' | 'secondary-260';
  iconText?: string;
};

/** A text, `body` and `note` are markup: wrap data in `escapeHtml`. A `title` is plain text. */
export type TooltipContent =
  string | { title?: string; body?: string; note?: string; options?: TooltipOptions };

export function isBlankTooltip(content: TooltipContent | null | undefined): boolean {
  if (content == null) return true;
  const texts =
    typeof content === 'string' ? [content] : [content.title, content.body, content.note];
  return texts.every((text) => !text?.trim());
}

type Box = { top: number; left: number; width: number; height: number };

/** Where the bubble's corner goes. Its size includes the gap to the host. */
export function placeTooltip({
  host,
  bubble,
  position,
  alignment,
  windowWidth,
  pageMargin,
}: {
  host: Box;
  bubble: { width: number; height: number };
  position: TooltipPosition;
  alignment: TooltipAlignment;
  windowWidth: number;
  pageMargin: number;
}): { side: TooltipPosition; top: number; left: number } {
  const aligned =
    host.left + { start: 0, center: 0.5, end: 1 }[alignment] * (host.width - bubble.width);
  const right = host.left + host.width;
  const hidden = host.width - Math.max(0, Math.min(right, windowWidth) - Math.max(host.left, 0));
  const left =
    aligned < windowWidth - bubble.width
      ? aligned
      : aligned + host.width - bubble.width - (hidden > 0 ? hidden + pageMargin : 0);
  const side = position === 'top' && host.top < bubble.height ? 'bottom' : position;
  switch (side) {
    case 'top':
      return { side, top: host.top - bubble.height, left };
    case 'bottom':
      return { side, top: host.top + host.height, left };
    case 'left':
      return { side, top: host.top, left: left - bubble.width };
    case 'right':
      return { side, top: host.top, left: left + host.width };
  }
}
