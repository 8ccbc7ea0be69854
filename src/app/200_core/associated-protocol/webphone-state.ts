import { BehaviorSubject, type Observable } from 'rxjs';

type State = {
  /** The softphone of the current main page has its line. */
  isInitialized: boolean;
  waitedNumber: string | null;
  /** When it came, in ms. */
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

  /** A newer number takes the place of one that still waits. */
  static updateWaitedNumber(waitedNumber: string | null): void {
    this.state$.next({ ...this.state$.value, waitedNumber, waitedSince: Date.now() });
  }
}
