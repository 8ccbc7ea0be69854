/*
 * Renders one step of the editor at a time, chosen by the active step in the editor state. The
 * agents step is wired up here: the selected agents come from the query, and a new selection goes
 * back through the editor service. The other steps only receive display flags from this component.
 * Creating the component also starts a synchronization of local presence, whichever step is shown.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UsersCheckboxSelectorComponent } from '@data/people/users-selector/users-checkbox-selector.component';
import { CampaignEditorStepDialerComponent } from './dialer/campaign-editor-step-dialer.component';
import { CampaignEditorStepGeneralComponent } from './general/campaign-editor-step-general.component';
import { CampaignEditorStepListsComponent } from '../record-lists/campaign-editor-step-lists.component';
import { CampaignEditorStepType } from './state/campaign-editor-steps.model';
import { CampaignEditorQuery } from './state/campaign-editor.query';
import { CampaignEditorService } from './state/campaign-editor.service';
import { LocalPresenceSynchronizer } from './state/local-presence-synchronizer';

/**
 * Switching steps destroys the component of the previous step. Whatever a step keeps only in its
 * own fields is lost then, so edits must reach the editor service to survive.
 */
@Component({
  selector: 'app-campaign-editor-steps',
  imports: [
    CampaignEditorStepDialerComponent,
    CampaignEditorStepGeneralComponent,
    CampaignEditorStepListsComponent,
    UsersCheckboxSelectorComponent,
  ],
  template: `
    @switch (activeStep()) {
      @case (StepTypeEnum.dialer) {
        <app-campaign-editor-step-dialer [loading]="loading()" />
      }
      @case (StepTypeEnum.agents) {
        <app-users-checkbox-selector
          [loading]="loading()"
          [selectedGuids]="agents()"
          (selected)="campaignEditorService.setAgents($event)"
        />
      }
      @case (StepTypeEnum.lists) {
        <app-campaign-editor-step-lists [compact]="compact()" [loading]="loading()" />
      }
      @default {
        <app-campaign-editor-step-general [compact]="compact()" [loading]="loading()" />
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

  /**
   * Not private, because the template calls setAgents on it.
   */
  protected readonly campaignEditorService = inject(CampaignEditorService);

  /**
   * Templates can only reach members of the component, so the enum needs a field.
   */
  protected readonly StepTypeEnum = CampaignEditorStepType;
  /**
   * Without a matching value, the template falls back to the general step.
   */
  protected readonly activeStep = toSignal(
    this.campaignEditorQuery.select(({ stepper }) => stepper.activeStep),
  );
  protected readonly agents = toSignal(
    this.campaignEditorQuery.selectUpdate(({ agents }) => agents),
    { initialValue: [] },
  );

  /**
   * Runs once for each instance, not at each change of step. The rejection has to be caught here,
   * because nothing else awaits the promise.
   */
  constructor() {
    // Ignores errors, because the service has already shown them. The coverage score is calculated
    // again when the user changes the phone numbers or the record list.
    inject(LocalPresenceSynchronizer)
      .trySynchronize()
      .catch(() => {});
  }
}
