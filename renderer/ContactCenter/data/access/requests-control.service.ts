import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';
import { ConfigStateQuery } from '@core/config/config-state.query';

/** Decides which calls and messages the user may see. */
@Service()
export class RequestsControlService {
  private readonly accessControlService = inject(AccessControlService);
  private readonly configStateQuery = inject(ConfigStateQuery);

  /** Whether the user sees only their own calls and messages. */
  isPersonalRecent(): boolean {
    return !this.accessControlService.isAllowed('full', 'contact:interactions');
  }

  /**
   * Whether the user may see a call or message. `scopes` contains its kind, "call" or "msg", and
   * its owners, such as "uid:GUID".
   */
  hasRequestAccess(scopes: readonly string[]): boolean {
    const requestKind = scopes.find((scope) => scope === 'call' || scope === 'msg');
    if (!requestKind) return false;
    const journal = requestKind === 'call' ? 'journal:calls' : 'journal:messages';
    return scopes.some((scope) => this.mayViewRequestsOf(scope, journal));
  }

  /** `owner` is a business number, a user or a workgroup, such as "uid:GUID". */
  private mayViewRequestsOf(owner: string, journal: string): boolean {
    const separatorIndex = owner.indexOf(':');
    const ownerType = owner.slice(0, separatorIndex);
    const ownerId = owner.slice(separatorIndex + 1);
    const isAllowed = (scope: string) => this.accessControlService.isAllowed('full', scope);
    switch (ownerType) {
      case 'bn': {
        const businessNumber = ownerId;
        return (
          isAllowed(`${journal}:bn${businessNumber}`) ||
          isAllowed(`${journal}:bna${businessNumber}`)
        );
      }
      case 'uid': {
        const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
        return ownerId === currentUserGuid;
      }
      case 'grid': {
        const hasWorkgroup = ownerId !== 'empty';
        // Workgroups have no scope of their own for messages.
        const scopeForCallsAndMessages = `journal:calls:grid+${ownerId}`;
        return hasWorkgroup && isAllowed(scopeForCallsAndMessages);
      }
      default:
        return false;
    }
  }
}
