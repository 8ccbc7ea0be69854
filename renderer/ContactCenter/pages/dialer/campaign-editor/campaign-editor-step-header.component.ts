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
import { CampaignEditorAnalytics } from '../analytics/campaign-editor-analytics';
import { CampaignEditorQuery } from './state/campaign-editor.query';
import { CampaignEditorService } from './state/campaign-editor.service';

/** The name of the campaign, and the ways out of its editor. */
@Component({
  selector: 'app-campaign-editor-step-header',
  imports: [ChevronComponent, IconLabelDirective, InputComponent],
  templateUrl: './campaign-editor-step-header.component.html',
  styleUrl: './campaign-editor-step-header.component.scss',
})
export class CampaignEditorStepHeaderComponent {
  readonly loading = input(false, { transform: booleanAttribute });
  /** Whether there is a campaign to save. */
  readonly isEditable = input(false, { transform: booleanAttribute });
  readonly save = output();
  readonly exitCampaign = output();

  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly campaignEditorAnalytics = inject(CampaignEditorAnalytics);

  private readonly stored = toSignal(this.campaignEditorQuery.selectCurrentCampaign());
  protected readonly campaign = toSignal(this.campaignEditorQuery.selectUpdate());
  private readonly isChanged = toSignal(this.campaignEditorQuery.selectChangedFlag());
  private readonly isListAwaited = toSignal(this.campaignEditorQuery.select('isListAwaited'));
  protected readonly isNameEdited = signal(false);
  protected readonly maySave = computed(() => {
    const campaign = this.campaign();
    const isWorthSaving = this.stored()?.state === 'Draft' || this.isChanged();
    return !!campaign && isCampaignNameValid(campaign) && isWorthSaving && !this.isListAwaited();
  });

  protected onNameInput(name: string): void {
    this.campaignEditorService.setUpdatedName(name);
  }

  protected onSaveClick(): void {
    const stored = this.stored();
    if (stored) this.campaignEditorAnalytics.sendSaveEvent(stored.mode);
    this.save.emit();
  }
}
