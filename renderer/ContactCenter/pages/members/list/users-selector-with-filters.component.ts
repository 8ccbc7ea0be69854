/*
 * Keeps the search text and chosen roles, restores them from storage, and passes their effective
 * values to the list below. `text` follows each keystroke, while `search` and `roles` are the
 * cleaned values that are applied, saved and reported. Events come back from the list: actions and
 * calls go to their controllers, and the visible members are remembered so that select-all can
 * work on them. Selection changes go through the shared `selection$` of `UserActionsController`,
 * which the list reads as well.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StorageService } from '@core/platform/storage.service';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { RoleRightsService } from '@data/access/role-rights.service';
import { LEGACY_FAKE_ROLE_ID } from '@data/roles/role-utils.model';
import { RolesQuery } from '@data/roles/roles.query';
import type { UserActionEvent } from '@data/users/user-actions.model';
import type { User } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { WebphoneThirdMethodsController } from '@webphone/controllers/webphone-third-methods.controller';
import { WebphoneCallInProgressError } from '@webphone/state/webphone-error.model';
import { debounceTime, skip } from 'rxjs';
import { UserActionsController } from '../actions/user-actions.controller';
import { type MembersFilter, selectUpToLimit } from './members-filter.model';
import { RoleDropdownFilterComponent } from './role-dropdown-filter.component';
import { UsersCheckboxSelectorWideComponent } from './users-checkbox-selector-wide.component';

const FILTER_KEY = 'users-search-filter';
const SAVE_DEBOUNCE_MS = 300;

/**
 * The list of members with a search field and a role filter. Their values are kept for the next
 * visit.
 */
@Component({
  selector: 'app-users-selector-with-filters',
  imports: [
    FormsModule,
    RoleDropdownFilterComponent,
    SearchInputComponent,
    UsersCheckboxSelectorWideComponent,
  ],
  template: `
    <div class="filters">
      <app-search-input
        class="search-white"
        placeholder="Search by name, number, or email"
        [hint]="text().length === 1 ? 'Type 1 more character' : null"
        [ngModel]="text()"
        (ngModelChange)="text.set($event ?? '')"
      />
      <app-role-dropdown-filter [preselected]="roles()" (applied)="applyRoles($event)" />
    </div>
    <app-users-checkbox-selector-wide
      [search]="search()"
      [roleFilter]="roles()"
      (actionClicked)="handleAction($event)"
      (dialTo)="dial($event)"
      (visibleUsers)="visibleMembers = $event"
      (selectAll)="toggleAll($event)"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 0;
    }
    .filters {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      padding: var(--space-m) var(--space-l);
    }
    app-search-input {
      width: 360px;
    }
    app-users-checkbox-selector-wide {
      flex: 1;
    }
  `,
})
export class UsersSelectorWithFiltersComponent {
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly roleRightsService = inject(RoleRightsService);
  private readonly storageService = inject(StorageService);
  private readonly userActionsController = inject(UserActionsController);
  private readonly webphoneThirdMethodsController = inject(WebphoneThirdMethodsController);

  /**
   * Read once, and declared above `text` and `chosenRoles` because both take their initial values
   * from it. It is a partial filter, so each part needs its own fallback.
   */
  private readonly storedFilter = this.storageService.getItem<Partial<MembersFilter>>(FILTER_KEY);
  protected readonly text = signal(this.storedFilter?.substr ?? '');
  /**
   * The applied search text. A single character doesn't start a search, because it would match
   * nearly every member.
   */
  protected readonly search = linkedSignal<string, string>({
    source: this.text,
    // Shortening "an" to "a" keeps searching for "an", and clearing the field then searches for
    // nothing. A first "a" typed into an empty field leaves the search empty. `previous` is
    // undefined on the first computation.
    computation: (text, previous) => (text.length === 1 ? (previous?.value ?? '') : text),
  });

