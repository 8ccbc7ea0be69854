import { Service, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';

/** Whether the line is up. */
@Service()
export class WebphoneSignalStore {
  private readonly _connected = signal(false);
  private readonly _registered = signal(false);
  readonly connected = this._connected.asReadonly();
  readonly registered = this._registered.asReadonly();
  readonly connected$ = toObservable(this.connected);
  readonly registered$ = toObservable(this.registered);

  setConnected(isConnected: boolean): void {
    this._connected.set(isConnected);
  }

  setRegistered(isRegistered: boolean): void {
    this._registered.set(isRegistered);
  }
}
