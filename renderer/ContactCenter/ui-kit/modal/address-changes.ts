import { NavigationStart, type Router } from '@angular/router';
import { filter, type Observable } from 'rxjs';

/**
 * Emits when a navigation starts, so that dialogs don't stay open over the next page. Questions of route
 * guards are not affected, because they open later. Doesn't emit if a page only replaces its own address.
 */
export function selectAddressChanges(router: Router): Observable<unknown> {
  // The trigger matters because the router also sets `replaceUrl` when the user goes back or forward.
  const isReplacement = ({ navigationTrigger }: NavigationStart) =>
    navigationTrigger === 'imperative' && !!router.currentNavigation()?.extras.replaceUrl;
  return router.events.pipe(
    filter((event) => event instanceof NavigationStart && !isReplacement(event)),
  );
}
