import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, EMPTY, filter, fromEvent, map, merge, of, startWith, switchMap } from 'rxjs';
import type { Observable } from 'rxjs';
import { observeResize } from '@core/utils/stream-operators.model';

/** The distance between the toast and the field. It also keeps the border of the field visible. */
const gapPx = 12;

/** Returns how many px a toast has to move up so that it doesn't cover the field. */
function getRise(toast: DOMRect, field: DOMRect): number {
  const isCovering =
    toast.left < field.right &&
    field.left < toast.right &&
    toast.top < field.bottom &&
    field.top < toast.bottom;
  // The toast never leaves the window, even if the field is as tall as the window.
  return isCovering ? Math.min(toast.bottom - field.top + gapPx, toast.top) : 0;
}

const isField = (target: unknown): target is HTMLElement =>
  target instanceof HTMLElement && target.matches('input, textarea, [contenteditable="true"]');

/**
 * Moves a toast up if it would cover the field in which the user is typing. The toast stays there
 * when the user leaves the field. Otherwise it would move away as the user is about to click it.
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
  const layoutChanges$ = merge(
    fromEvent(document, 'scroll', { capture: true, passive: true }),
    fromEvent(window, 'resize'),
    observeResize(element),
  );
  const repeatOnLayoutChange = (field: HTMLElement | null) => {
    if (!field) return of(null);
    return merge(layoutChanges$, observeResize(field)).pipe(map(() => field));
  };

  let currentRise = 0;
  const moveToast = (typedField: HTMLElement | null) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    const boxWithoutRise = new DOMRect(x, y + currentRise, width, height);
    currentRise = typedField ? getRise(boxWithoutRise, typedField.getBoundingClientRect()) : 0;
    element.style.translate = `0 ${-currentRise}px`;
  };

  toastId$
    .pipe(
      switchMap((toastId) => (toastId === undefined ? EMPTY : typedField$)),
      switchMap(repeatOnLayoutChange),
      takeUntilDestroyed(),
    )
    .subscribe(moveToast);
}
