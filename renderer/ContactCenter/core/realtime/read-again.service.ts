import { inject, Service } from '@angular/core';
import { filter, merge, Observable, share, Subject, tap } from 'rxjs';
import { ACCESS_CONTROL_CONFIG } from '../access-control/access-control.config';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { RealtimeEventsService, type MissedEvents } from './realtime-events.service';

/**
 * `access`: the service has announced the user's access. Their business numbers may have changed
 * even if their rights are the same. `rights`: the rights have changed. Data that they no longer
 * permit must be removed.
 */
export type ReadAgainReason = MissedEvents | 'access' | 'rights';

/**
 * Tells the stores when their data must be loaded again, because events alone can't keep it
 * current.
 */
@Service()
export class ReadAgainService {
  private readonly accessControlConfig = inject(ACCESS_CONTROL_CONFIG);
  private readonly accessControlService = inject(AccessControlService);
  private readonly authService = inject(AuthService);
  private readonly accessUpdates$ = new Subject<'access'>();

  private readonly reasons$: Observable<ReadAgainReason> = merge(
    inject(RealtimeEventsService).missedEvents$,
    this.accessUpdates$,
    this.followRights(),
  ).pipe(
    // An access token contains the rights at the time of its creation. It must be replaced before data
    // is loaded.
    tap((reason) => reason !== 'start' && this.authService.flushAccessToken()),
    share(),
  );

  /** Emits when data must be loaded again for one of these reasons. */
  on(...reasons: ReadAgainReason[]): Observable<ReadAgainReason> {
    return this.reasons$.pipe(filter((reason) => reasons.includes(reason)));
  }

  announceAccessUpdate(): void {
    this.accessUpdates$.next('access');
  }

  private followRights(): Observable<'rights'> {
    return new Observable((subscriber) => {
      let isKnown = !!this.accessControlConfig.scope;
      const handle = this.accessControlService.registerUpdateHandler(() => {
        if (isKnown) subscriber.next('rights');
        isKnown = true; // The first rights come with the configuration and are not a change.
      });
      return () => this.accessControlService.unregisterUpdateHandler(handle);
    });
  }
}
