/*
 * Links the campaign editor's state to the controls for business numbers and local presence. The
 * displayed values are signals derived from the edited campaign's settings, the account's numbers
 * and the local presence store, and the handlers write through `CampaignEditorService` instead of
 * changing those signals. Selecting other numbers, or reloading an account list that turns out to
 * differ, also starts a coverage synchronization. Errors from synchronizing and from the report
 * end in this class, so neither breaks the action that started it.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { diffByKey } from '@core/utils/array-utils.model';
import { SingleRun } from '@core/utils/task-queues.model';
import {
  ADD_MISSING_NUMBERS_NOTICE,
  ADD_NUMBERS_NOTICE,
  LOCAL_PRESENCE_SUGGESTION,
} from '@data/business-numbers/business-number-rules.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { BusinessNumbersSelectorComponent } from '@data/business-numbers/business-numbers-selector.component';
import { BusinessNumbersService } from '@data/business-numbers/business-numbers.service';
import { PlainFilterItemComponent } from '@ui-kit/filters/plain-filter-item.component';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { firstValueFrom } from 'rxjs';
import { CampaignEditorAnalytics } from '../../analytics/campaign-editor-analytics';
import { LocalPresenceService } from '../../local-presence/local-presence.service';
import { LocalPresenceStore } from '../../local-presence/local-presence.store';
import { CampaignEditorQuery } from '../state/campaign-editor.query';
import { CampaignEditorService } from '../state/campaign-editor.service';
import { LocalPresenceSynchronizer } from '../state/local-presence-synchronizer';
import { CampaignEditorStepSettingsComponent } from './campaign-editor-step-settings.component';

/** The step where the user sets when the campaign calls people, and from which numbers. */
@Component({
  selector: 'app-campaign-editor-step-general',
  imports: [
    BusinessNumbersSelectorComponent,
    CampaignEditorStepSettingsComponent,
    IconInfoComponent,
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
  private readonly localPresenceService = inject(LocalPresenceService);
  private readonly localPresenceStore = inject(LocalPresenceStore);
  private readonly localPresenceSynchronizer = inject(LocalPresenceSynchronizer);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly businessNumbersService = inject(BusinessNumbersService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  /**
   * The text contains HTML paragraphs, so whatever displays it has to render HTML. As plain text,
   * the tags would be visible.
   */
  protected readonly LOCAL_PRESENCE_TOOLTIP =
    "<p>When enabled, the feature uses only business numbers that match the contact's location, so some selected numbers may not be used. Calls are distributed evenly among matching numbers.</p><p>If no match is found, the Auto dialer uses all selected numbers, but this may hurt business numbers' reputation and lower answer rates.</p><p>To maximize effectiveness, it is recommended to purchase additional numbers that match contact locations and keep this feature enabled.</p>";
  protected readonly localPresenceLabel = {
    main: 'Local presence',
    sub: "Selects the best business number based on the contact's area code",
  };

  /**
   * Undefined until the query emits for the first time, which is why the signals below fall back
   * to an empty list and to false.
   */
  private readonly settings = toSignal(
    this.campaignEditorQuery.selectUpdate(({ generalSettings }) => generalSettings),
  );
  protected readonly numbers = computed(() => this.settings()?.businessNumbers ?? []);
  /**
   * A selection that isn't empty is not enough here: at least one selected number must also remain
   * after `filterExisting`.
   */
  protected readonly hasNumbers = this.businessNumbersQuery.selectSignal(
    (query) => query.filterExisting(this.numbers()).length > 0,
  );
  protected readonly isLocalPresenceOn = computed(() => !!this.settings()?.localPresence);

  private readonly coverage = this.localPresenceStore.state;
  /** Maps each suggested phone number to the hint that is shown next to the number. */
  protected readonly notices = computed(() =>
    Object.fromEntries(
      this.coverage().suggestedBns.map((number) => [number, LOCAL_PRESENCE_SUGGESTION]),
    ),
  );
  /** The number of area codes in the record list without a matching phone number in the account. */
  protected readonly missingCount = computed(() => {
    // The count stays 0 unless usable numbers are selected, local presence is on and the coverage
    // is marked valid. For example, with three entries in `notInAccountAreaCodes` the result is 3,
    // but it drops to 0 as soon as the user turns local presence off, and `addNumberNotice` then
    // returns to the general notice.
    const { valid, notInAccountAreaCodes } = this.coverage();
    return this.hasNumbers() && this.isLocalPresenceOn() && valid
      ? notInAccountAreaCodes.length
      : 0;
  });
  protected readonly download = new SingleRun();
  protected readonly addNumberNotice = computed(() =>
    this.missingCount() > 0 ? ADD_MISSING_NUMBERS_NOTICE : ADD_NUMBERS_NOTICE,
  );

  /**
   * Stores the selection before synchronizing, so that a synchronization reading the editor's
   * state finds the new numbers. The handler doesn't wait for the result, and
   * `synchronizeCoverage` absorbs a rejection, so `void` leaves no unhandled one behind.
   */
  protected onBnChanged(numbers: readonly string[]): void {
    this.campaignEditorService.setNumbers(numbers);
    void this.synchronizeCoverage();
  }

  protected async beginReportDownload(): Promise<void> {
    // The report is passed as a function, not as a running promise, so it starts only when `run`
    // calls it.
    await this.download.run(() => this.downloadReport());
  }

  /**
   * Doesn't synchronize the coverage. `missingCount` and its notice still react, because they read
   * the stored flag through `isLocalPresenceOn`.
   */
  protected changeLocalPresence(isOn: boolean): void {
    this.campaignEditorService.setLocalPresence(isOn);
    this.campaignEditorAnalytics.sendToggleLocalPresence(isOn);
  }

  protected async reloadPhones(): Promise<void> {
    // Must be read before the reload starts, because afterwards the query may already hold the new
    // ids and the comparison below would find no difference.
    const previousNumbers = this.businessNumbersQuery.getValue().ids;
    const reloading = this.businessNumbersService.reload({ skipLoadingIndication: false });
    // Sent while the reload is still running, so the event records the user's request and not its
    // success.
    this.campaignEditorAnalytics.sendRefreshBnList();
    const isReloaded = await reloading;
    if (!isReloaded) return;
    this.toastNotificationsService.openSuccess('Business number list refreshed successfully.');
    const currentNumbers = this.businessNumbersQuery.getValue().ids;
    const { added, removed } = diffByKey(previousNumbers, currentNumbers);
    // The success message appears even if the list is the same as before, but the coverage is
    // synchronized only after a difference. If the ids go from A, B to B, C, then C was added and
    // A was removed, so it runs.
    const haveNumbersChanged = added.length > 0 || removed.length > 0;
    if (haveNumbersChanged) await this.synchronizeCoverage();
  }

  private async downloadReport(): Promise<void> {
    // Takes one snapshot of the edited campaign. Edits made while the report is being prepared
    // don't change the list, the numbers or the name used for it.
    const campaign = await firstValueFrom(this.campaignEditorQuery.selectUpdate());
    this.campaignEditorAnalytics.sendDownloadMissedArea();
    const { businessNumbers = [] } = campaign.generalSettings;
    // Only the first record list is reported. If the campaign has no list, `listId` is undefined
    // and the method ends without a report, as it does without numbers. The analytics event has
    // been sent by then in both cases.
    const [listId] = campaign.recordLists;
    if (!listId || businessNumbers.length === 0) return;
    await this.localPresenceService
      .reportLocalPresence(listId, businessNumbers, campaign.name)
      .catch(() => {}); // The service has already shown the error.
  }

  /**
   * Completes normally even if the synchronization rejects. `onBnChanged` relies on this when it
   * drops the promise, and so does `reloadPhones`, which has already announced success by this
   * point.
   */
  private async synchronizeCoverage(): Promise<void> {
    // The service has already shown the error.
    await this.localPresenceSynchronizer.trySynchronize().catch(() => {});
  }
}
