/*
 * Adapts the general option editor to the members part of a role. Only the operations are taken
 * out of the incoming value, and an edit is emitted as a complete new value. No copy is kept, so
 * the options follow a change only after the parent passes the new value back in.
 */
import { Component, input, output } from '@angular/core';
import type { UserOperation } from '@data/roles/role.model';
import { membersArea } from '../permissions/option-area.model';
import { RoleTooltipConstants } from '../permissions/permission-texts.model';
import type { UsersAccessValue } from '../permissions/role-form.model';
import { SectionHeadingComponent } from '../permissions/section-heading.component';
import { OptionActionsEditorComponent } from './option-actions-editor.component';

/** Lets the user choose what a role may do with members, such as inviting or deleting them. */
@Component({
  selector: 'app-members-access-editor',
  imports: [OptionActionsEditorComponent, SectionHeadingComponent],
  template: `
    <app-section-heading text="Members" [tooltip]="help.MEMBERS" />
    <app-option-actions-editor
      label="Members"
      [area]="area"
      [rights]="users().operations"
      (rightsChanged)="report($event)"
    />
  `,
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: var(--space-s);
    }
  `,
})
export class MembersAccessEditorComponent {
  readonly users = input.required<UsersAccessValue>();
  readonly actionChange = output<UsersAccessValue>();

  protected readonly help = RoleTooltipConstants;
  protected readonly area = membersArea;

  /**
   * The spread keeps the other fields of the value. The team section stores the emitted object as
   * its new users value, so anything left out here would be lost.
   */
  protected report(operations: UserOperation[]): void {
    this.actionChange.emit({ ...this.users(), operations });
  }
}
