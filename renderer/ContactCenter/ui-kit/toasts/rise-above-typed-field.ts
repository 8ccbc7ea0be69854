import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, EMPTY, filter, fromEvent, map, merge, of, startWith, switchMap } from 'rxjs';
import type { Observable } from 'rxjs';
import { observeResize } from '@core/utils/stream-operators.model';

/** The distance between the toast and the field. It leaves the border of the field visible, too. */
const gapPx = 12;

/** Returns how far a toast has to move up so that it doesn't cover the field, in px. */
function getRise(toast: DOMRect, field: DOMRect): number {
  const isCovering =
    toast.left < field.right &&
    field.left < toast.right &&
    toast.top < field.bottom &&
    field.top < toast.bottom;
  // The toast never leaves the window, even if the field is as high as the window.
  return isCovering ? Math.min(toast.bottom - field.top + gapPx, toast.top) : 0;
}

const isField = (target: unknown): target is HTMLElement =>
  target instanceof HTMLElement && target.matches('input, textarea, [contenteditable="true"]');

/**
 * Moves a toast up if it would cover the field in which the user is typing. The toast stays there after the
 * user has left the field. Otherwise it would move away while the user is about to click it.
 */
export function riseAboveTypedField(
  element: HTMLElement,
  toastId$: Observable<string | undefined>,
): void {
  const document = element.ownerDocument;
  const typedField$ = defer(() =>
    fromEvent(document, 'focusin').pipe(
      map(({ target }) => target),
      filter(isField),
      startWith(isField(document.activeElement) ? document.activeElement : null),
    ),
  );
  const moves$ = merge(
    fromEvent(document, 'scroll', { capture: true, passive: true }),
    fromEvent(window, 'resize'),
    observeResize(element),
  );
  let rise = 0;
  toastId$
    .pipe(
      switchMap((id) => (id === undefined ? EMPTY : typedField$)),
      switchMap((field) =>
        field ? merge(moves$, observeResize(field)).pipe(map(() => field)) : of(null),
      ),
      takeUntilDestroyed(),
    )
    .subscribe((field) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      const atRest = new DOMRect(x, y + rise, width, height);
      rise = field ? getRise(atRest, field.getBoundingClientRect()) : 0;
      element.style.translate = `0 ${-rise}px`;
    });
}
