import { NavigationStart, type Router } from '@angular/router';
import { filter, type Observable } from 'rxjs';

/**
 * Emits when a navigation starts, so that dialogs don't stay open over the next page. Dialogs from
 * route guards open later, so they stay open. Doesn't emit if a page only replaces its own URL.
 */
export function selectAddressChanges(router: Router): Observable<unknown> {
  // Also checks the trigger, because going back or forward makes the router set `replaceUrl` too.
  const isOwnUrlReplaced = ({ navigationTrigger }: NavigationStart) =>
    navigationTrigger === 'imperative' && !!router.currentNavigation()?.extras.replaceUrl;
  return router.events.pipe(
    filter((event) => event instanceof NavigationStart),
    filter((navigationStart) => !isOwnUrlReplaced(navigationStart)),
  );
}
