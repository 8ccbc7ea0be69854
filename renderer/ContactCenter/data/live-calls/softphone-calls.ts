import { Service } from '@angular/core';
import { type Observable, of } from 'rxjs';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';

/** The call that the softphone is supervising or has intercepted. */
export type Supervision = { guid: string; command: SessionSupervisionMode };

/** The agent's wrap-up after a campaign call. It begins at `start` and lasts `timeInSec`. */
export type ActiveWrapUp = { start: IsoText; timeInSec: number };

/**
 * What the data layer needs to know about the softphone's calls. `webphone.providers.ts` provides
 * the implementation. The default one reports no calls.
 */
@Service({ factory: () => noCalls })
export abstract class SoftphoneCalls {
  /**
   * The call that the user is currently supervising. Becomes null when the supervision ends, but
   * not when only its mode changes.
   */
  abstract readonly supervision$: Observable<Supervision | null>;
  /** The phone numbers that the user's calls are connected to. */
  abstract readonly connectedPhoneNumbers$: Observable<readonly string[]>;
  abstract readonly wrapUp$: Observable<ActiveWrapUp | null>;
}

const noCalls: SoftphoneCalls = {
  supervision$: of(null),
  connectedPhoneNumbers$: of([]),
  wrapUp$: of(null),
};
