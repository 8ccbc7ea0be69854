import { fromEvent, merge, type Observable, tap } from 'rxjs';

/**
 * Keeps from the page the keys that accept or cancel a word of an input method, as for Japanese: they
 * must neither save nor clear what the user is writing.
 */
export function keepCompositionKeys(): Observable<KeyboardEvent> {
  let composing: string | undefined;
  const follow = (name: 'keydown' | 'keyup') =>
    fromEvent<KeyboardEvent>(window, name, { capture: true });
  return merge(
    follow('keydown').pipe(
      tap((event) => {
        composing = event.isComposing ? event.code : undefined;
        if (!event.isComposing) return;
        event.stopImmediatePropagation();
        // The browser itself clears a search field by Escape.
        if (event.key === 'Escape') event.preventDefault();
      }),
    ),
    // The word is finished before its last key is released.
    follow('keyup').pipe(
      tap((event) => {
        if (event.isComposing || event.code === composing) event.stopImmediatePropagation();
      }),
    ),
  );
}
