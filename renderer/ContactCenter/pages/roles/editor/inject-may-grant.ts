import { inject } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';
import type { MayGrant } from '../permissions/option-area.model';

/** Nobody can grant a right that they don't hold themselves. The answer follows their rights. */
export function injectMayGrant(): MayGrant {
  const accessControlService = inject(AccessControlService);
  return (...rights) =>
    rights.every(([action, scope]) => accessControlService.isAllowed(action, scope));
}