  /**
   * Holds the choice as it was made or stored, possibly with ids of deleted roles. Read `roles` to
   * get the ones that apply.
   */
  private readonly chosenRoles = signal<readonly string[]>(this.storedFilter?.roles ?? []);
  private readonly hasLegacy = toSignal(inject(UsersQuery).hasLegacy$);
  /** The ids of all roles. Null until they are loaded. */
  private readonly existingRoleIds = inject(RolesQuery).selectSignal((roles) =>
    roles.getHasCache() ? new Set(roles.getAll().map(({ id }) => id)) : null,
  );
  /** The chosen roles, without deleted ones. Null means all roles. */
  protected readonly roles = computed(
    () => {
      // Each run builds a new array, so equality is decided by the joined ids. Otherwise a reload
      // of the roles would change the list's filter and show its placeholders again although the
      // same roles apply.
      const roleIds = this.existingRoleIds();
      // While the roles are loading every id passes, so a restored filter isn't lost. The legacy
      // id is also accepted without a matching role, but only while `hasLegacy$` reports true.
      const isExisting = (id: string) =>
        !roleIds || roleIds.has(id) || (id === LEGACY_FAKE_ROLE_ID && !!this.hasLegacy());
      const roles = this.chosenRoles().filter(isExisting);
      return roles.length > 0 ? roles : null;
    },
    { equal: (left, right) => left?.join() === right?.join() },
  );

  private readonly batchLimit = toSignal(inject(ConfigStateQuery).$usersBatchLimit);
  /**
   * A plain field is enough, because it is read only when `toggleAll` runs and nothing is rendered
   * from it.
   */
  protected visibleMembers: readonly User[] = [];

  constructor() {
    const filter = computed((): MembersFilter => ({ roles: this.roles(), substr: this.search() }));
    // The first value is the restored or empty filter and not a change, so it is skipped. Changes
    // less than 300 ms apart are saved and reported once, with the last value.
    toObservable(filter)
      .pipe(skip(1), debounceTime(SAVE_DEBOUNCE_MS), takeUntilDestroyed())
      .subscribe((changedFilter) => this.storeAndReportFilter(changedFilter));
  }

  protected applyRoles(roles: string[]): void {
    this.chosenRoles.set(roles);
    // An empty choice removes the filter. It is applied, but not reported as a use of the filter.
    if (roles.length > 0) {
      this.analyticsService.sendEvent('Apply_Roles_Filter', this.analyticsScreen.value, {
        Role: roles.join(),
      });
    }
  }

  protected handleAction(event: UserActionEvent): void {
    void this.userActionsController.handleAction(event);
  }

  protected async dial(number: string): Promise<void> {
    try {
      await this.webphoneThirdMethodsController.expand(normalizePhone(number));
    } catch (error) {
      // The user is already in a call, which the softphone shows, so no error message is needed.
      if (!(error instanceof WebphoneCallInProgressError)) throw error;
    }
  }

  protected toggleAll(isSelecting: boolean): void {
    // The result replaces the whole selection instead of being merged into it, so users selected
    // under an earlier filter are dropped as well. Only the visible members are offered for
    // selection, and those that fail `isSelectable` are excluded. Without a known limit, the
    // number is unbounded.
    const selection = isSelecting
      ? selectUpToLimit(this.visibleMembers, this.batchLimit() ?? Infinity, (user) =>
          this.roleRightsService.isSelectable(user),
        )
      : new Set<string>();
    this.userActionsController.selection$.next(selection);
  }

  private storeAndReportFilter(filter: MembersFilter): void {
    // Stored even when empty, so that a cleared filter stays cleared on the next visit. A search
    // of only spaces is stored too, but not reported.
    this.storageService.setItem(FILTER_KEY, filter);
    if (filter.substr.trim()) {
      this.analyticsService.sendEvent('Members_Search', this.analyticsScreen.value, {
        'Search Value': filter.substr,
      });
    }
  }
}
