import { Location } from '@angular/common';
import { Component, computed, DestroyRef, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import {
  CAMPAIGN_PAGE_PATH,
  PowerDialerRouteTokens,
} from '@core/routing/power-dialer-route-tokens';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { deepEqual } from '@core/utils/object-utils.model';
import type { Campaign, LocalPresenceCoverage } from '@data/campaigns/campaign.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { RecordListsQuery } from '@data/record-lists/record-lists.query';
import { RecordListsService } from '@data/record-lists/record-lists.service';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { SoftphonePageComponent } from '@widgets/softphone-page/softphone-page.component';
import { CampaignToastsService } from '../campaign-toasts.service';
import { localPresenceProviders } from '../local-presence/local-presence.service';
import { LocalPresenceStore } from '../local-presence/local-presence.store';
import { recordListProviders } from '../record-lists/record-list-importer';
import { CampaignEditorStepHeaderComponent } from './campaign-editor-step-header.component';
import { CampaignEditorStepsComponent } from './campaign-editor-steps.component';
import { completeDialerSettings } from './dialer/dialing-fields.model';
import { applyDelta, mergeChanges } from './state/campaign-delta.model';
import { CampaignEditorDispositionsNormalizer } from './state/campaign-editor-dispositions-normalizer';
import { CampaignEditorInitializer } from './state/campaign-editor-initializer';
import { CampaignEditorQuery } from './state/campaign-editor.query';
import { CampaignEditorService } from './state/campaign-editor.service';
import { CampaignEditorStore } from './state/campaign-editor.store';
import { LocalPresenceSynchronizer } from './state/local-presence-synchronizer';
import { CampaignEditorStepperComponent } from './stepper/campaign-editor-stepper.component';

const startedText =
  'This campaign started while you were editing it, so only its name, description, agents, business numbers, and local presence were saved.';

const listRemovedText =
  'This campaign’s record list was removed while you were editing. Select another one before you run the campaign.';

const addDefaults = (campaign: Campaign): Campaign => ({
  ...campaign,
  dialerSettings: completeDialerSettings(campaign),
});

const hasSameCoverage = (left: Campaign, right: Campaign): boolean =>
  left.recordLists[0] === right.recordLists[0] &&
  deepEqual(left.generalSettings.businessNumbers, right.generalSettings.businessNumbers);

/** Edits one campaign. Changes are lost when the user leaves without saving. */
@Component({
  selector: 'app-campaign-editor',
  imports: [
    CampaignEditorStepHeaderComponent,
    CampaignEditorStepperComponent,
    CampaignEditorStepsComponent,
    LoadFailureComponent,
    SoftphonePageComponent,
  ],
  templateUrl: './campaign-editor.component.html',
  styleUrl: './campaign-editor.component.scss',
  providers: [
    CampaignEditorDispositionsNormalizer,
    CampaignEditorInitializer,
    CampaignEditorQuery,
    CampaignEditorService,
    CampaignEditorStore,
    LocalPresenceSynchronizer,
    localPresenceProviders,
    recordListProviders,
  ],
})
export class CampaignEditorComponent {
  protected readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly campaignEditorStore = inject(CampaignEditorStore);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly campaignsService = inject(CampaignsService);
  private readonly localPresenceStore = inject(LocalPresenceStore);
  private readonly recordListsQuery = inject(RecordListsQuery);
  private readonly recordListsService = inject(RecordListsService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly campaignPagePath = inject(CAMPAIGN_PAGE_PATH);
  private readonly route = inject(ActivatedRoute).snapshot;
  /** Whether the editor was opened for a newly created campaign. */
  private readonly isCreating =
    this.route.queryParamMap.get(PowerDialerRouteTokens.create) === 'true';
  private readonly destroyRef = inject(DestroyRef);

  private readonly editorState = toSignal(this.campaignEditorQuery.select());
  private readonly exists = toSignal(this.campaignEditorQuery.selectExists());
  private readonly loadingById = this.campaignsQuery.selectSignal(
    (query) => query.getValue().loadingById,
  );
  protected readonly state = computed((): 'loading' | 'failed' | 'missing' | 'saving' | 'open' => {
    const { loading = true, error, editedCampaignId } = this.editorState() ?? {};
    if (editedCampaignId == null) return error && !loading ? 'failed' : 'loading';
    if (!this.exists()) return 'missing';
    return this.loadingById()[editedCampaignId] ? 'saving' : 'open';
  });
  protected readonly isLoading = computed(
    () => this.state() === 'loading' || this.state() === 'saving',
  );

  constructor() {
    inject(CampaignEditorDispositionsNormalizer);
    inject(CampaignToastsService).showBackgroundErrors();
  }

  /** If saving fails, the editor keeps the changes, so that the user can try again. */
  protected async save(): Promise<void> {
    if (this.state() !== 'open') return;
    const opened = await this.restoreOpened();
    if (!opened) return;
    const { delta } = this.campaignEditorQuery.getValue();
    const edited = addDefaults(applyDelta(opened, delta));
    // The editor fills in missing settings with defaults. Adds the same defaults to the opened
    // version, so that they don't count as the user's changes.
    const { dialerSettings } = addDefaults({ ...opened, mode: edited.mode });
    const notices: string[] = [];
    const isSaved = await this.campaignsService.update(opened.id, async (stored) => {
      const changes = mergeChanges(stored, { ...opened, dialerSettings }, edited);
      const campaign = addDefaults(changes.campaign);
      if (!(await this.checkListExists(stored, campaign))) return null;
      if (!changes.isComplete) notices.push(startedText);
      const isListRemoved = edited.recordLists.length > 0 && campaign.recordLists.length === 0;
      if (isListRemoved) notices.push(listRemovedText);
      return {
        ...campaign,
        localPresenceCoverage: hasSameCoverage(campaign, edited)
          ? this.getCurrentCoverage()
          : undefined,
      };
    });
    if (!isSaved) return;
    for (const notice of notices) {
      this.toastNotificationsService.openWarning(notice, { preventAutoclose: true });
    }
    // The user may have left the editor during a slow save.
    if (!this.destroyRef.destroyed) await this.leave();
  }

  /** Leaves the editor without saving. Deletes a newly created campaign if it is still a draft. */
  protected async cancel(): Promise<void> {
    const id =
      this.campaignEditorQuery.getValue().editedCampaignId ??
      this.route.paramMap.get(PowerDialerRouteTokens.id);
    // A double click starts two navigations. Only the second one succeeds, so the code below runs once.
    const hasLeft = await this.leave();
    if (!hasLeft || !this.isCreating || !id) return;
    await this.campaignsService.delete(id, (state) => state === 'Draft');
  }

  /**
   * Returns the campaign as it was when the editor opened. If a colleague has deleted the new draft
   * in the meantime, creates another draft and returns that one.
   */
  private async restoreOpened(): Promise<Campaign | null> {
    const { opened } = this.campaignEditorQuery.getValue();
    if (!this.isCreating || opened?.state !== 'Draft') return opened;
    const draft = await this.campaignsService.restoreDraft(opened.id);
    if (!draft || draft.id === opened.id) return draft ? opened : null;
    this.campaignEditorStore.update({ editedCampaignId: draft.id, opened: draft });
    // Updates the URL, so that reloading the page opens the new draft. Navigating to it would open
    // a new editor and lose the user's changes.
    const address = this.router.url.replace(opened.id, draft.id);
    this.location.replaceState(address, '', this.location.getState());
    return draft;
  }

  /** Returns whether the selected record list still exists, and shows an error if it doesn't. */
  private async checkListExists(
    stored: Campaign,
    { recordLists: [listId] }: Campaign,
  ): Promise<boolean> {
    if (!listId || stored.recordLists.includes(listId)) return true;
    const name = this.recordListsQuery.getEntity(listId)?.name;
    if (await this.recordListsService.checkExists(listId)) return true;
    const list = name ? `The record list ${name}` : 'The selected record list';
    this.toastNotificationsService.openError(
      `${list} no longer exists. Select another one and save again.`,
    );
    return false;
  }

  /**
   * Returns how many area codes the campaign's phone numbers cover. Undefined while a new score is
   * being calculated, because the previous score is for other phone numbers or another record list.
   */
  private getCurrentCoverage(): LocalPresenceCoverage | undefined {
    const state = this.localPresenceStore.state();
    if (!state.valid || state.loading) return undefined;
    const { coveredTotal, uncoveredTotal, coveredPercent, uncoveredPercent } = state;
    return { coveredTotal, uncoveredTotal, coveredPercent, uncoveredPercent };
  }

  private leave(): Promise<boolean> {
    return this.router.navigate([this.campaignPagePath]);
  }
}
