/*
 * Offers the company's roles as a dropdown filter for the members list. The menu combines the
 * roles from `RolesQuery` with an extra entry for legacy members, and the chosen ids are passed on
 * unchanged through `applied`.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LEGACY_FAKE_ROLE_ID, LEGACY_NOTICE, LEGACY_ROLE_NAME } from '@data/roles/role-utils.model';
import { RolesQuery } from '@data/roles/roles.query';
import { UsersQuery } from '@data/users/users.query';
import { PlainDropdownFilterComponent } from '@ui-kit/filters/plain-dropdown-filter.component';
import type { PlainFilterItem } from '@ui-kit/filters/plain-filter.model';
import { IconFilterComponent } from '@ui-kit/icons/icons.component';

/**
 * Uses a fake role id, which `filterMembers` also assigns to legacy members, so they can be
 * filtered like a role.
 */
const legacyItem: PlainFilterItem = {
  id: LEGACY_FAKE_ROLE_ID,
  value: LEGACY_ROLE_NAME,
  hint: LEGACY_NOTICE,
};

@Component({
  selector: 'app-role-dropdown-filter',
  imports: [IconFilterComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      isSearch
      idTest="filter-role"
      label="Roles"
      [popupWidth]="256"
      [items]="items()"
      [selectedIds]="preselected()"
      [dividerIndex]="firstCustomIndex()"
      (changed)="applied.emit($event)"
    >
      <app-icon-filter />
    </app-plain-dropdown-filter>
  `,
})
export class RoleDropdownFilterComponent {
  readonly preselected = input<readonly string[] | null>();
  /** Emits the ids of the chosen roles, or an empty list when the user clears the filter. */
  readonly applied = output<string[]>();

  private readonly roles = toSignal(inject(RolesQuery).all$, { initialValue: [] });
  private readonly hasLegacy = toSignal(inject(UsersQuery).hasLegacy$);
  /**
   * The legacy entry comes first and exists only if there are legacy members, so it shifts the
   * roles below it by one.
   */
  protected readonly items = computed((): PlainFilterItem[] => [
    ...(this.hasLegacy() ? [legacyItem] : []),
    ...this.roles().map(({ id, name }) => ({ id, value: name })),
  ]);
  /** The index of the menu's first custom role, which has a divider above it. */
  protected readonly firstCustomIndex = computed(() => {
    // With two default roles before the first custom one, the index is 2, or 3 with the legacy
    // entry on top. Null means no custom roles and no divider. A single divider can separate the
    // groups only if the default roles come first.
    const index = this.roles().findIndex(({ isDefault }) => !isDefault);
    return index < 0 ? null : index + (this.hasLegacy() ? 1 : 0);
  });
}
