import { booleanAttribute, Component, input, output } from '@angular/core';
import { MAT_CHECKBOX_DEFAULT_OPTIONS, MatCheckbox } from '@angular/material/checkbox';

/** `checked` is what a plain box would turn to. */
export type NoopCheckboxChange = { source: MatCheckbox; checked: boolean };

/**
 * Reports clicks and leaves its marks to the owner. So a click on the box above a partly selected
 * list can clear the selection.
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
  /** Goes to the box as well; "no-horizontal-padding" lets it begin at the edge. */
  readonly class = input('');

  readonly changed = output<NoopCheckboxChange>();
}
