import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallInProgressError } from '../state/webphone-error.model';

export type WebphoneThirdMessage =
  { event: 'expand'; data: { number: string } } | { event: 'collapse' };

/** Lets any page open the softphone's dial pad. */
@Service()
export class WebphoneThirdMethodsController {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly _message$ = new Subject<WebphoneThirdMessage>();
  readonly message$ = this._message$.asObservable();

  /** Opens the dial pad. Throws if there is any call, including a call in wrap-up. */
  async expand(number: string): Promise<void> {
    if (this.webphoneCallQuery.getCount() > 0) throw new WebphoneCallInProgressError();
    this._message$.next({ event: 'expand', data: { number } });
  }

  async collapse(): Promise<void> {
    this._message$.next({ event: 'collapse' });
  }
}
