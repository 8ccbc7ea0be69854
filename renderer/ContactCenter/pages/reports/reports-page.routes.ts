import { inject } from '@angular/core';
import { type CanActivateFn, Router, type Routes, type UrlMatcher } from '@angular/router';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import { ReportsPageComponent } from './reports-page.component';

const ReportsPageGuard: CanActivateFn = () =>
  inject(ReportAccessControlService).mayViewPage() || inject(Router).createUrlTree(['/']);

/**
 * Matches URLs with and without a report id. If the id is missing, the page opens the first
 * available report.
 */
const matchReport: UrlMatcher = (segments) => {
  const [id, ...otherSegments] = segments;
  if (otherSegments.length) return null;
  return { consumed: segments, posParams: id && { id } };
};

export const reportsPageRoutes: Routes = [
  { matcher: matchReport, canActivate: [ReportsPageGuard], component: ReportsPageComponent },
  { path: '**', redirectTo: '' },
];
