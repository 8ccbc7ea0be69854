import { Location } from '@angular/common';
import { Component, computed, DestroyRef, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import {
  CAMPAIGN_PAGE_PATH,
  PowerDialerRouteTokens,
} from '@core/routing/power-dialer-route-tokens';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { arraysEqual } from '@core/utils/array-utils.model';
import type {
  Campaign,
  CampaignState,
  LocalPresenceCoverage,
} from '@data/campaigns/campaign.model';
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

const addDefaultSettings = (campaign: Campaign, mode = campaign.mode): Campaign => ({
  ...campaign,
  dialerSettings: completeDialerSettings({ ...campaign, mode }),
});

/** Returns the warnings to show if a colleague has changed the campaign during the edit. */
function collectWarnings(
  editedCampaign: Campaign,
  mergedCampaign: Campaign,
  { hasKeptAllChanges }: { hasKeptAllChanges: boolean },
): string[] {
  const warnings: string[] = [];
  if (!hasKeptAllChanges) warnings.push(startedText);
  const hasLostList =
    editedCampaign.recordLists.length > 0 && mergedCampaign.recordLists.length === 0;
  if (hasLostList) warnings.push(listRemovedText);
  return warnings;
}

const hasSameListAndNumbers = (left: Campaign, right: Campaign): boolean =>
  left.recordLists[0] === right.recordLists[0] &&
  arraysEqual(
    left.generalSettings.businessNumbers ?? [],
    right.generalSettings.businessNumbers ?? [],
    { ignoreOrder: true },
  );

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
  private readonly isNewCampaign =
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
    const loadedCampaign = await this.getOrRestoreCampaign();
    if (!loadedCampaign) return;
    const { delta } = this.campaignEditorQuery.getValue();
    const editedCampaign = addDefaultSettings(applyDelta(loadedCampaign, delta));
    // Both campaigns need the same default settings. Otherwise, the defaults would count as changes
    // by the user.
    const campaignBeforeEdit = addDefaultSettings(loadedCampaign, editedCampaign.mode);
    let warnings: string[] = [];
    const isSaved = await this.campaignsService.update(
      loadedCampaign.id,
      async (storedCampaign) => {
        const mergeResult = mergeChanges(storedCampaign, campaignBeforeEdit, editedCampaign);
        const mergedCampaign = addDefaultSettings(mergeResult.campaign);
        const isListDeleted = await this.reportDeletedList(storedCampaign, mergedCampaign);
        if (isListDeleted) return null;
        warnings = collectWarnings(editedCampaign, mergedCampaign, mergeResult);
        return this.addCoverage(mergedCampaign, editedCampaign);
      },
    );
    if (!isSaved) return;
    for (const warning of warnings) {
      this.toastNotificationsService.openWarning(warning, { preventAutoclose: true });
    }
    // The user may have left the editor during a slow save.
    if (!this.destroyRef.destroyed) await this.leave();
  }

  /** Leaves the editor without saving. Deletes a newly created campaign if it is still a draft. */
  protected async cancel(): Promise<void> {
    const campaignId =
      this.campaignEditorQuery.getValue().editedCampaignId ??
      this.route.paramMap.get(PowerDialerRouteTokens.id);
    // A double click starts two navigations. Only the second one succeeds, so the code below runs
    // once.
    const hasLeft = await this.leave();
    if (!hasLeft || !this.isNewCampaign || !campaignId) return;
    const mayDelete = (currentState: CampaignState) => currentState === 'Draft';
    await this.campaignsService.delete(campaignId, mayDelete);
  }

  /**
   * Returns the campaign as it was when the editor opened. If a colleague has deleted the new draft
   * in the meantime, this method creates and returns another one.
   */
  private async getOrRestoreCampaign(): Promise<Campaign | null> {
    const { campaignBeforeEdit } = this.campaignEditorQuery.getValue();
    if (!this.isNewCampaign || campaignBeforeEdit?.state !== 'Draft') return campaignBeforeEdit;
    const draft = await this.campaignsService.restoreDraft(campaignBeforeEdit.id);
    if (!draft) return null;
    const wasDraftDeleted = draft.id !== campaignBeforeEdit.id;
    if (!wasDraftDeleted) return campaignBeforeEdit;
    this.campaignEditorStore.update({ editedCampaignId: draft.id, campaignBeforeEdit: draft });
    // Updates the URL, so that reloading the page opens the new draft. Navigating to it would open
    // a new editor and lose the user's changes.
    const newUrl = this.router.url.replace(campaignBeforeEdit.id, draft.id);
    this.location.replaceState(newUrl, '', this.location.getState());
    return draft;
  }

  /** Shows an error if the newly selected record list was deleted, and returns whether it was. */
  private async reportDeletedList(
    storedCampaign: Campaign,
    mergedCampaign: Campaign,
  ): Promise<boolean> {
    const [listId] = mergedCampaign.recordLists;
    const isNewlySelected = !!listId && !storedCampaign.recordLists.includes(listId);
    if (!isNewlySelected) return false;
    const listName = this.recordListsQuery.getEntity(listId)?.name;
    if (await this.recordListsService.checkExists(listId)) return false;
    const subject = listName ? `The record list ${listName}` : 'The selected record list';
    this.toastNotificationsService.openError(
      `${subject} no longer exists. Select another one and save again.`,
    );
    return true;
  }

  /**
   * Returns the campaign with the editor's coverage score. If a colleague has changed the record
   * list or the phone numbers, that score no longer applies, so the campaign gets no score.
   */
  private addCoverage(mergedCampaign: Campaign, editedCampaign: Campaign): Campaign {
    const isCoverageKnown = hasSameListAndNumbers(mergedCampaign, editedCampaign);
    const localPresenceCoverage = isCoverageKnown ? this.getCurrentCoverage() : undefined;
    return { ...mergedCampaign, localPresenceCoverage };
  }

  /**
   * Returns how many area codes the campaign's phone numbers cover. Undefined while a new score is
   * being calculated, because the previous score is for other phone numbers or another record list.
   */
  private getCurrentCoverage(): LocalPresenceCoverage | undefined {
    const score = this.localPresenceStore.state();
    if (!score.valid || score.loading) return undefined;
    const { coveredTotal, uncoveredTotal, coveredPercent, uncoveredPercent } = score;
    return { coveredTotal, uncoveredTotal, coveredPercent, uncoveredPercent };
  }

  private leave(): Promise<boolean> {
    return this.router.navigate([this.campaignPagePath]);
  }
}
