import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, input, output, type TemplateRef } from '@angular/core';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { OPTION_NOT_ALLOWED } from '../permissions/permission-texts.model';

export type AccessChoice<Value extends string = string> = {
  value: Value;
  label: string;
  /** What else the choice includes, such as "+ Personal". */
  note?: string;
  allowed: boolean;
};

/**
 * Radio buttons for choosing a role's access level. Choices that the signed-in user may not grant
 * are disabled, and a tooltip says why.
 */
@Component({
  selector: 'app-access-choices',
  imports: [MatRadioButton, MatRadioGroup, NgTemplateOutlet, TooltipDirective],
  template: `
    <mat-radio-group
      [attr.aria-label]="label()"
      [value]="chosen()"
      (change)="picked.emit($event.value)"
    >
      @for (choice of choices(); track choice.value) {
        <span class="choice" [appTooltip]="choice.allowed || disabled() ? null : notAllowed">
          <mat-radio-button [value]="choice.value" [disabled]="!choice.allowed || disabled()">
            {{ choice.label }}
            @if (choice.note; as note) {
              <i>{{ note }}</i>
            }
          </mat-radio-button>
        </span>
        @if ($first && details(); as details) {
          <div class="details"><ng-container [ngTemplateOutlet]="details" /></div>
        }
      }
    </mat-radio-group>
  `,
  styles: `
    mat-radio-group {
      display: flex;
      flex-flow: column;
      align-items: flex-start;
      gap: var(--space-xs);
    }
    i {
      display: block;
      color: var(--text-muted);
      font: italic var(--text-small);
    }
    .details {
      display: flex;
      flex-direction: column;
      align-items: flex-start;
      gap: var(--space-xs);
      margin-left: var(--space-xl);
    }
  `,
})
export class AccessChoicesComponent<Value extends string> {
  /** The accessible name of the group. */
  readonly label = input.required<string>();
  readonly choices = input.required<readonly AccessChoice<Value>[]>();
  readonly chosen = input.required<Value>();
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Additional controls below the first choice, such as checkboxes for individual rights. */
  readonly details = input<TemplateRef<unknown>>();
  readonly picked = output<Value>();

  protected readonly notAllowed = OPTION_NOT_ALLOWED;
}
