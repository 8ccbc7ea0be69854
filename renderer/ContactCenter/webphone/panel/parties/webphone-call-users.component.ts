/*
 * Prepares what a card shows about the people on its call: their names, the icon size and whether
 * the client is on the do-not-call list. The data flows from WebphoneItemQuery through parties
 * into the names and the campaign check. The only way back is updateDoNotCall, which goes to the
 * campaign controller instead of the item state.
 */
import { BreakpointObserver } from '@angular/cdk/layout';
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserIconSize } from '@data/people/user-icon.model';
import { UsersQuery } from '@data/users/users.query';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { createTargetParty } from '../../calls/call-party.model';
import { WebphoneCampaignController } from '../../controllers/webphone-campaign.controller';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { isCampaignNumber } from '../number/campaign-number.model';
import { WebphoneNumberComponent } from '../number/webphone-number.component';
import { getPartyName, getPartyNameOrNumber } from '../../calls/party-name.model';
import { WebphoneCallUsersMenuComponent } from './webphone-call-users-menu.component';

@Component({
  selector: 'app-webphone-call-users',
  imports: [
    CutTextDirective,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    PhonePipe,
    UserIconComponent,
    WebphoneCallUsersMenuComponent,
    WebphoneNumberComponent,
  ],
  templateUrl: './webphone-call-users.component.html',
  styleUrl: './webphone-call-users.component.scss',
})
export class WebphoneCallUsersComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneCampaignController = inject(WebphoneCampaignController);

  private readonly currentUser = toSignal(inject(UsersQuery).current$);
  private readonly isWide = toSignal(inject(BreakpointObserver).observe('(min-width: 1601px)'));
  /**
   * The icon is larger from a width of 1601px. The optional chaining covers the undefined that
   * toSignal may start with.
   */
  protected readonly iconSize = computed(() =>
    this.isWide()?.matches ? UserIconSize.Medium : UserIconSize.PreMedium,
  );

  protected readonly isActiveCall = this.webphoneItemQuery.isActiveCall;
  /** The people on the call. In a conference, this includes the user. */
  protected readonly parties = computed(() => {
    const call = this.webphoneItemQuery.call();
    // A call with one other party keeps its single entry, while two other parties give three
    // entries. The user is appended last, so the first entry is still another party, which the
    // campaign check below relies on.
    if (!call || call.parties.length < 2) return call?.parties ?? [];
    return [...call.parties, createTargetParty({ number: call.target.number }, this.currentUser())];
  });
  /**
   * Parties with neither a name nor a number are left out, so indexes in this list may not match
   * those in parties.
   */
  protected readonly names = computed(() =>
    this.parties()
      .map((party) => ({ text: getPartyNameOrNumber(party), isNumber: !getPartyName(party) }))
      .filter(({ text }) => text),
  );
  private readonly isLarge = computed(() => this.webphoneItemQuery.item().state === 'large');
  /** Whether to show only the number of people, because the expanded card lists their names. */
  protected readonly isConferenceShortView = computed(
    () => this.isLarge() && !this.webphoneItemQuery.item().callState,
  );
  protected readonly hasMenu = computed(() => this.isActiveCall() && !this.isLarge());

  /**
   * Checks only the first party, also in a conference. Inside the function, the bare name refers
   * to the import and not to this field.
   */
  protected readonly isCampaignNumber = computed(() =>
    isCampaignNumber(this.webphoneItemQuery.call(), this.parties()[0]?.number ?? ''),
  );
  /**
   * The flag belongs to the client whom the campaign has called, so it is ignored if the first
   * party is somebody else, such as a colleague.
   */
  protected readonly doNotCall = computed(
    () => this.isCampaignNumber() && !!this.webphoneItemQuery.call()?.campaign?.doNotCall,
  );
  protected readonly getPartyName = getPartyName;
  protected readonly getPartyNameOrNumber = getPartyNameOrNumber;

  protected updateDoNotCall(doNotCall: boolean): void {
    const { callid } = this.webphoneItemQuery;
    // Fails loudly instead of passing the controller an update that belongs to no call.
    if (!callid) throw new Error('[WebphoneCallUsersComponent.UpdateDoNotCall]: Callid not found');
    this.webphoneCampaignController.updateDoNotCallData(callid, doNotCall);
  }
}
