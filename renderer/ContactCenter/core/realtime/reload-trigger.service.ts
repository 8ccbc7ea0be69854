import { inject, Service } from '@angular/core';
import { filter, merge, Observable, share, Subject, tap } from 'rxjs';
import { ACCESS_CONTROL_CONFIG } from '../access-control/access-control.config';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { RealtimeEventsService, type MissedEvents } from './realtime-events.service';

/**
 * - `access`: the service has sent the user's rights again. Even if the rights are the same, the user's
 *   business numbers may have changed.
 * - `rights`: the rights have changed. Data that the user may no longer see must be removed.
 */
export type ReloadReason = MissedEvents | 'access' | 'rights';

/** Notifies stores when they have to reload their data, for example because events were missed. */
@Service()
export class ReloadTriggerService {
  private readonly accessControlConfig = inject(ACCESS_CONTROL_CONFIG);
  private readonly accessControlService = inject(AccessControlService);
  private readonly authService = inject(AuthService);
  private readonly accessUpdates$ = new Subject<'access'>();

  private readonly reasons$: Observable<ReloadReason> = merge(
    inject(RealtimeEventsService).missedEvents$,
    this.accessUpdates$,
    this.selectRightsChanges(),
  ).pipe(
    // A reload needs a new access token, because the old one contains the old rights.
    tap((reason) => {
      if (reason !== 'start') this.authService.flushAccessToken();
    }),
    share(),
  );

  /** Emits when data has to be reloaded for one of these reasons. */
  on(...reasons: ReloadReason[]): Observable<ReloadReason> {
    return this.reasons$.pipe(filter((reason) => reasons.includes(reason)));
  }

  announceAccessUpdate(): void {
    this.accessUpdates$.next('access');
  }

  private selectRightsChanges(): Observable<'rights'> {
    return new Observable((subscriber) => {
      let hasInitialRights = !!this.accessControlConfig.scope;
      const handle = this.accessControlService.registerUpdateHandler(() => {
        if (hasInitialRights) subscriber.next('rights');
        hasInitialRights = true; // The first update comes from the configuration and is not a change.
      });
      return () => this.accessControlService.unregisterUpdateHandler(handle);
    });
  }
}
