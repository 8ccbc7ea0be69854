/*
 * Explains why a role has no members and, if `showAddMembers` is set, offers a button that emits
 * `addClicked`; the parent does the adding. Without the flag, the text asks the user to save the
 * new role first.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { injectMayAddMembers } from './may-add-members';

/** Shown instead of the member list if the role has no members. */
@Component({
  selector: 'app-members-required',
  imports: [TooltipDirective],
  template: `
    <img src="assets/images/art/pc-on-table.png" alt="" />
    <h3>Members required</h3>
    <p>
      {{ showAddMembers() ? 'No user has been assigned yet' : 'Save a new role to assign users' }}
    </p>
    @if (showAddMembers()) {
      <span [appTooltip]="mayAdd() ? null : 'Insufficent permissions for action'">
        <button type="button" class="primary" [disabled]="!mayAdd()" (click)="addClicked.emit()">
          Add member
        </button>
      </span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--space-s);
      padding: var(--space-l);
      overflow: auto;
      text-align: center;
    }
    p {
      color: var(--text-muted);
    }
    span {
      margin-top: var(--space-s);
    }
  `,
})
export class MembersRequiredComponent {
  readonly showAddMembers = input(false, { transform: booleanAttribute });
  readonly role = input<string | null>();
  readonly addClicked = output();

  /**
   * Takes the signal itself, not its value, so the result follows a change of role. It is
   * undefined while the data loads, which the template treats like false: the button stays
   * disabled.
   */
  protected readonly mayAdd = injectMayAddMembers(this.role);
}
