import { Service } from '@angular/core';
import { type Observable, of } from 'rxjs';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';

/** A call that the softphone held before its present one. */
export type PreviousCall = {
  guid: string;
  hasEnded: boolean;
  /** "supervisor-switch" when the supervisor went on to another mode. */
  idleReason?: string;
};

/** The campaign call that the user is wrapping up since `start`. */
export type ActiveWrapUp = { start: IsoText; timeInSec: number };

/** The softphone as the data layer uses it. Without a softphone, there are no calls. */
@Service({ factory: () => noCalls })
export abstract class SoftphoneCalls {
  /** Emits the supervision mode of the active call. */
  abstract readonly supervisionMode$: Observable<SessionSupervisionMode | null>;
  abstract readonly previousCall$: Observable<PreviousCall | null>;
  /** The numbers of all parties on the phone. */
  abstract readonly connectedPhoneNumbers$: Observable<readonly string[]>;
  abstract readonly wrapUp$: Observable<ActiveWrapUp | null>;
}

const noCalls: SoftphoneCalls = {
  supervisionMode$: of(null),
  previousCall$: of(null),
  connectedPhoneNumbers$: of([]),
  wrapUp$: of(null),
};
