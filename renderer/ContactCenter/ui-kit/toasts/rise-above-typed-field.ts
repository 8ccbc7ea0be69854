import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, EMPTY, filter, fromEvent, map, merge, of, startWith, switchMap } from 'rxjs';
import type { Observable } from 'rxjs';
import { observeResize } from '@core/utils/stream-operators.model';

/** The distance between the toast and the field, which leaves room for the field's border. */
const gapPx = 12;

/** Returns how many px a toast has to move up so that it doesn't cover the field. */
function getRise(toast: DOMRect, field: DOMRect): number {
  const isCovering =
    toast.left < field.right &&
    field.left < toast.right &&
    toast.top < field.bottom &&
    field.top < toast.bottom;
  if (!isCovering) return 0;
  const riseAboveField = toast.bottom - field.top + gapPx;
  const distanceToWindowTop = toast.top;
  return Math.min(riseAboveField, distanceToWindowTop);
}

const isField = (target: unknown): target is HTMLElement =>
  target instanceof HTMLElement && target.matches('input, textarea, [contenteditable="true"]');

/**
 * Moves a toast up if it would cover the field in which the user is typing. The toast stays there
 * after the user has left the field, because the user may be about to click the toast.
 */
export function riseAboveTypedField(
  element: HTMLElement,
  toastId$: Observable<string | undefined>,
): void {
  const document = element.ownerDocument;
  const focusedField$ = defer(() =>
    fromEvent(document, 'focusin').pipe(
      map(({ target }) => target),
      filter(isField),
      startWith(isField(document.activeElement) ? document.activeElement : null),
    ),
  );
  const layoutChanges$ = merge(
    fromEvent(document, 'scroll', { capture: true, passive: true }),
    fromEvent(window, 'resize'),
    observeResize(element),
  );
  const repeatOnLayoutChange = (field: HTMLElement | null) => {
    if (!field) return of(null);
    return merge(layoutChanges$, observeResize(field)).pipe(map(() => field));
  };

  let risePx = 0;
  const moveToast = (focusedField: HTMLElement | null) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    const originalBox = new DOMRect(x, y + risePx, width, height);
    risePx = focusedField ? getRise(originalBox, focusedField.getBoundingClientRect()) : 0;
    element.style.translate = `0 ${-risePx}px`;
  };

  toastId$
    .pipe(
      switchMap((toastId) => (toastId === undefined ? EMPTY : focusedField$)),
      switchMap(repeatOnLayoutChange),
      takeUntilDestroyed(),
    )
    .subscribe(moveToast);
}
