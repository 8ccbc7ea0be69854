/*
 * Connects the name field and the save button to the campaign being edited. A typed name goes to
 * the editor service, and saveLock is derived again from what the query emits. The component
 * doesn't save anything itself: a click reports an analytics event and then emits save for the
 * parent to handle.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { isCampaignNameValid } from '@data/campaigns/campaign-rules.model';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { CampaignEditorAnalytics } from '../analytics/campaign-editor-analytics';
import { CampaignEditorQuery } from './state/campaign-editor.query';
import { CampaignEditorService } from './state/campaign-editor.service';

/**
 * The keys are the listUpload values that block saving. Another value in the editor state would
 * need its own text here.
 */
const uploadTexts = {
  matching: 'Confirm or cancel the upload in the Record list step first',
  importing: 'Wait until the record list is imported',
};

/** Shows the campaign's name, with the buttons to save the campaign and to leave the editor. */
@Component({
  selector: 'app-campaign-editor-step-header',
  imports: [ChevronComponent, IconLabelDirective, InputComponent, TooltipDirective],
  templateUrl: './campaign-editor-step-header.component.html',
  styleUrl: './campaign-editor-step-header.component.scss',
})
export class CampaignEditorStepHeaderComponent {
  readonly loading = input(false, { transform: booleanAttribute });
  /** False until the campaign has been loaded, and while it is being saved. */
  readonly isEditable = input(false, { transform: booleanAttribute });
  readonly save = output();
  readonly exitCampaign = output();

  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly campaignEditorAnalytics = inject(CampaignEditorAnalytics);

  /**
   * Undefined until the query first emits, so the code below has to allow for that.
   */
  private readonly storedCampaign = toSignal(this.campaignEditorQuery.selectCurrentCampaign());
  protected readonly campaign = toSignal(this.campaignEditorQuery.selectUpdate());
  private readonly isChanged = toSignal(this.campaignEditorQuery.selectChangedFlag());
  private readonly listUpload = toSignal(this.campaignEditorQuery.select('listUpload'));
  protected readonly isNameEdited = signal(false);
  /** The reason why the campaign can't be saved, or null if it can be. */
  protected readonly saveLock = computed(() => {
    const [campaign, listUpload] = [this.campaign(), this.listUpload()];
    // The order decides which reason the user sees: first the name, then the unfinished upload,
    // and last the lack of changes. A campaign that isn't available yet also gets the text about
    // the name.
    if (!campaign || !isCampaignNameValid(campaign)) return 'Enter a campaign name';
    if (listUpload) return uploadTexts[listUpload];
    // A stored draft can be saved without any changes. In any other state, an unset change flag
    // locks the button.
    const isWorthSaving = this.storedCampaign()?.state === 'Draft' || this.isChanged();
    return isWorthSaving ? null : 'There are no changes to save';
  });

  protected onNameInput(name: string): void {
    this.campaignEditorService.setUpdatedName(name);
  }

  protected onSaveClick(): void {
    // The event carries the mode of storedCampaign, not that of campaign. Without a stored
    // campaign, the event is skipped, but save is still emitted.
    const stored = this.storedCampaign();
    if (stored) this.campaignEditorAnalytics.sendSaveEvent(stored.mode);
    this.save.emit();
  }
}
