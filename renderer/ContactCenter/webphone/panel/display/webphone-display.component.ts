import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { LegacyRoutePaths, RoutePaths } from '@core/routing/route-paths.model';
import { PROFILE_PATH } from '@core/routing/user-paths';
import { BusinessNumbersAccessService } from '@data/access/business-numbers-access.service';
import { ProfileAccessService } from '@data/access/profile-access.service';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { isCampaignCall } from '../../calls/call-rules.model';
import { WebphoneCampaignComponent } from '../campaign/webphone-campaign.component';
import { WebphoneContactScreenComponent } from '../contacts/webphone-contact-screen.component';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneDisplayInfoComponent } from './webphone-display-info.component';
import { WebphoneDisplaySkeletonComponent } from './webphone-display-skeleton.component';

/** The upper part of an expanded card, with the contact list, the campaign details or a notice. */
@Component({
  selector: 'app-webphone-display',
  imports: [
    RouterLink,
    WebphoneCampaignComponent,
    WebphoneContactScreenComponent,
    WebphoneDisplayInfoComponent,
    WebphoneDisplaySkeletonComponent,
  ],
  templateUrl: './webphone-display.component.html',
  styleUrl: './webphone-display.component.scss',
})
export class WebphoneDisplayComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);

  protected readonly mayEditProfile = inject(ProfileAccessService).mayEditProfile();
  protected readonly mayAddBn = inject(BusinessNumbersAccessService).mayAdd();
  protected readonly emergencyLink = inject(PROFILE_PATH);
  protected readonly businessNumbersLink = `/${RoutePaths.legacy}/${LegacyRoutePaths.numbers}`;

  private readonly hasCall = computed(() => this.webphoneItemQuery.item().callid !== null);
  private readonly isWebphoneLoading = toSignal(this.webphoneItemQuery.webphoneLoading$, {
    initialValue: true,
  });
  /**
   * Whether to show the loading placeholder. Always false during a call, so that a reload doesn't
   * hide the campaign details or the contact list.
   */
  protected readonly isLoading = computed(() => !this.hasCall() && this.isWebphoneLoading());
  protected readonly isEmergencyAddressRequired = inject(ConfigStateQuery).selectSignal(
    (config) => !!config.getValue().webPhoneSettings?.isEmergencyAddressRequired,
  );
  /** True only if the business numbers have loaded and the user has none. */
  protected readonly isBusinessNumbersEmpty = inject(BusinessNumbersQuery).selectSignal(
    (numbers) => numbers.getHasCache() && numbers.getCount() === 0,
  );
  protected readonly showCampaignInfo = computed(() => {
    const call = this.webphoneItemQuery.call();
    return !!call && isCampaignCall(call) && this.webphoneItemQuery.item().callState === 'campaign';
  });
  protected readonly showContactScreen = computed(
    () => this.hasCall() || (!this.isEmergencyAddressRequired() && !this.isBusinessNumbersEmpty()),
  );
}
