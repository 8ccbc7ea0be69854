import { fromEvent, merge, type Observable, tap } from 'rxjs';

/**
 * Hides keys from the page that accept or cancel a word in an input method, for example for Japanese.
 * Otherwise Enter could save and Escape could clear a text that the user is still writing.
 */
export function blockCompositionKeys(): Observable<KeyboardEvent> {
  let composingKeyCode: string | undefined;
  const listenTo = (name: 'keydown' | 'keyup') =>
    fromEvent<KeyboardEvent>(window, name, { capture: true });
  return merge(
    listenTo('keydown').pipe(
      tap((event) => {
        composingKeyCode = event.isComposing ? event.code : undefined;
        if (!event.isComposing) return;
        event.stopImmediatePropagation();
        // Otherwise the browser clears a search field on Escape.
        if (event.key === 'Escape') event.preventDefault();
      }),
    ),
    // `isComposing` is already false when the user releases the key that has finished the word.
    listenTo('keyup').pipe(
      tap((event) => {
        if (event.isComposing || event.code === composingKeyCode) event.stopImmediatePropagation();
      }),
    ),
  );
}
