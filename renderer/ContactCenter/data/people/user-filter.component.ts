import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { getFullUserName } from '../users/user-rules.model';
import type { User } from '../users/user.model';
import { UsersQuery } from '../users/users.query';
import { PlainDropdownFilterComponent } from '@ui-kit/filters/plain-dropdown-filter.component';
import type { PlainFilterItem } from '@ui-kit/filters/plain-filter.model';
import { IconTeamComponent } from '@ui-kit/icons/icons.component';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';
import { UserFilterIconComponent } from './user-filter-icon.component';
import {
  type SpecialOption,
  specialOptionIds,
  toOptionIds,
  toSelection,
  type UserFilterSelection,
} from './user-filter.model';

const defaultNoEmployeeDesc =
  'These calls typically happen when a caller is either routed directly to the General Voicemail Box or hangs up during greetings or IVR instructions, resulting in no specific employee handling a call';

const toItem = (user: User): PlainFilterItem => {
  const { userGuid, extension, is_deleted } = user;
  const name = getFullUserName(user);
  return {
    id: userGuid,
    value: extension ? { main: name, sub: extension } : name,
    deleted: is_deleted,
    icon: UserFilterIconComponent,
  };
};

/** Filters calls or messages by employee. Can also offer special options, such as "No employee". */
@Component({
  selector: 'app-user-filter',
  imports: [IconTeamComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      idTest="filter-employee"
      label="Employee"
      isSearch
      searchPlaceholder="Search by name or extension"
      [popupWidth]="256"
      [ready]="!isLoading()"
      [items]="items()"
      [selectedIds]="selectedIds()"
      [dividerIndex]="offeredOptions().length || null"
      [tooltip]="tooltip()"
      (changed)="changed.emit(toSelection($event, offeredOptions()))"
      (applied)="applied.emit(toSelection($event, offeredOptions()))"
      (cleared)="cleared.emit()"
    >
      <app-icon-team />
    </app-plain-dropdown-filter>
  `,
})
export class UserFilterComponent {
  readonly selected = input<UserFilterSelection | null>();
  readonly hideTooltip = input(false, { transform: booleanAttribute });
  readonly showDeleted = input(false, { transform: booleanAttribute });
  readonly hideNoEmployeeOption = input(false, { transform: booleanAttribute });
  readonly noEmployeeDesc = input<TooltipContent | null>();
  readonly showGvmOption = input(false, { transform: booleanAttribute });
  readonly gvmDesc = input<TooltipContent | null>();
  readonly showAnyPhoneOption = input(false, { transform: booleanAttribute });
  readonly anyPhoneDesc = input<TooltipContent | null>();

  readonly changed = output<UserFilterSelection>();
  readonly applied = output<UserFilterSelection>();
  readonly cleared = output();

  private readonly usersQuery = inject(UsersQuery);
  private readonly users = this.usersQuery.selectSignal((users) => users.getAll());
  protected readonly isLoading = this.usersQuery.selectSignal((users) => users.getValue().loading);
  protected readonly toSelection = toSelection;
  protected readonly offeredOptions = computed(() => {
    const offeredOptions: SpecialOption[] = [];
    if (!this.hideNoEmployeeOption()) offeredOptions.push('noEmployee');
    if (this.showAnyPhoneOption()) offeredOptions.push('anyPhone');
    if (this.showGvmOption()) offeredOptions.push('gvm');
    return offeredOptions;
  });
  private readonly specialItems = computed(() => {
    const items = {
      noEmployee: {
        value: 'No employee',
        hint: this.noEmployeeDesc() ?? defaultNoEmployeeDesc,
      },
      anyPhone: { value: 'Any phone number', hint: this.anyPhoneDesc() },
      gvm: { value: 'General voicemail box', hint: this.gvmDesc() },
    };
    return this.offeredOptions().map((option) => ({
      id: specialOptionIds[option],
      excludeFromSearch: true,
      ...items[option],
    }));
  });
  private readonly userItems = computed(() => {
    const users = this.users();
    return (this.showDeleted() ? users : users.filter((user) => !user.is_deleted)).map(toItem);
  });
  protected readonly items = computed(() => [...this.specialItems(), ...this.userItems()]);
  protected readonly selectedIds = computed(() =>
    toOptionIds(this.selected() ?? { guids: [] }, this.offeredOptions()),
  );
  protected readonly tooltip = computed(() =>
    this.hideNoEmployeeOption() && !this.hideTooltip() ? 'Filters outbound messages only' : '',
  );
}
