/*
 * Turns the stored workgroups into dropdown options and converts between option ids and a
 * `WorkgroupsSelection`. The parent owns the selection: it comes in through `selected`, and the
 * dropdown's events go out as new selections, so this component keeps no copy. The options, the
 * divider and the selected ids are computed, so they follow the inputs and the loaded workgroups.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { PlainDropdownFilterComponent } from '@ui-kit/filters/plain-dropdown-filter.component';
import type { PlainFilterItem } from '@ui-kit/filters/plain-filter.model';
import { IconTeamComponent } from '@ui-kit/icons/icons.component';
import { UsersGroupsQuery } from './users-groups.query';
import { UsersGroupsStateService } from './users-groups-state.service';
import {
  directOptionId,
  mineOptionId,
  toOption,
  toOptionIds,
  toSelection,
  type WorkgroupsSelection,
} from './workgroups-selection.model';

/** Filters by workgroup. If `isFullView` is false, one option covers all the user's workgroups. */
@Component({
  selector: 'app-workgroups-filter',
  imports: [IconTeamComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      label="Workgroup"
      searchPlaceholder="Search by employee or workgroup name"
      [isSearch]="isFullView()"
      [popupWidth]="256"
      [ready]="groups() !== null"
      [items]="items()"
      [dividerIndex]="dividerIndex()"
      [selectedIds]="selectedIds()"
      (changed)="changed.emit(toSelection($event, groups() ?? []))"
      (applied)="applied.emit(toSelection($event, groups() ?? []))"
      (cleared)="cleared.emit()"
    >
      <app-icon-team />
    </app-plain-dropdown-filter>
  `,
})
export class WorkgroupsFilterComponent {
  /**
   * Null or undefined means that nothing is selected.
   */
  readonly selected = input<WorkgroupsSelection | null>();
  readonly isFullView = input(false, { transform: booleanAttribute });
  readonly showDirectCallsOption = input(false, { transform: booleanAttribute });

  readonly changed = output<WorkgroupsSelection>();
  readonly applied = output<WorkgroupsSelection>();
  readonly cleared = output();

  private readonly usersGroupsQuery = inject(UsersGroupsQuery);
  /**
   * Templates can reach only members of the class, so the imported function needs a field.
   */
  protected readonly toSelection = toSelection;
  /** Null until the workgroups are loaded. */
  protected readonly groups = this.usersGroupsQuery.selectSignal((groups) =>
    groups.getHasCache() ? groups.getAll() : null,
  );
  /**
   * "Direct calls" has to stay first, because `dividerIndex` counts on it. In the full view, the
   * workgroups are missing from the list until they are loaded.
   */
  protected readonly items = computed((): PlainFilterItem[] => {
    const direct = { id: directOptionId, value: 'Direct calls', excludeFromSearch: true };
    const mine = { id: mineOptionId, value: 'Calls to my workgroups', excludeFromSearch: true };
    return [
      ...(this.showDirectCallsOption() ? [direct] : []),
      ...(this.isFullView() ? (this.groups() ?? []).map(toOption) : [mine]),
    ];
  });
  /**
   * Index 1 is the place right after "Direct calls". There is no divider unless workgroups follow
   * that option.
   */
  protected readonly dividerIndex = computed(() =>
    this.showDirectCallsOption() && this.isFullView() && this.groups()?.length ? 1 : null,
  );
  /**
   * For the guids 'sales' and 'support', the full view selects both options, and the compact view
   * selects just 'mine'.
   */
  protected readonly selectedIds = computed(() =>
    toOptionIds(this.selected() ?? { guids: [] }, { isFullView: this.isFullView() }),
  );

  constructor() {
    // A colleague may have created a workgroup since the first load.
    if (this.usersGroupsQuery.getHasCache()) void inject(UsersGroupsStateService).refresh();
  }
}
