import { inject, Service } from '@angular/core';
import { defer, filter, merge, Observable, share, skip, Subject, tap } from 'rxjs';
import { ACCESS_CONTROL_CONFIG } from '../access-control/access-control.config';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { RealtimeEventsService, type MissedEvents } from './realtime-events.service';

/**
 * - `access`: the service has sent the user's rights. Even if they are unchanged, the user may have
 *   different business numbers now.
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
    const updates$ = new Observable<'rights'>((subscriber) => {
      const handle = this.accessControlService.registerUpdateHandler(() =>
        subscriber.next('rights'),
      );
      return () => this.accessControlService.unregisterUpdateHandler(handle);
    });
    return defer(() => {
      // Skips the update that sets the initial rights, because nothing has changed yet.
      const willFirstUpdateSetInitialRights = !this.accessControlConfig.scope;
      return willFirstUpdateSetInitialRights ? updates$.pipe(skip(1)) : updates$;
    });
  }
}
