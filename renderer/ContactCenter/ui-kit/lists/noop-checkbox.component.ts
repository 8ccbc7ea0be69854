import { booleanAttribute, Component, input, output } from '@angular/core';
import { MAT_CHECKBOX_DEFAULT_OPTIONS, MatCheckbox } from '@angular/material/checkbox';

/** `checked` is the new state that the user has asked for. */
export type NoopCheckboxChange = { source: MatCheckbox; checked: boolean };

/**
 * A checkbox that emits clicks but doesn't change its own state, so that the parent component can
 * decide what a click does.
 */
@Component({
  selector: 'app-noop-checkbox',
  imports: [MatCheckbox],
  template: `
    <mat-checkbox
      #box
      [class]="class()"
      [checked]="checked()"
      [indeterminate]="indeterminate()"
      [disabled]="disabled()"
      (click)="changed.emit({ source: box, checked: !box.checked })"
      ><ng-content
    /></mat-checkbox>
  `,
  styles: `
    .no-horizontal-padding ::ng-deep .mdc-checkbox {
      margin-inline: -3px;
    }
  `,
  viewProviders: [{ provide: MAT_CHECKBOX_DEFAULT_OPTIONS, useValue: { clickAction: 'noop' } }],
})
export class NoopCheckboxComponent {
  readonly checked = input(false, { transform: booleanAttribute });
  readonly indeterminate = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  /**
   * The CSS class of the inner checkbox. "no-horizontal-padding" removes the space on both sides.
   */
  readonly class = input('');

  readonly changed = output<NoopCheckboxChange>();
}
