import type { Route, Routes } from '@angular/router';
import { AuthGuard, startConfiguration } from '@core/routing/auth.guard';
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

const placeholder = (path: string, title: string): Route => ({
  path,
  data: { title },
  // Links lead to the pages below it, too.
  children: [
    {
      path: '**',
      loadComponent: async () =>
        (await import('./placeholder-page.component')).PlaceholderPageComponent,
    },
  ],
});

const pages: Routes = [
  {
    path: RoutePaths.agentWorkplace,
    loadChildren: async () =>
      (await import('@pages/agent/agent-workplace-page.routes')).agentWorkplaceRoutes,
  },
  {
    path: RoutePaths.supervisorWorkplace,
    canActivate: [SupervisorWorkplaceGuard],
    loadChildren: async () =>
      (await import('@pages/supervisor/supervisor-workplace-page.routes'))
        .supervisorWorkplaceRoutes,
  },
  placeholder(RoutePaths.reports, 'Reports'),
  {
    path: RoutePaths.powerDialer,
    loadChildren: async () => (await import('@pages/dialer/dialer.routes')).powerDialerRoutes,
  },
  {
    path: RoutePaths.legacy,
    canMatch: [DesktopNavigationGuard],
    loadChildren: async () => (await import('@pages/legacy/legacy-page.routes')).legacyPageRoutes,
  },
  placeholder(RoutePaths.members, 'Members'),
  { ...placeholder(RoutePaths.roles, 'Roles'), canActivate: [requireViewRight('roles')] },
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
    canMatch: [startConfiguration],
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
