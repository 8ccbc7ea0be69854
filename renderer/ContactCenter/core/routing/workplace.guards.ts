import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { AccessControlService } from '../access-control/access-control.service';
import { LoginRedirectService } from './login-redirect.service';
import { RoutePaths } from './route-paths.model';

const workplaces = [
  { scope: 'contactcenter:supervisor', path: RoutePaths.supervisorWorkplace },
  { scope: 'contactcenter:agent', path: RoutePaths.agentWorkplace },
];

/**
 * Returns the path of the supervisor workplace if the user may open it. Otherwise, returns the path
 * of the agent workplace, or undefined if the user may open neither.
 */
const findWorkplace = () => {
  const accessControlService = inject(AccessControlService);
  return workplaces.find(({ scope }) => accessControlService.isAllowed('view', scope))?.path;
};

export const SupervisorWorkplaceGuard: CanActivateFn = () => {
  const path = findWorkplace();
  if (!path) {
    return inject(LoginRedirectService).refuseAccess(
      '[SupervisorWorkplaceGuard.CanActivateForbidden]:',
    );
  }
  return path === RoutePaths.supervisorWorkplace || inject(Router).createUrlTree(['/', path]);
};

/** Redirects unknown URLs to the user's workplace. */
export const RedirectionGuardFn: CanActivateFn = () => {
  const path = findWorkplace();
  return path
    ? inject(Router).createUrlTree(['/', path])
    : inject(LoginRedirectService).refuseAccess('RedirectionGuardFn:');
};

/** Creates a guard that redirects users without the right to view the scope to the start page. */
export const requireViewRight =
  (scope: string): CanActivateFn =>
  () =>
    inject(AccessControlService).isAllowed('view', scope) || inject(Router).createUrlTree(['/']);
