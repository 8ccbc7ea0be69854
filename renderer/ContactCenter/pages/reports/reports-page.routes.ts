import { inject } from '@angular/core';
import { type CanActivateFn, Router, type Routes, type UrlMatcher } from '@angular/router';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import { ReportsPageComponent } from './reports-page.component';

const ReportsPageGuard: CanActivateFn = () =>
  inject(ReportAccessControlService).mayViewPage() || inject(Router).createUrlTree(['/']);

/** The page stands without the id of a report too, until it knows which ones the user may open. */
const matchReport: UrlMatcher = (segments) => {
  const [id, ...others] = segments;
  if (others.length) return null;
  return { consumed: segments, posParams: id && { id } };
};

export const reportsPageRoutes: Routes = [
  { matcher: matchReport, canActivate: [ReportsPageGuard], component: ReportsPageComponent },
  { path: '**', redirectTo: '' },
];
