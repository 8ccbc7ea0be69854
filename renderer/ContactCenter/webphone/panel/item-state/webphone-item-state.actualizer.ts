import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { combineLatest, distinctUntilChanged, filter, map, pairwise, take } from 'rxjs';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { isUserOnOtherCall } from './call-list.model';
import { WebphoneItemQuery } from './webphone-item.query';
import { WebphoneItemStateService } from './webphone-item-state.service';

/** Opens and closes a card's screens when its call changes. */
@Service({ autoProvided: false })
export class WebphoneItemStateActualizer {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneItemService = inject(WebphoneItemStateService);
  private isUserOnOtherCall = false;
  /** Whether to open the campaign details when the user returns to this call. */
  private mustOpenDetailsLater = false;

  constructor() {
    const call$ = this.webphoneItemQuery.selectCall();

    this.webphoneItemQuery.$callid
      .pipe(takeUntilDestroyed())
      .subscribe((callid) => this.resetCard(callid));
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
      .subscribe(() => this.closeConsultantSearch());
    call$
      .pipe(
        map((call) => call?.parties.length ?? 0),
        pairwise(),
        filter(([previousCount, count]) => previousCount > 1 && count < 2),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.collapseAfterConference());
    const calls = inject(WebphoneCallQuery);
    combineLatest([calls.selectAll(), calls.selectActive(), this.webphoneItemQuery.$callid])
      .pipe(
        map(([allCalls, activeCall, callid]) => isUserOnOtherCall(allCalls, activeCall, callid)),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((isOnOtherCall) => {
        this.isUserOnOtherCall = isOnOtherCall;
        if (isOnOtherCall) this.collapseDuringOtherCall();
        else if (this.mustOpenDetailsLater) this.openDetails();
      });
  }

  private resetCard(callid: string | null): void {
    if (callid !== null) return this.webphoneItemService.updateState('small');
    this.webphoneItemService.updateDtmfDigits('');
    this.webphoneItemService.updateState();
  }

  /** Closes the search for a person to consult, because that person now has their own card. */
  private closeConsultantSearch(): void {
    if (this.webphoneItemQuery.callState === 'consultative') {
      this.webphoneItemService.updateCallState(null);
    }
  }

  private openDetails(): void {
    this.mustOpenDetailsLater = this.isUserOnOtherCall;
    if (!this.isUserOnOtherCall) this.webphoneItemService.updateCallState('campaign');
  }

  /**
   * Collapses this card, because it would cover the call that the user is on. The user can still
   * expand the card again.
   */
  private collapseDuringOtherCall(): void {
    const { callid, state, callState } = this.webphoneItemQuery.getValue();
    if (callid === null || state === 'small') return;
    const areDetailsOpen = callState === 'campaign';
    this.mustOpenDetailsLater = areDetailsOpen;
    this.webphoneItemService.updateState('small');
  }

  /** Collapses a card that was expanded to list the people in a conference. */
  private collapseAfterConference(): void {
    const { state, callState } = this.webphoneItemQuery.getValue();
    if (state === 'large' && !callState) this.webphoneItemService.updateState('small');
  }
}
