import { inject } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';
import type { MayGrant } from '../permissions/option-area.model';

/**
 * Returns a function that checks whether the signed-in user may grant certain rights. Users can
 * only grant rights that they have themselves.
 */
export function injectMayGrant(): MayGrant {
  const accessControlService = inject(AccessControlService);
  return (...rights) =>
    rights.every(([action, scope]) => accessControlService.isAllowed(action, scope));
}
