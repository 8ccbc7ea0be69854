type Viewport = Pick<
  HTMLElement,
  'scrollTop' | 'scrollLeft' | 'scrollHeight' | 'scrollWidth' | 'clientHeight' | 'clientWidth'
>;

/** The sides of a viewport on which content is hidden. */
export type Overflow = Record<'top' | 'bottom' | 'left' | 'right', boolean>;

/**
 * Returns the sides on which content is hidden. Positions are rounded up, because scrolling can
 * stop a fraction of a pixel before the end. With `beginsAtEnd`, the scroll position is 0 at the
 * end of the list and becomes negative when the user scrolls up.
 */
export function measureOverflow(viewport: Viewport, beginsAtEnd = false): Overflow {
  const { scrollTop, scrollLeft, scrollHeight, scrollWidth, clientHeight, clientWidth } = viewport;
  const scrollableHeight = scrollHeight - clientHeight;
  const distanceFromTop = beginsAtEnd ? scrollableHeight + scrollTop : scrollTop;
  const heightAbove = Math.ceil(distanceFromTop);
  const widthOnLeft = Math.ceil(scrollLeft);
  return {
    top: heightAbove > 0,
    bottom: heightAbove + clientHeight < scrollHeight,
    left: widthOnLeft > 0,
    right: widthOnLeft + clientWidth < scrollWidth,
  };
}
