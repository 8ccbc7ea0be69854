import { NavigationStart, type Router } from '@angular/router';
import { filter, type Observable } from 'rxjs';

/**
 * Emits when a navigation to another page starts, so that open dialogs can be closed. Emits before
 * the route guards run, so a dialog that a guard opens stays open. Doesn't emit if a page only
 * replaces its own URL.
 */
export function selectPageChanges(router: Router): Observable<unknown> {
  const opensAnotherPage = ({ navigationTrigger }: NavigationStart) => {
    const isBackOrForward = navigationTrigger !== 'imperative';
    // Going back or forward opens another page, although the router sets `replaceUrl`.
    return isBackOrForward || !router.currentNavigation()?.extras.replaceUrl;
  };
  return router.events.pipe(
    filter((event) => event instanceof NavigationStart),
    filter(opensAnotherPage),
  );
}
