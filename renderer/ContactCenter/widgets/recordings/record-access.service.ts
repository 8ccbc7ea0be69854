import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import { firstValueFrom } from 'rxjs';

/** Checks whether the user still has access to a recording that the page already shows. */
@Service()
export class RecordAccessService {
  private readonly communicationsQuery = inject(CommunicationsQuery);
  private readonly communicationsService = inject(CommunicationsService);

  /**
   * Subscribes when the service is created, because the query doesn't notice changes to the user's
   * rights before its first subscription.
   */
  private readonly areChecksRequired = toSignal(
    this.communicationsQuery.select('accessChecksRequired'),
  );

  /**
   * Returns whether the user has access. Asks the backend only if the user's rights have changed
   * since the page was loaded, and doesn't ask again after the backend has denied access. If the
   * request fails, shows a toast and throws.
   */
  async checkAccess(requestGuid: string): Promise<boolean> {
    if (!this.areChecksRequired()) return true;
    const wasBlockedBefore = await this.isBlocked(requestGuid);
    if (wasBlockedBefore) return false;
    await this.communicationsService.updateRequestAccessState(requestGuid);
    const isBlockedNow = await this.isBlocked(requestGuid);
    return !isBlockedNow;
  }

  private isBlocked(requestGuid: string): Promise<boolean> {
    return firstValueFrom(
      this.communicationsQuery.selectRequestBlocked(requestGuid, { waitForLoading: true }),
    );
  }
}
