import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, filter, map, pairwise, take } from 'rxjs';
import { isTalking } from '../../calls/call-rules.model';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { WebphoneItemQuery } from './webphone-item.query';
import { WebphoneItemStateService } from './webphone-item-state.service';

/** Keeps a card in step with its call. */
@Service({ autoProvided: false })
export class WebphoneItemStateActualizer {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneItemService = inject(WebphoneItemStateService);

  constructor() {
    const call$ = this.webphoneItemQuery.selectCall();

    this.webphoneItemQuery.$callid
      .pipe(takeUntilDestroyed())
      .subscribe((callid) => this.begin(callid));
    call$
      .pipe(
        map((call) => call?.direction === 'Outcamp'),
        distinctUntilChanged(),
        filter((isCampaign) => isCampaign),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.webphoneItemService.updateCallState('campaign'));
    call$
      .pipe(
        filter((call) => call?.campaign?.status === 'wrapup'),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.webphoneItemService.updateCallState('campaign'));
    call$
      .pipe(
        map((call) => !!call?.consultativeReferenceId),
        distinctUntilChanged(),
        filter((isConsulting) => isConsulting),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.leaveDialling());
    call$
      .pipe(
        map((call) => call?.parties.length ?? 0),
        pairwise(),
        filter(([before, now]) => before > 1 && now < 2),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.leaveConference());
    inject(WebphoneCallQuery)
      .selectActive()
      .pipe(
        map((call) => !!call && isTalking(call) && call.callid !== this.webphoneItemQuery.callid),
        distinctUntilChanged(),
        filter((isBehind) => isBehind),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.makeRoom());
  }

  private begin(callid: string | null): void {
    if (callid !== null) return this.webphoneItemService.updateState('small');
    this.webphoneItemService.updateDtmfDigits('');
    this.webphoneItemService.updateState();
  }

  /** The consultant has been called, and has a card of their own. */
  private leaveDialling(): void {
    if (this.webphoneItemQuery.callState === 'consultative') {
      this.webphoneItemService.updateCallState(null);
    }
  }

  /**
   * The user talks on another card. Here the keys are dead and would hide who waits, but the outcome
   * of a campaign call can still be chosen.
   */
  private makeRoom(): void {
    const { callid, state, callState } = this.webphoneItemQuery.getValue();
    if (callid !== null && state === 'large' && callState !== 'campaign') {
      this.webphoneItemService.updateState('small');
    }
  }

  /** The list of members has nothing left to show. */
  private leaveConference(): void {
    const { state, callState } = this.webphoneItemQuery.getValue();
    if (state === 'large' && !callState) this.webphoneItemService.updateState('small');
  }
}
