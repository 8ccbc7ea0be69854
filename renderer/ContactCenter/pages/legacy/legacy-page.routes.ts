import type { Routes } from '@angular/router';
import { LegacyRoutePaths } from '@core/routing/route-paths.model';
import { LegacyPageComponent } from './legacy-page.component';

export const legacyPageRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: LegacyRoutePaths.groups },
  // All pages share one route, so that the softphone isn't created again when the framed page changes.
  { path: '**', component: LegacyPageComponent },
];
