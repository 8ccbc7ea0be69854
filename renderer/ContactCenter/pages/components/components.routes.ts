import type { Route } from '@angular/router';
import { AuthGuard } from '@core/routing/auth.guard';
import { ComponentsPageGuard } from './components-page.guard';

/** Requires no login, so that the workbench can be opened from any static server. */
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
    {
      path: 'softphone',
      canActivate: [AuthGuard],
      loadComponent: async () =>
        (await import('./live-calls-demo.component')).LiveCallsDemoComponent,
    },
    { path: '**', redirectTo: '' },
  ],
};
