import { CdkDragHandle } from '@angular/cdk/drag-drop';
import {
  booleanAttribute,
  Component,
  computed,
  input,
  model,
  output,
  viewChild,
} from '@angular/core';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { IconReorderComponent } from '@ui-kit/icons/icons.component';
import { TextInputInlineComponent } from '@ui-kit/inputs/text-input-inline.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { ButtonAssignmentSettings } from './button-assignment.model';

/** The left part of a status row, with the drag handle, the switch and the name. */
@Component({
  selector: 'app-button-assignment-item',
  imports: [
    CdkDragHandle,
    IconReorderComponent,
    MatSlideToggle,
    TextInputInlineComponent,
    TooltipDirective,
  ],
  templateUrl: './button-assignment-item.component.html',
  styleUrl: './button-assignment-item.component.scss',
  host: { '[class.checked]': 'checked()' },
})
export class ButtonAssignmentItemComponent {
  readonly settings = input.required<ButtonAssignmentSettings>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly action = input<'slide-toggle'>();
  readonly hasError = input(false, { transform: booleanAttribute });
  readonly errorText = input('');
  readonly checked = model(false);
  /** Null in the row for a new status, where the name field is open from the start. */
  readonly name = model<string | null>(null);

  readonly cancelCreation = output();
  readonly delete = output();
  readonly textChange = output<string>();

  private readonly field = viewChild.required(TextInputInlineComponent);
  protected readonly error = computed(() => this.hasError() && (this.errorText() || true));
  protected readonly checkTooltip = computed(() => {
    const check = this.settings().check;
    return check?.disabled ? check.disabledTooltip : check?.tooltip;
  });

  /** Discards a name that the user hasn't confirmed yet. */
  cancel(): void {
    this.field().onCancel();
  }

  protected cancelEdit(): void {
    if (this.name() === null) this.cancelCreation.emit();
  }
}
