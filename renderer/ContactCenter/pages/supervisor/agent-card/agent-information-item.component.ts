/*
 * Renders one row with an icon slot, a label that is cut off with an ellipsis when it is too long,
 * and a formatted phone number below the label if there is one.
 */
import { Component, input } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';

/** A line of information about an agent. The icon is passed in as content. */
@Component({
  selector: 'app-agent-information-item',
  imports: [CutTextDirective, PhonePipe],
  template: `
    <span class="icon"><ng-content /></span>
    <span class="texts">
      <span class="label" appCutText>{{ label() }}</span>
      @if (number(); as number) {
        <span class="number">{{ number | phone }}</span>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-m);
      min-height: 40px;
      padding: var(--space-xs) 0;
    }
    .icon {
      display: inline-flex;
      flex-shrink: 0;
      color: var(--text-muted);
    }
    .texts {
      display: flex;
      flex-direction: column;
      min-width: 0;
    }
    .label {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .number {
      color: var(--text-muted);
      font: var(--text-small);
    }
  `,
})
export class AgentInformationItemComponent {
  /**
   * Without a value, the label's element stays in the row but is empty.
   */
  readonly label = input<string>();
  /**
   * An empty string counts as no number, because the template tests for a truthy value.
   */
  readonly number = input<string>();
}
