type Viewport = Pick<
  HTMLElement,
  'scrollTop' | 'scrollLeft' | 'scrollHeight' | 'scrollWidth' | 'clientHeight' | 'clientWidth'
>;

/** The sides of a viewport on which content is hidden. */
export type Overflow = Record<'top' | 'bottom' | 'left' | 'right', boolean>;

/**
 * Returns the sides on which content is hidden. Positions are rounded up, because scrolling can
 * stop a fraction of a pixel before the end. With `beginsAtEnd`, the scroll position is 0 at the
 * end of the list and negative above.
 */
export function measureOverflow(viewport: Viewport, beginsAtEnd = false): Overflow {
  const start = beginsAtEnd ? viewport.scrollHeight - viewport.clientHeight : 0;
  const top = Math.ceil(start + viewport.scrollTop);
  const left = Math.ceil(viewport.scrollLeft);
  return {
    top: top > 0,
    bottom: viewport.clientHeight + top < viewport.scrollHeight,
    left: left > 0,
    right: viewport.clientWidth + left < viewport.scrollWidth,
  };
}
