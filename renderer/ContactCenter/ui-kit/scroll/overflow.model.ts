type Viewport = Pick<
  HTMLElement,
  'scrollTop' | 'scrollLeft' | 'scrollHeight' | 'scrollWidth' | 'clientHeight' | 'clientWidth'
>;

/** On which sides of a viewport content lies hidden. */
export type Overflow = Record<'top' | 'bottom' | 'left' | 'right', boolean>;

/** Raised to whole pixels, so that less than one before the end is the end. */
export function measureOverflow(viewport: Viewport): Overflow {
  const top = Math.ceil(viewport.scrollTop);
  const left = Math.ceil(viewport.scrollLeft);
  return {
    top: top > 0,
    bottom: viewport.clientHeight + top < viewport.scrollHeight,
    left: left > 0,
    right: viewport.clientWidth + left < viewport.scrollWidth,
  };
}
