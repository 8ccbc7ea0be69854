type Viewport = Pick<
  HTMLElement,
  'scrollTop' | 'scrollLeft' | 'scrollHeight' | 'scrollWidth' | 'clientHeight' | 'clientWidth'
>;

/** The sides of a viewport on which content is hidden. */
export type Overflow = Record<'top' | 'bottom' | 'left' | 'right', boolean>;

/**
 * Returns the sides on which content is hidden. With `beginsAtEnd`, `scrollTop` is 0 at the end of
 * the content and negative further up.
 */
export function measureOverflow(viewport: Viewport, beginsAtEnd = false): Overflow {
  const { scrollTop, scrollLeft, scrollHeight, scrollWidth, clientHeight, clientWidth } = viewport;
  const scrollableHeight = scrollHeight - clientHeight;
  const distanceFromTop = beginsAtEnd ? scrollableHeight + scrollTop : scrollTop;
  // Rounded up, because scrolling can stop a fraction of a pixel before the end.
  const heightAbove = Math.ceil(distanceFromTop);
  const widthOnLeft = Math.ceil(scrollLeft);
  return {
    top: heightAbove > 0,
    bottom: heightAbove + clientHeight < scrollHeight,
    left: widthOnLeft > 0,
    right: widthOnLeft + clientWidth < scrollWidth,
  };
}
