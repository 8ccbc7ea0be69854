import type { Route } from '@angular/router';
import { componentsPages } from './components.pages';
import { ComponentsPageGuard } from './components-page.guard';

/** Requires no login, so that the workbench can be opened from any static server. */
export const componentsRoute: Route = {
  path: 'components',
  canActivate: [ComponentsPageGuard],
  children: componentsPages,
};
