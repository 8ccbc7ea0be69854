import type { Routes } from '@angular/router';
import { LegacyRoutePaths } from '@core/routing/route-paths.model';
import { LegacyPageComponent } from './legacy-page.component';

export const legacyPageRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: LegacyRoutePaths.groups },
  // A single route, so that the page stays while its frame is changed.
  { path: '**', component: LegacyPageComponent },
];
