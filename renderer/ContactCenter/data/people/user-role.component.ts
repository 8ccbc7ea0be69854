/*
 * Shows a role name with an optional supervisor badge in front of it. The legacy flag overrides
 * the other role data: it replaces the text, adds an info icon and is the one case with a tooltip.
 * Otherwise the text comes from the given name, then from the role's id.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { LEGACY_ROLE_NAME } from '../roles/role-utils.model';
import { SupervisorBadgeComponent } from '../roles/supervisor-badge.component';
import { getUserRoleName } from '../users/user-rules.model';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

const legacyTooltip =
  "Users whose role settings don't match the current ones are automatically assigned the Legacy role. To change the role, go to the profile settings.";

@Component({
  selector: 'app-user-role',
  imports: [IconInfoComponent, SupervisorBadgeComponent, TooltipDirective],
  template: `
    @if (showSupervisor()) {
      <app-supervisor-badge />
    }
    <span class="role" [class]="viewMode()" [appTooltip]="tooltip()">
      @if (isLegacy()) {
        <app-icon-info class="info-icon icon--12px" />
      }
      <span id-test="role-name">{{ roleStr() }}</span>
    </span>
  `,
  styleUrl: './user-role.component.scss',
  // Keeps the input `role` from also becoming the element's ARIA role.
  host: { '[attr.role]': 'null' },
})
export class UserRoleComponent {
  /** The role's id, such as "TenantAgent". */
  readonly role = input<string | null>();
  /** The role's name. Without it, the component shows the default name for `role`. */
  readonly roleName = input<string | null>();
  readonly isLegacy = input(false, { transform: booleanAttribute });
  readonly showSupervisor = input(false, { transform: booleanAttribute });
  readonly viewMode = input<'default' | 'dark' | 'light'>('default');

  /**
   * Uses `||`, so an empty `roleName` falls back just as null does. For example, the role
   * "TenantAgent" without a name shows the result of `getUserRoleName('TenantAgent')`, and with
   * neither value the text is "unknown".
   */
  protected readonly roleStr = computed(() => {
    if (this.isLegacy()) return LEGACY_ROLE_NAME;
    const role = this.role();
    return this.roleName() || (role ? getUserRoleName(role) : 'unknown');
  });
  protected readonly tooltip = computed(() => (this.isLegacy() ? legacyTooltip : null));
}
