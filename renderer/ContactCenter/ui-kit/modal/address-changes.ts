import { NavigationStart, type Router } from '@angular/router';
import { filter, type Observable } from 'rxjs';

/**
 * Emits when the address begins to change, so that dialogs don't stay open over the next page. A guard
 * asks its own questions later. A page that only tidies up its address replaces it, which doesn't count.
 */
export function selectAddressChanges(router: Router): Observable<unknown> {
  // The router also says "replace" for the browser's own buttons.
  const isTidiedUp = ({ navigationTrigger }: NavigationStart) =>
    navigationTrigger === 'imperative' && !!router.currentNavigation()?.extras.replaceUrl;
  return router.events.pipe(
    filter((event) => event instanceof NavigationStart && !isTidiedUp(event)),
  );
}
