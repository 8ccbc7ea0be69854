import { inject } from '@angular/core';
import { type CanActivateFn, type CanMatchFn, Router, type Routes } from '@angular/router';
import { RoutePaths } from '@core/routing/route-paths.model';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import { ReportProfilesQuery } from '@data/reports/profiles/report-profiles.query';
import { firstValueFrom } from 'rxjs';
import { ReportsFailureComponent } from './reports-failure.component';
import { ReportsPageComponent } from './reports-page.component';

/** Also loads the profiles for the guards below. */
const haveProfilesFailed: CanMatchFn = async () => {
  if (!inject(ReportAccessControlService).mayViewPage()) return false;
  const profiles = await firstValueFrom(inject(ReportProfilesQuery).selectLoadedEntities());
  return profiles.length === 0;
};

/** Leads to the first report that the user may open. */
const DefaultReportGuard: CanActivateFn = () => {
  const [profile] = inject(ReportProfilesQuery).getAvailable();
  return inject(Router).createUrlTree(profile ? ['/', RoutePaths.reports, profile.id] : ['/']);
};

const ReportProfileGuard: CanActivateFn = ({ params }) =>
  inject(ReportProfilesQuery)
    .getAvailable()
    .some(({ id }) => id === params['id']) ||
  inject(Router).createUrlTree(['/', RoutePaths.reports]);

export const reportsPageRoutes: Routes = [
  { path: '**', canMatch: [haveProfilesFailed], component: ReportsFailureComponent },
  { path: '', pathMatch: 'full', canActivate: [DefaultReportGuard], children: [] },
  { path: ':id', canActivate: [ReportProfileGuard], component: ReportsPageComponent },
  { path: '**', redirectTo: '' },
];
