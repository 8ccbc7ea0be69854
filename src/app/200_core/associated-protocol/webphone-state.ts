import { BehaviorSubject, type Observable } from 'rxjs';

type State = {
  /** Whether the softphone of the current main page has reported that it is ready to dial. */
  isInitialized: boolean;
  waitedNumber: string | null;
  /** When the user clicked the link with `waitedNumber`, in ms since 1970. */
  waitedSince: number;
};

export class WebphoneState {
  private static readonly state$ = new BehaviorSubject<State>({
    isInitialized: false,
    waitedNumber: null,
    waitedSince: 0,
  });

  static getValue(): Readonly<State> {
    return { ...this.state$.value };
  }

  static select(): Observable<Readonly<State>> {
    return this.state$.asObservable();
  }

  static updateInitializedState(isInitialized: boolean): void {
    this.state$.next({ ...this.state$.value, isInitialized });
  }

  /**
   * Stores the number of a clicked phone link until the softphone is ready. Replaces any earlier
   * number.
   */
  static updateWaitedNumber(waitedNumber: string | null): void {
    this.state$.next({ ...this.state$.value, waitedNumber, waitedSince: Date.now() });
  }
}
