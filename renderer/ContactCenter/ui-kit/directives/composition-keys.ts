import { fromEvent, merge, type Observable, tap } from 'rxjs';

/**
 * Hides key presses from the page while the user is composing a word with an input method, for
 * example in Japanese. Otherwise Enter could save unfinished text, and Escape could clear it.
 */
export function blockCompositionKeys(): Observable<KeyboardEvent> {
  let pressedCompositionKey: string | undefined;
  const blockKeydown = (event: KeyboardEvent) => {
    pressedCompositionKey = event.isComposing ? event.code : undefined;
    if (!event.isComposing) return;
    event.stopImmediatePropagation();
    // By default, the browser clears a search field on Escape.
    if (event.key === 'Escape') event.preventDefault();
  };
  const blockKeyup = (event: KeyboardEvent) => {
    // `isComposing` is already false when the user releases the key that ended the composition.
    const isReleaseOfCompositionKey = event.code === pressedCompositionKey;
    if (event.isComposing || isReleaseOfCompositionKey) event.stopImmediatePropagation();
  };
  return merge(
    fromEvent<KeyboardEvent>(window, 'keydown', { capture: true }).pipe(tap(blockKeydown)),
    fromEvent<KeyboardEvent>(window, 'keyup', { capture: true }).pipe(tap(blockKeyup)),
  );
}
