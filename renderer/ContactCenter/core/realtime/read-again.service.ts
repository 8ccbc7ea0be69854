import { inject, Service } from '@angular/core';
import { filter, merge, Observable, share, tap } from 'rxjs';
import { ACCESS_CONTROL_CONFIG } from '../access-control/access-control.config';
import { AccessControlService } from '../access-control/access-control.service';
import { AuthService } from '../auth/auth.service';
import { RealtimeEventsService, type MissedEvents } from './realtime-events.service';

/** `rights`: those of the user have changed, and what they don't bring any more must go. */
export type ReadAgainReason = MissedEvents | 'rights';

/** Tells everybody who keeps data of the service when events alone can't keep it current. */
@Service()
export class ReadAgainService {
  private readonly accessControlConfig = inject(ACCESS_CONTROL_CONFIG);
  private readonly accessControlService = inject(AccessControlService);
  private readonly authService = inject(AuthService);

  private readonly reasons$: Observable<ReadAgainReason> = merge(
    inject(RealtimeEventsService).missedEvents$,
    this.followRights(),
  ).pipe(
    // Before anybody reads: an access token carries the rights of the time when it was made.
    tap((reason) => reason !== 'start' && this.authService.flushAccessToken()),
    share(),
  );

  /** Emits each time that data must be read again for one of these reasons. */
  on(...reasons: ReadAgainReason[]): Observable<ReadAgainReason> {
    return this.reasons$.pipe(filter((reason) => reasons.includes(reason)));
  }

  private followRights(): Observable<'rights'> {
    return new Observable((subscriber) => {
      let isKnown = !!this.accessControlConfig.scope;
      const handle = this.accessControlService.registerUpdateHandler(() => {
        if (isKnown) subscriber.next('rights');
        isKnown = true; // the first rights come with the configuration, and change nothing
      });
      return () => this.accessControlService.unregisterUpdateHandler(handle);
    });
  }
}
