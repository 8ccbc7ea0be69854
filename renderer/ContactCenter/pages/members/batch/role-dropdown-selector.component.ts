/*
 * Combines the roles from the store with the selected members and offers the result as a menu.
 * Both streams become signals, so `options` is rebuilt when either one emits. The id of the chosen
 * role leaves through `applied`, and the parent changes the role.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenuTrigger } from '@angular/material/menu';
import { RolesQuery } from '@data/roles/roles.query';
import { DropdownOptionSelectorComponent } from '@ui-kit/filters/dropdown-option-selector.component';
import { IconArrowLeftRightComponent } from '@ui-kit/icons/icons.component';
import { UserActionsController } from '../actions/user-actions.controller';
import { createRoleOptions } from './role-options.model';

/** The button "Change role", whose menu offers the roles for the selected members. */
@Component({
  selector: 'app-role-dropdown-selector-component',
  imports: [DropdownOptionSelectorComponent, IconArrowLeftRightComponent, MatMenuTrigger],
  template: `
    <button
      type="button"
      class="secondary"
      id-test="role-selector-button"
      #trigger="matMenuTrigger"
      [class.button-active]="trigger.menuOpen"
      [disabled]="disabled()"
      [matMenuTriggerFor]="selector.matMenu()"
    >
      <app-icon-arrow-left-right class="icon--16px" />
      Change role
    </button>
    <app-dropdown-option-selector
      #selector="optionSelector"
      [options]="options()"
      (apply)="applied.emit($event)"
    />
  `,
  styleUrl: './batch-button.scss',
})
export class RoleDropdownSelectorComponent {
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Emits the id of the chosen role. */
  readonly applied = output<string>();

  /**
   * While the roles are still the empty initial list, the menu has no options.
   */
  private readonly roles = toSignal(inject(RolesQuery).all$, { initialValue: [] });
  private readonly users = toSignal(inject(UserActionsController).usersSelected$, {
    initialValue: [],
  });
  /**
   * The result depends on the selection: with two members who are both 'Agent', that option is
   * disabled, and selecting a third with 'Sales' enables it again.
   */
  protected readonly options = computed(() => createRoleOptions(this.roles(), this.users()));
}
