import type { Route } from '@angular/router';
import { componentsPages } from './components.pages';
import { ComponentsPageGuard } from './components-page.guard';

/** The demo pages of the UI components need no login, so that any static server can host them. */
export const componentsRoute: Route = {
  path: 'components',
  canActivate: [ComponentsPageGuard],
  children: componentsPages,
};
