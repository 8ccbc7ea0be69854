/*
 * Joins the name part and the menu part of a row and holds no logic beyond passing values between
 * them and the parent. Inputs go down to both parts, and their events are emitted again unchanged.
 * The switch and the name are bound both ways, so a change in the name part reaches the parent
 * through this component's models.
 */
import { booleanAttribute, Component, input, model, output, viewChild } from '@angular/core';
import type { MatMenu } from '@angular/material/menu';
import { ButtonAssignmentItemComponent } from './button-assignment-item.component';
import { ButtonAssignmentSelectorComponent } from './button-assignment-selector.component';
import type { ButtonAssignmentSettings } from './button-assignment.model';

/**
 * A row with the name of a status, and a menu that sets what the status means for calls, such as
 * "Available". The parent component provides the icon of the menu's button.
 */
@Component({
  selector: 'app-button-assignment',
  imports: [ButtonAssignmentItemComponent, ButtonAssignmentSelectorComponent],
  template: `
    <app-button-assignment-item
      [settings]="settings()"
      [action]="action()"
      [disabled]="disabled()"
      [hasError]="hasError()"
      [errorText]="errorText()"
      [(checked)]="checked"
      [(name)]="name"
      (cancelCreation)="cancelCreation.emit()"
      (delete)="delete.emit()"
      (textChange)="textChange.emit($event)"
    />
    <span class="connector"></span>
    <app-button-assignment-selector
      [menu]="menu()"
      [name]="selectorName()"
      [disabled]="disabled() || settings().selector.disabled"
      [highlighted]="checked()"
      [baseTooltip]="settings().selector.tooltip"
      [disabledTooltip]="settings().selector.disabledTooltip"
      (menuStateChange)="selectorMenuStateChange.emit($event)"
    >
      <ng-content />
    </app-button-assignment-selector>
  `,
  styleUrl: './button-assignment.component.scss',
  host: {
    role: 'listitem',
    '[attr.aria-label]': 'name()',
    '[class.disabled]': 'disabled()',
    '[class.unnamed]': 'name() === null',
  },
})
export class ButtonAssignmentComponent {
  readonly settings = input.required<ButtonAssignmentSettings>();
  readonly menu = input<MatMenu | null>(null);
  readonly selectorName = input.required<string>();
  readonly action = input<'slide-toggle'>();
  /**
   * Locks both parts of the row, whereas `settings().selector.disabled` locks only the menu.
   */
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly hasError = input(false, { transform: booleanAttribute });
  /**
   * May stay empty: the name part still shows an error if `hasError` is true, just without a text.
   */
  readonly errorText = input('');
  /**
   * Also highlights the menu button.
   */
  readonly checked = model(false);
  /**
   * Null marks the row of a status that doesn't exist yet and gives it the `unnamed` class.
   */
  readonly name = model<string | null>(null);

  /**
   * The name part emits this when editing is cancelled while the name is null. Cancelling the
   * rename of an existing status doesn't trigger it.
   */
  readonly cancelCreation = output();
  readonly delete = output();
  readonly textChange = output<string>();
  readonly selectorMenuStateChange = output<boolean>();

  private readonly item = viewChild.required(ButtonAssignmentItemComponent);

  /** Discards a name that the user hasn't confirmed yet. */
  cancel(): void {
    // The name part passes this on to its text field, which holds the unconfirmed text.
    this.item().cancel();
  }
}
