/*
 * Builds the route table that `provideRouter` receives. The router tries the entries from top to
 * bottom: the components route first, then a parent with an empty path whose `readAddress` and
 * `AuthGuard` cover what is nested in it. Inside that parent, onboarding stands beside the pages
 * rather than among them, so `OnboardingGuard` covers the pages but not the onboarding route.
 */
import type { Routes } from '@angular/router';
import { AuthGuard, readAddress } from '@core/routing/auth.guard';
import { DesktopNavigationGuard } from '@core/routing/desktop-navigation.guard';
import { OnboardingGuard } from '@core/routing/onboarding.guard';
import { RoutePaths } from '@core/routing/route-paths.model';
import {
  RedirectionGuardFn,
  requireViewRight,
  SupervisorWorkplaceGuard,
} from '@core/routing/workplace.guards';
import { componentsRoute } from '@pages/components/components.routes';
import { discardStatusesChangesGuard } from '@pages/statuses/discard-statuses-changes.guard';

/**
 * New pages belong above the '**' entry, which matches every address, so the router would never
 * reach a route below it.
 */
const pages: Routes = [
  {
    path: RoutePaths.agentWorkplace,
    loadChildren: async () =>
      (await import('@pages/agent/agent-workplace-page.routes')).agentWorkplaceRoutes,
  },
  {
    path: RoutePaths.supervisorWorkplace,
    canActivate: [SupervisorWorkplaceGuard],
    // `canActivate` blocks the page, not the download: the router loads child routes while it
    // matches the address and runs this guard afterwards.
    loadChildren: async () =>
      (await import('@pages/supervisor/supervisor-workplace-page.routes'))
        .supervisorWorkplaceRoutes,
  },
  {
    path: RoutePaths.reports,
    loadChildren: async () =>
      (await import('@pages/reports/reports-page.routes')).reportsPageRoutes,
  },
  {
    path: RoutePaths.powerDialer,
    loadChildren: async () => (await import('@pages/dialer/dialer.routes')).powerDialerRoutes,
  },
  {
    path: RoutePaths.legacy,
    canMatch: [DesktopNavigationGuard],
    // When a `canMatch` guard returns false, the router skips the route and tries the ones below,
    // instead of cancelling the navigation as with `canActivate`.
    loadChildren: async () => (await import('@pages/legacy/legacy-page.routes')).legacyPageRoutes,
  },
  {
    path: RoutePaths.members,
    loadChildren: async () => (await import('@pages/members/members.routes')).membersRoutes,
  },
  {
    path: RoutePaths.roles,
    canActivate: [requireViewRight('roles')],
    loadChildren: async () => (await import('@pages/roles/roles-page.routes')).rolesPageRoutes,
  },
  {
    path: RoutePaths.statuses,
    canActivate: [requireViewRight('statuses')],
    canDeactivate: [discardStatusesChangesGuard],
    loadComponent: async () =>
      (await import('@pages/statuses/statuses-page.component')).StatusesPageComponent,
  },
  {
    path: '**',
    canActivate: [RedirectionGuardFn],
    loadComponent: async () => (await import('@ui-kit/null.component')).NullComponent,
  },
];

export const routes: Routes = [
  componentsRoute,
  {
    path: '',
    canMatch: [readAddress],
    canActivate: [AuthGuard],
    children: [
      {
        path: RoutePaths.onboarding,
        loadChildren: async () =>
          (await import('@pages/onboarding/onboarding-page.routes')).onboardingRoutes,
      },
      { path: '', canActivateChild: [OnboardingGuard], children: pages },
    ],
  },
];
