/*
 * Serves the supervisor page at the root and redirects other paths there; the wildcard stays last,
 * because the first match wins.
 */
import type { Routes } from '@angular/router';
import { SupervisorWorkplacePageComponent } from './supervisor-workplace-page.component';

export const supervisorWorkplaceRoutes: Routes = [
  { path: '', pathMatch: 'full', component: SupervisorWorkplacePageComponent },
  { path: '**', redirectTo: '' },
];
