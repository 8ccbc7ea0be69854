import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import {
  IconCheckComponent,
  IconInfoComponent,
  IconWarningComponent,
} from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { StepMarks } from '../state/campaign-editor-steps.model';

/**
 * An editor step with its number and an icon for its status. The projected content summarizes the
 * step's settings.
 */
@Component({
  selector: 'app-campaign-editor-stepper-item',
  imports: [IconCheckComponent, IconInfoComponent, IconWarningComponent, TooltipDirective],
  templateUrl: './campaign-editor-stepper-item.component.html',
  styleUrl: './campaign-editor-stepper-item.component.scss',
  host: {
    '[class.active]': 'active()',
    '[class.compact]': 'compact()',
    '[class.disabled]': 'disabled()',
    '[class.connected]': 'showConnector()',
  },
})
export class CampaignEditorStepperItemComponent {
  readonly index = input.required<number>();
  readonly title = input.required<string>();
  readonly marks = input.required<StepMarks>();
  readonly active = input(false, { transform: booleanAttribute });
  readonly compact = input(false, { transform: booleanAttribute });
  /**
   * A note about the step, as HTML. The step's number gets an info icon. In the compact layout, a
   * tooltip shows the text.
   */
  readonly infoTooltip = input<string | null>(null);
  readonly showConnector = input(true, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly disabledText = input('');
  readonly stepSelected = output();

  protected readonly tooltipText = computed(() =>
    this.disabled() ? this.disabledText() : this.infoTooltip(),
  );
  protected readonly isTooltipDisabled = computed(() => !this.disabled() && !this.compact());

  protected onClick(): void {
    if (!this.disabled()) this.stepSelected.emit();
  }
}
