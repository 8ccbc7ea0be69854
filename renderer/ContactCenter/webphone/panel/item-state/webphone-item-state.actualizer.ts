import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { combineLatest, distinctUntilChanged, filter, map, pairwise, take } from 'rxjs';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { isBehindTalk } from './call-list.model';
import { WebphoneItemQuery } from './webphone-item.query';
import { WebphoneItemStateService } from './webphone-item-state.service';

/** Keeps a card in step with its call. */
@Service({ autoProvided: false })
export class WebphoneItemStateActualizer {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneItemService = inject(WebphoneItemStateService);
  private isBehind = false;
  /** The details of a campaign call open when the user has come back to it. */
  private areDetailsDue = false;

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
      .subscribe(() => this.openDetails());
    call$
      .pipe(
        filter((call) => call?.campaign?.status === 'wrapup'),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.openDetails());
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
    const calls = inject(WebphoneCallQuery);
    combineLatest([calls.selectAll(), calls.selectActive(), this.webphoneItemQuery.$callid])
      .pipe(
        map((situation) => isBehindTalk(...situation)),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((isBehind) => {
        this.isBehind = isBehind;
        if (isBehind) this.makeRoom();
        else if (this.areDetailsDue) this.openDetails();
      });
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

  private openDetails(): void {
    this.areDetailsDue = this.isBehind;
    if (!this.isBehind) this.webphoneItemService.updateCallState('campaign');
  }

  /** A large card would hide the client with whom the user talks. The user can still unfold it. */
  private makeRoom(): void {
    const { callid, state, callState } = this.webphoneItemQuery.getValue();
    if (callid === null || state === 'small') return;
    this.areDetailsDue = callState === 'campaign';
    this.webphoneItemService.updateState('small');
  }

  /** The list of members has nothing left to show. */
  private leaveConference(): void {
    const { state, callState } = this.webphoneItemQuery.getValue();
    if (state === 'large' && !callState) this.webphoneItemService.updateState('small');
  }
}
