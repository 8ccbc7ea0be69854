import { Service } from '@angular/core';
import { type Observable, of } from 'rxjs';

/** The campaign call that the user is wrapping up since `start`, an ISO text. */
export type ActiveWrapUp = { start: string; timeInSec: number };

/** What the statuses ask of the softphone. Until it provides an answer there is no such call. */
@Service({ factory: () => ({ active$: of(null) }) })
export abstract class SoftphoneWrapUp {
  abstract readonly active$: Observable<ActiveWrapUp | null>;
}
