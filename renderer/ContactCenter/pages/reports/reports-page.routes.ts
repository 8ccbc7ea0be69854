import { inject } from '@angular/core';
import { type CanActivateFn, Router, type Routes } from '@angular/router';
import { RoutePaths } from '@core/routing/route-paths.model';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import { ReportProfilesQuery } from '@data/reports/profiles/report-profiles.query';
import { isReportProfileAvailable } from '@data/reports/report-profile.model';
import { firstValueFrom } from 'rxjs';
import { ReportsPageComponent } from './reports-page.component';

const getRights = () => {
  const access = inject(ReportAccessControlService);
  return {
    mayViewBasicReports: access.mayViewBasic(),
    mayViewAdvancedReports: access.mayViewAdvanced(),
  };
};

/** Leads to the first report that the user may open. */
const DefaultReportGuard: CanActivateFn = async () => {
  const router = inject(Router);
  const rights = getRights();
  const profiles = await firstValueFrom(inject(ReportProfilesQuery).selectLoadedEntities());
  const profile = profiles.find((profile) => isReportProfileAvailable(profile, rights));
  return router.createUrlTree(profile ? ['/', RoutePaths.reports, profile.id] : ['/']);
};

const ReportProfileGuard: CanActivateFn = async ({ params }) => {
  const router = inject(Router);
  const rights = getRights();
  const profile = await firstValueFrom(
    inject(ReportProfilesQuery).selectLoadedEntity(params['id']),
  );
  return (
    isReportProfileAvailable(profile, rights) || router.createUrlTree(['/', RoutePaths.reports])
  );
};

export const reportsPageRoutes: Routes = [
  { path: '', pathMatch: 'full', canActivate: [DefaultReportGuard], children: [] },
  { path: ':id', canActivate: [ReportProfileGuard], component: ReportsPageComponent },
  { path: '**', redirectTo: '' },
];
