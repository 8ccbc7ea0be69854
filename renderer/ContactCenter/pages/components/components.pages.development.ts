/*
 * Loads the code of each demo page only when its route is opened. The wildcard must stay last,
 * because the router takes the first match.
 */
import type { Routes } from '@angular/router';

export const componentsPages: Routes = [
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
    path: 'graphs',
    loadComponent: async () =>
      (await import('./graphs/graphs-demo-page.component')).GraphsDemoPageComponent,
  },
  { path: '**', redirectTo: '' },
];
