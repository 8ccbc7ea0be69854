/*
 * Renders the status, user, business number and role selectors with fixed data, so they can be
 * tried without a server. The component provides its own stores and queries, and replaces the API
 * and access services with small objects that answer from the constants above the class. Because
 * `numbers` and `roles` feed both these fake answers and the fields bound in the template, the
 * preselected values refer to rows that the fake services deliver. The providers belong to the
 * component, so its child selectors receive these instances.
 */
import { Component } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { BusinessNumbersAccessService } from '@data/access/business-numbers-access.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { BusinessNumbersApiService } from '@data/business-numbers/business-numbers-api.service';
import { BusinessNumbersSelectorComponent } from '@data/business-numbers/business-numbers-selector.component';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { BusinessNumbersStore } from '@data/business-numbers/business-numbers.store';
import { SelectUserRoleComponent } from '@data/people/select-user-role.component';
import { UsersCheckboxSelectorComponent } from '@data/people/users-selector/users-checkbox-selector.component';
import { RoleListItemComponent } from '@data/roles/role-list-item.component';
import { toListItem } from '@data/roles/role-list-item.model';
import { defaultRestrictive } from '@data/roles/role-utils.model';
import type { Role } from '@data/roles/role.model';
import { RolesApiService } from '@data/roles/roles-api.service';
import { RolesQuery } from '@data/roles/roles.query';
import { RolesStore } from '@data/roles/roles.store';
import { ActiveStatusesApiService } from '@data/statuses/active-statuses-api.service';
import { ActiveStatusesService } from '@data/statuses/active-statuses.service';
import { StatusSelectorComponent } from '@data/statuses/selector/status-selector.component';
import { UserDetailsQuery } from '@data/user-details/user-details.query';
import { UserRole } from '@data/users/user.model';
import { UsersService } from '@data/users/users.service';
import { createNumber, demoDirectory, demoStatuses, demoUsers } from '../demo-directory';

/**
 * The index becomes the last digit, so 'Sales' is created with +15550100140 and the fourth label
 * with +15550100143. This keeps the numbers distinct. With more than ten labels the index would
 * take two digits and the later numbers would be one digit longer.
 */
const numbers = ['Sales', 'Support office', 'Tier 2 support', 'Billing of the eastern states'].map(
  (label, index) => createNumber(`+1555010014${index}`, label),
);
/**
 * Index 2 is 'Tier 2 support', so reordering the labels moves the restriction to another number.
 * `isAllowed` in the providers drops the first character of this value and refuses a scope that
 * ends with the rest. The same value is preselected through `chosenNumbers`, which shows a number
 * that is selected although access to it is refused.
 */
const unmanageable = numbers[2]?.number ?? '';

/**
 * The entries list just the fields that matter here. The `map` at the end lays each one over a
 * fresh `defaultRestrictive()` result, and the order of the two spreads matters: the entry comes
 * last, so its own values win over the defaults.
 */
const roles: Role[] = [
  { id: UserRole.TenantAdmin, name: 'Administrator', isDefault: true, isCovered: false },
  { id: UserRole.TenantAgent, name: 'Agent', isDefault: true },
  { id: 'second-line', name: 'Second line', supervisorWorkplace: ['full' as const] },
  { id: 'night-shift', name: 'Night shift of the support office in the eastern states' },
].map((role) => ({ ...defaultRestrictive(), ...role }));

