import type { Session } from 'electron';
import { environment } from '../../environment';
import { isUnder } from '../page-origin/origin.model';
import { mayOpenExternally } from './external-links';

const ownPermissions = ['media', 'geolocation', 'geolocation-approximate', 'notifications'];

/**
 * Only the application's own page gets the permissions in `ownPermissions`. All other permissions
 * are granted to every page.
 */
const isPermitted = (permission: string, address: string): boolean =>
  !ownPermissions.includes(permission) || isUnder(address, environment.application.internalOrigin);

/** Without these handlers, Electron would grant every permission to every page and frame. */
export function limitPermissions(session: Session): void {
  session.setPermissionCheckHandler((_contents, permission, origin) =>
    isPermitted(permission, origin),
  );
  session.setPermissionRequestHandler((_contents, permission, respond, details) => {
    if (permission !== 'openExternal') {
      respond(isPermitted(permission, details.requestingUrl));
      return;
    }
    const externalUrl = 'externalURL' in details ? details.externalURL : undefined;
    const logTag = '[Permissions.LimitPermissions]:';
    respond(mayOpenExternally(externalUrl ?? '', logTag));
  });
}
