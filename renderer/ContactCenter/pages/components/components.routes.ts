import type { Route } from '@angular/router';
import { ComponentsPageGuard } from './components-page.guard';

/** Stands outside the routes that need a login, so that it opens from any static server. */
export const componentsRoute: Route = {
  path: 'components',
  canActivate: [ComponentsPageGuard],
  children: [
    {
      path: '',
      pathMatch: 'full',
      loadComponent: async () =>
        (await import('./components-demo.component')).ComponentsDemoComponent,
    },
    {
      path: 'kit',
      loadComponent: async () => (await import('./kit-demo.component')).KitDemoComponent,
    },
    { path: '**', redirectTo: '' },
  ],
};
