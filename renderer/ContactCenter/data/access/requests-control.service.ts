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
    const kind = scopes.find((scope) => scope === 'call' || scope === 'msg');
    if (!kind) return false;
    const journal = kind === 'call' ? 'journal:calls' : 'journal:messages';
    return scopes.some((scope) => this.isOwnerAllowed(scope, journal));
  }

  private isOwnerAllowed(scope: string, journal: string): boolean {
    const separator = scope.indexOf(':');
    const owner = scope.slice(separator + 1);
    const isAllowed = (path: string) => this.accessControlService.isAllowed('full', path);
    switch (scope.slice(0, separator)) {
      case 'bn':
        return isAllowed(`${journal}:bn${owner}`) || isAllowed(`${journal}:bna${owner}`);
      case 'uid':
        return owner === this.configStateQuery.getValue().profile?.userGuid;
      case 'grid':
        // Workgroups have no scope for messages, so the scope for calls applies to messages too.
        return owner !== 'empty' && isAllowed(`journal:calls:grid+${owner}`);
      default:
        return false;
    }
  }
}
