import { InjectionToken } from '@angular/core';
import { RoutePaths } from './route-paths.model';

/** Router commands of the members pages. The guid of the user is appended to `view`. */
export const membersRouting = new InjectionToken<{ view: readonly string[] }>(
  'app:members:routing:token',
  { factory: () => ({ view: ['/', RoutePaths.members, 'view'] }) },
);
