import { computed, DestroyRef, inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { NEW_LIST_ID } from '@data/record-lists/record-list.model';
import { RecordListsQuery } from '@data/record-lists/record-lists.query';
import { CampaignEditorQuery } from '../campaign-editor/state/campaign-editor.query';
import { CampaignEditorService } from '../campaign-editor/state/campaign-editor.service';
import { CampaignEditorStepType } from '../campaign-editor/state/campaign-editor-steps.model';
import { LocalPresenceSynchronizer } from '../campaign-editor/state/local-presence-synchronizer';

const coverageWarning =
  'Some client`s numbers don’t match the selected business numbers. Adjust your numbers or purchase additional matching business numbers to improve connection rates.';

/** The record list of the edited campaign. */
@Service({ autoProvided: false })
export class RecordListChoice {
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly localPresenceSynchronizer = inject(LocalPresenceSynchronizer);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  private readonly campaignListId = toSignal(
    inject(CampaignEditorQuery).selectUpdate(({ recordLists }) => recordLists[0]),
  );
  /** The active list is one that was just imported, and that may not be loaded yet. */
  private readonly isKnown = inject(RecordListsQuery).selectSignal((lists) => {
    const id = this.campaignListId();
    return !!id && (lists.hasEntity(id) || lists.getActiveId() === id);
  });
  /** Empty for a new list, also if the campaign's list was deleted. */
  readonly listId = computed(() => (this.isKnown() && this.campaignListId()) || NEW_LIST_ID);

  private warningId?: string;

  constructor() {
    this.destroyRef.onDestroy(() => this.closeWarning());
  }

  /** Also checks whether the campaign's numbers cover the list. */
  async choose(listId: string): Promise<void> {
    this.closeWarning();
    this.campaignEditorService.setRecordList(listId);
    try {
      const score = await this.localPresenceSynchronizer.trySynchronize();
      if (score && score.uncoveredTotal > 0) this.warnAboutCoverage();
    } catch {
      // The failure was shown, and the list is chosen all the same.
    }
  }

  private warnAboutCoverage(): void {
    const { general, lists } = CampaignEditorStepType;
    const handler = () => this.campaignEditorService.setActiveStep(general, lists);
    this.warningId = this.toastNotificationsService.openWarning(coverageWarning, {
      action: { label: 'Manage numbers', handler },
    });
  }

  /** The warning is about one list, and its button works only in this editor. */
  private closeWarning(): void {
    if (this.warningId) this.toastNotificationsService.close(this.warningId);
  }
}
