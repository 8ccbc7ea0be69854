import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { isSameList } from '@core/store/follow';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { BusinessNumbersSelectorComponent } from '@data/business-numbers/business-numbers-selector.component';
import { BusinessNumbersService } from '@data/business-numbers/business-numbers.service';
import { PlainFilterItemComponent } from '@ui-kit/filters/plain-filter-item.component';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { CampaignEditorAnalytics } from '../../analytics/campaign-editor-analytics';
import { CampaignEditorQuery } from '../state/campaign-editor.query';
import { CampaignEditorService } from '../state/campaign-editor.service';
import { CampaignEditorStepSettingsComponent } from './campaign-editor-step-settings.component';

/** When the campaign calls, and from which numbers. */
@Component({
  selector: 'app-campaign-editor-step-general',
  imports: [
    BusinessNumbersSelectorComponent,
    CampaignEditorStepSettingsComponent,
    PlainFilterItemComponent,
    ScrollableContainerComponent,
  ],
  templateUrl: './campaign-editor-step-general.component.html',
  styleUrl: './campaign-editor-step-general.component.scss',
  host: { '[class.compact]': 'compact()' },
})
export class CampaignEditorStepGeneralComponent {
  readonly loading = input(false, { transform: booleanAttribute });
  readonly compact = input(false, { transform: booleanAttribute });

  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly campaignEditorAnalytics = inject(CampaignEditorAnalytics);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly businessNumbersService = inject(BusinessNumbersService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  protected readonly LOCAL_PRESENCE_TOOLTIP =
    "<p>When enabled, the feature uses only business numbers that match the contact's location, so some selected numbers may not be used. Calls are distributed evenly among matching numbers.</p><p>If no match is found, the Auto dialer uses all selected numbers, but this may hurt business numbers' reputation and lower answer rates.</p><p>To maximize effectiveness, it is recommended to purchase additional numbers that match contact locations and keep this feature enabled.</p>";
  protected readonly localPresenceLabel = {
    main: 'Local presence',
    sub: "Selects the best business number based on the contact's area code",
  };

  private readonly settings = toSignal(
    this.campaignEditorQuery.selectUpdate(({ generalSettings }) => generalSettings),
  );
  protected readonly numbers = computed(() => this.settings()?.businessNumbers ?? []);
  protected readonly isLocalPresenceOn = computed(() => !!this.settings()?.localPresence);

  protected onBnChanged(numbers: readonly string[]): void {
    this.campaignEditorService.setNumbers(numbers);
  }

  protected changeLocalPresence(isOn: boolean): void {
    this.campaignEditorService.setLocalPresence(isOn);
    this.campaignEditorAnalytics.sendToggleLocalPresence(isOn);
  }

  protected async reloadPhones(): Promise<void> {
    const before = this.businessNumbersQuery.getValue().ids;
    const reload = this.businessNumbersService.reload(false);
    this.campaignEditorAnalytics.sendRefreshBnList();
    if (!(await reload)) return;
    this.toastNotificationsService.openSuccess('Business number list refreshed successfully.');
    if (isSameList(before, this.businessNumbersQuery.getValue().ids)) return;
  }
}
