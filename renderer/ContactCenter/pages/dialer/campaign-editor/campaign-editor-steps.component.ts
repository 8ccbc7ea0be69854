import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CampaignEditorStepType } from './state/campaign-editor-steps.model';
import { CampaignEditorQuery } from './state/campaign-editor.query';

/** The body of the active step. */
@Component({
  selector: 'app-campaign-editor-steps',
  template: `
    @switch (activeStep()) {
      @case (StepTypeEnum.dialer) {
        <!-- The dialing mode and its settings -->
      }
      @case (StepTypeEnum.agents) {
        <!-- The agents -->
      }
      @case (StepTypeEnum.lists) {
        <!-- The record list -->
      }
      @default {
        <!-- The general settings -->
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;

      > * {
        flex: 1;
        min-height: 0;
      }
    }
  `,
})
export class CampaignEditorStepsComponent {
  readonly compact = input(false, { transform: booleanAttribute });
  readonly loading = input(false, { transform: booleanAttribute });

  private readonly campaignEditorQuery = inject(CampaignEditorQuery);

  protected readonly StepTypeEnum = CampaignEditorStepType;
  protected readonly activeStep = toSignal(
    this.campaignEditorQuery.select(({ stepper }) => stepper.activeStep),
  );
}
