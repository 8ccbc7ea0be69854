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

/** Holds the record list that the user has selected for the edited campaign. */
@Service({ autoProvided: false })
export class RecordListChoice {
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly localPresenceSynchronizer = inject(LocalPresenceSynchronizer);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  private readonly campaignListId = toSignal(
    inject(CampaignEditorQuery).selectUpdate(({ recordLists }) => recordLists[0]),
  );
  /**
   * Whether the campaign's list exists. An import makes its list the active one before the list is
   * loaded, so the active list always counts as existing.
   */
  private readonly listExists = inject(RecordListsQuery).selectSignal((lists) => {
    const id = this.campaignListId();
    return !!id && (lists.hasEntity(id) || lists.getActiveId() === id);
  });
  /**
   * The id of the selected list. Empty if the campaign will get a new list, or if its list was
   * deleted.
   */
  readonly listId = computed(() => (this.listExists() && this.campaignListId()) || NEW_LIST_ID);

  private warningId?: string;

  constructor() {
    this.destroyRef.onDestroy(() => this.closeWarning());
  }

  /** Selects the list, and warns the user if the phone numbers don't cover all its area codes. */
  async choose(listId: string): Promise<void> {
    this.closeWarning();
    this.campaignEditorService.setRecordList(listId);
    try {
      const score = await this.localPresenceSynchronizer.trySynchronize();
      if (score && score.uncoveredTotal > 0) this.warnAboutCoverage();
    } catch {
      // `trySynchronize` has already shown the error.
    }
  }

  /**
   * Keeps the selected list, even if a colleague gives the campaign another one. Call this when the
   * user opens a file. Otherwise, its records would be added to the colleague's list.
   */
  keepChoice(): void {
    this.campaignEditorService.setRecordList(this.listId());
  }

  private warnAboutCoverage(): void {
    const { general, lists } = CampaignEditorStepType;
    const handler = () => this.campaignEditorService.setActiveStep(general, lists);
    this.warningId = this.toastNotificationsService.openWarning(coverageWarning, {
      action: { label: 'Manage numbers', handler },
    });
  }

  /**
   * Closes the warning about missing area codes. It must not stay open after the user has left the
   * editor, because its button only works there.
   */
  private closeWarning(): void {
    if (this.warningId) this.toastNotificationsService.close(this.warningId);
  }
}
