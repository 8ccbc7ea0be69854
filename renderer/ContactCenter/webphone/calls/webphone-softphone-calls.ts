import { inject, Service } from '@angular/core';
import { type PreviousCall, type SoftphoneCalls } from '@data/live-calls/softphone-calls';
import { distinctUntilChanged, map } from 'rxjs';
import type { WebphoneCall } from './webphone-call.model';
import { WebphoneCallQuery } from './webphone-call.query';

/** What the data layers ask of the softphone. */
@Service()
export class WebphoneSoftphoneCalls implements SoftphoneCalls {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);

  readonly supervisionMode$ = this.webphoneCallQuery.selectActive().pipe(
    map((call) => call?.supervision.command ?? null),
    distinctUntilChanged(),
  );
  readonly previousCall$ = this.webphoneCallQuery
    .selectPreviousCall()
    .pipe(map((call) => call && toPreviousCall(call)));
  readonly connectedPhoneNumbers$ = this.webphoneCallQuery.selectConnectedPhoneNumbers();
}

const toPreviousCall = ({ guid, idleDate, idleReason }: WebphoneCall): PreviousCall => ({
  guid: guid ?? '',
  hasEnded: !!idleDate,
  idleReason: idleReason?.name,
});
