/*
 * Connects the role picker to Angular forms, and provides the placeholder to show while roles
 * load. The form's value reaches the picker through `roleId`, and a picked role goes straight to
 * the callback that the form registered. The placeholder is independent of the control and has no
 * logic.
 */
import { booleanAttribute, Component, input, signal } from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { SelectUserRoleComponent } from '@data/people/select-user-role.component';

/** A form control for a member's role. */
@Component({
  selector: 'app-select-role-form',
  imports: [SelectUserRoleComponent],
  template: `
    <app-select-user-role
      [addLegacy]="isLegacy()"
      [isInvitation]="isInvitation()"
      [selectedRole]="roleId()"
      (selected)="report($event)"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 0;
    }
  `,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: SelectRoleFormComponent, multi: true }],
})
export class SelectRoleFormComponent implements ControlValueAccessor {
  readonly isLegacy = input(false, { transform: booleanAttribute });
  readonly isInvitation = input(false, { transform: booleanAttribute });

  protected readonly roleId = signal<string | null>(null);
  /**
   * The template looks this field up at each event, so the callback that replaces this no-op takes
   * effect without further wiring.
   */
  protected report: (roleId: string) => void = () => undefined;

  writeValue(roleId: string | null): void {
    // Null and empty ids are ignored, so resetting the form to null leaves the last written role
    // selected in the picker.
    if (roleId) this.roleId.set(roleId);
  }

  registerOnChange(report: (roleId: string) => void): void {
    this.report = report;
  }

  registerOnTouched(): void {
    // Not needed, because no error message depends on whether this field was touched.
  }
}

/** Loading placeholder for the list of roles. */
@Component({
  selector: 'app-roles-loading',
  template: `
    <span class="search skeleton-animation__light"></span>
    @for (row of [1, 2, 3, 4, 5]; track row) {
      <span class="skeleton-animation__light"></span>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-l);
      padding: var(--space-l);
    }
    span {
      height: 24px;
    }
    .search {
      height: 40px;
    }
  `,
  host: { 'aria-busy': 'true' },
})
export class RolesLoadingComponent {}
