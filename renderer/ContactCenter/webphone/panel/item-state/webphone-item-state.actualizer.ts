import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { combineLatest, distinctUntilChanged, filter, map, pairwise, take } from 'rxjs';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { isBehindTalk } from './call-list.model';
import { WebphoneItemQuery } from './webphone-item.query';
import { WebphoneItemStateService } from './webphone-item-state.service';

/** Opens and closes a card's screens when its call changes. */
@Service({ autoProvided: false })
export class WebphoneItemStateActualizer {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneItemService = inject(WebphoneItemStateService);
  private isBehind = false;
  /** Whether to open the campaign details when the user returns to this call. */
  private areDetailsDue = false;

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
        map((situation) => isBehindTalk(...situation)),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((isBehind) => {
        this.isBehind = isBehind;
        if (isBehind) this.collapseBehindCall();
        else if (this.areDetailsDue) this.openDetails();
      });
  }

  private resetCard(callid: string | null): void {
    if (callid !== null) return this.webphoneItemService.updateState('small');
    this.webphoneItemService.updateDtmfDigits('');
    this.webphoneItemService.updateState();
  }

  /** Closes the search for a person to consult. That person has been called and now has their own card. */
  private closeConsultantSearch(): void {
    if (this.webphoneItemQuery.callState === 'consultative') {
      this.webphoneItemService.updateCallState(null);
    }
  }

  private openDetails(): void {
    this.areDetailsDue = this.isBehind;
    if (!this.isBehind) this.webphoneItemService.updateCallState('campaign');
  }

  /**
   * Collapses this card, because it would cover the call on which the
   * user is talking. The user can still expand it again.
   */
  private collapseBehindCall(): void {
    const { callid, state, callState } = this.webphoneItemQuery.getValue();
    if (callid === null || state === 'small') return;
    this.areDetailsDue = callState === 'campaign';
    this.webphoneItemService.updateState('small');
  }

  /**
   * Collapses a card that was expanded to list the people in a
   * conference, because only one of them is left.
   */
  private collapseAfterConference(): void {
    const { state, callState } = this.webphoneItemQuery.getValue();
    if (state === 'large' && !callState) this.webphoneItemService.updateState('small');
  }
}
