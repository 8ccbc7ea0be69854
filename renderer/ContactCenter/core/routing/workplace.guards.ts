import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { AccessControlService } from '../access-control/access-control.service';
import { WINDOW_CONFIG } from '../platform/window';
import { LoginRedirectService } from './login-redirect.service';
import { RoutePaths } from './route-paths.model';

const workplaces = [
  { scope: 'contactcenter:supervisor', path: RoutePaths.supervisorWorkplace },
  { scope: 'contactcenter:agent', path: RoutePaths.agentWorkplace },
];

/** The first workplace that the user may enter. */
const findWorkplace = () => {
  const accessControlService = inject(AccessControlService);
  return workplaces.find(({ scope }) => accessControlService.isAllowed('view', scope))?.path;
};

function refuse(tag: string): false {
  const { defaultUrl } = inject(WINDOW_CONFIG);
  console.log(tag, defaultUrl);
  void inject(LoginRedirectService).leaveFor(defaultUrl);
  return false;
}

export const SupervisorWorkplaceGuard: CanActivateFn = () => {
  const path = findWorkplace();
  if (!path) return refuse('[SupervisorWorkplaceGuard.CanActivateForbidden]:');
  return path === RoutePaths.supervisorWorkplace || inject(Router).createUrlTree(['/', path]);
};

/** Every address that leads nowhere leads to the user's workplace. */
export const RedirectionGuardFn: CanActivateFn = () => {
  const path = findWorkplace();
  return path ? inject(Router).createUrlTree(['/', path]) : refuse('RedirectionGuardFn:');
};

/** For pages with a right of their own. */
export const requireViewRight =
  (scope: string): CanActivateFn =>
  () =>
    inject(AccessControlService).isAllowed('view', scope) || inject(Router).createUrlTree(['/']);