@Component({
  selector: 'app-selectors-demo',
  imports: [
    BusinessNumbersSelectorComponent,
    RoleListItemComponent,
    SelectUserRoleComponent,
    StatusSelectorComponent,
    UsersCheckboxSelectorComponent,
  ],
  template: `
    <h2>Selectors</h2>
    <h3>Status</h3>
    @for (variant of variants; track variant) {
      <div class="demo-panel light">
        @for (guid of guids; track guid) {
          <app-status-selector [class]="variant" [variant]="variant" [userGuid]="guid" />
        }
      </div>
    }
    <h3>Users</h3>
    <div class="lists">
      <app-users-checkbox-selector [selectedGuids]="chosenGuids" />
      <app-users-checkbox-selector
        heading="Change role"
        useControls
        [only]="guids"
        [disableGuids]="lockedGuids"
      />
      <app-users-checkbox-selector loading />
    </div>
    <h3>Business numbers</h3>
    <div class="lists">
      <app-business-numbers-selector
        showAddNumber
        showRefresh
        [selectedIds]="chosenNumbers"
        [notices]="notices"
      />
      <app-business-numbers-selector viewMode="wrapped" [selectedIds]="chosenNumbers" />
      <app-business-numbers-selector loading />
    </div>
    <h3>Roles</h3>
    <div class="lists">
      <app-select-user-role addLegacy selectedRole="second-line" />
      <div>
        @for (role of roles; track role.id) {
          <app-role-list-item [role]="role" [count]="$index * 7" [selected]="$index === 1" />
        }
      </div>
    </div>
  `,
  styles: `
    .row {
      width: calc((100% - 32px) / 3);
    }
    .lists {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: 16px;

      > * {
        height: 420px;
        border: 1px solid var(--border);
        border-radius: 16px;
        background: var(--surface);
        /* The button in the heading extends above the panel and must not be clipped. */
        clip-path: inset(-16px 0 0 round 0 0 16px 16px);
      }
    }
  `,
  providers: [
    ...demoDirectory,
    ActiveStatusesService,
    BusinessNumbersAccessService,
    BusinessNumbersQuery,
    BusinessNumbersStore,
    RolesQuery,
    RolesStore,
    {
      provide: AccessControlService,
      useValue: { isAllowed: (_: string, scope: string) => !scope.endsWith(unmanageable.slice(1)) },
    },
    {
      provide: ActiveStatusesApiService,
      useValue: {
        // Echoes the requested id with the current time, so a status change succeeds without a
        // request. The first argument is ignored and nothing is stored here.
        updateMain: async (_: string, id: string) => ({ id, lastChange: new Date().toISOString() }),
      },
    },
    { provide: AnalyticsService, useValue: { sendEvent: () => undefined } },
    {
      provide: BusinessNumbersApiService,
      useValue: {
        // Wraps the numbers in the same kind of success result that the caller unpacks. The list
        // of deleted numbers is present but empty, so no deleted entries come from this answer.
        getAll: async () => ({
          isSuccess: true,
          data: { phoneNumbers: numbers, deletedPhoneNumbers: [] },
        }),
      },
    },
    { provide: RolesApiService, useValue: { load: async () => roles } },
    { provide: UserAccessControlService, useValue: { mayEditUserProfile: async () => true } },
    { provide: UserDetailsQuery, useValue: {} },
    { provide: UsersService, useValue: {} },
  ],
})
export class SelectorsDemoComponent {
  /**
   * Each value is used twice in the template, as the CSS class and as the `variant` input. The
   * `.row` rule therefore takes effect in the second panel, where three selectors and two 16px
   * gaps fill the width: (100% - 32px) / 3.
   */
  protected readonly variants = ['default', 'row'] as const;
  /** Contains one user for each status. */
  protected readonly guids = demoUsers
    .slice(0, demoStatuses.length)
    .map(({ userGuid }) => userGuid);
  /**
   * Preselects the first two users in the first list. `slice` copies, so `guids` itself stays as
   * it is.
   */
  protected readonly chosenGuids = this.guids.slice(0, 2);
  /**
   * The remainder after the two chosen users: with five guids, indexes 2, 3 and 4 are locked. The
   * second list is limited to `guids`, so two of its users are left out of the lock.
   */
  protected readonly lockedGuids = this.guids.slice(2);
  /**
   * Combines an ordinary number with the refused one, so both cases appear as selected rows.
   */
  protected readonly chosenNumbers = [numbers[0]?.number ?? '', unmanageable];
  /**
   * The key is computed from the second number, because notices are looked up by number and not by
   * label. That number is not in `chosenNumbers`, so the notice belongs to an unselected row.
   */
  protected readonly notices = {
    [numbers[1]?.number ?? '']: 'Calls from this number are answered',
  };
  /**
   * `map` also hands the index and the array to `toListItem`, so an optional second parameter
   * added there would receive the index. In the template the position sets the counts 0, 7, 14 and
   * 21, and marks the second role as selected.
   */
  protected readonly roles = roles.map(toListItem);
}
