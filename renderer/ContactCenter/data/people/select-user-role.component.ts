import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { partition } from '@core/utils/array-utils.model';
import { isNoChanges, isSuccess } from '@core/utils/operation-status.model';
import { SingleRun } from '@core/utils/task-queues.model';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { NotFoundResultComponent } from '@ui-kit/empty-results/not-found-result.component';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { PanelHeadingComponent } from '@ui-kit/widget/panel-heading.component';
import { RoleRightsService } from '../access/role-rights.service';
import * as RoleUtils from '../roles/role-utils.model';
import type { Role } from '../roles/role.model';
import { RolesQuery } from '../roles/roles.query';
import { getFullUserName } from '../users/user-rules.model';
import type { User } from '../users/user.model';
import { UsersQuery } from '../users/users.query';
import { UsersService } from '../users/users.service';
import { UserCardComponent } from './user-card.component';

/**
 * A list of roles to choose from. If `user` and `showButtons` are set, the button "Change" saves
 * the user's new role. Otherwise, the parent component has to save the selected role.
 */
@Component({
  selector: 'app-select-user-role',
  imports: [
    FormsModule,
    IconInfoComponent,
    LoadFailureComponent,
    MatRadioButton,
    MatRadioGroup,
    NotFoundResultComponent,
    PanelHeadingComponent,
    ScrollbarComponent,
    SearchHighlightDirective,
    SearchInputComponent,
    TooltipDirective,
    UserCardComponent,
    VScrollDirective,
  ],
  templateUrl: './select-user-role.component.html',
  styleUrl: './select-user-role.component.scss',
})
export class SelectUserRoleComponent {
  /** The guid of the user whose role is changed. */
  readonly user = input<string | null>();
  /** The id of the selected role. By default, the current role of `user` is selected. */
  readonly selectedRole = input<string | null>();
  /** Adds the option "Legacy" for users who have a role from the old permission model. */
  readonly addLegacy = input(false, { transform: booleanAttribute });
  /** Offers the roles that the signed-in user may invite new members with. */
  readonly isInvitation = input(false, { transform: booleanAttribute });
  readonly heading = input('');
  /** Shows "Cancel" and "Change". */
  readonly showButtons = input(false, { transform: booleanAttribute });
  /** Emits each selected role, before it is saved. */
  readonly selected = output<string>();
  /** Emits when the panel should be closed. */
  readonly undoChanges = output<false>();

  private readonly roleRightsService = inject(RoleRightsService);
  protected readonly rolesQuery = inject(RolesQuery);
  private readonly toastService = inject(ToastNotificationsService);
  private readonly usersService = inject(UsersService);

  protected readonly legacy = {
    id: RoleUtils.LEGACY_FAKE_ROLE_ID,
    name: RoleUtils.LEGACY_ROLE_NAME,
    notice: RoleUtils.LEGACY_NOTICE,
  };
  protected readonly userRecord = inject(UsersQuery).selectSignal((users) =>
    users.getEntity(this.user() ?? ''),
  );
  /**
   * The role picked in this list. It stays selected even if a colleague changes the user's role.
   */
  private readonly pickedRoleId = linkedSignal<unknown, string | null>({
    source: () => [this.user(), this.selectedRole()],
    computation: () => null,
  });
  protected readonly chosenRoleId = computed(
    () => this.pickedRoleId() ?? (this.selectedRole() || this.userRecord()?.role),
  );

  protected readonly search = signal('');
  private readonly status = this.rolesQuery.selectSignal((roles) => roles.getValue());
  private readonly roles = toSignal(this.rolesQuery.all$, { initialValue: [] });
  private readonly matchingRoles = computed(() =>
    this.roles().filter((role) => RoleUtils.searchMatches(role, this.search())),
  );
  protected readonly isLegacyShown = computed(
    () => this.addLegacy() && RoleUtils.searchMatchesByName(this.legacy.name, this.search()),
  );
  private readonly rolesByAvailability = computed(() => {
    const [available, unavailable] = partition(this.matchingRoles(), ({ id, isCovered }) =>
      this.isInvitation() ? this.roleRightsService.getRights(id).mayInvite : isCovered,
    );
    return { available, unavailable };
  });
  protected readonly defaultRoles = computed(() =>
    this.rolesByAvailability().available.filter(({ isDefault }) => isDefault),
  );
  protected readonly customRoles = computed(() =>
    this.rolesByAvailability().available.filter(({ isDefault }) => !isDefault),
  );
  protected readonly unavailableRoles = computed(() => this.rolesByAvailability().unavailable);

  private readonly saving = new SingleRun();
  protected readonly state = computed((): 'loading' | 'failed' | 'unmatched' | 'filled' => {
    const { loading, error } = this.status();
    if (this.saving.isRunning()) return 'loading';
    if (this.roles().length === 0) return loading || !error ? 'loading' : 'failed';
    const isFound = this.matchingRoles().length > 0 || this.isLegacyShown();
    return this.search().trim() && !isFound ? 'unmatched' : 'filled';
  });

  /** The role to save. Undefined if the selection is unchanged or the user can't assign it. */
  protected readonly newRole = computed((): Role | undefined => {
    const role = this.roles().find(({ id }) => id === this.pickedRoleId());
    return role?.isCovered && role.id !== this.userRecord()?.role ? role : undefined;
  });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect({
      read: () => {
        if (this.state() !== 'filled') return;
        element.querySelector('.mat-mdc-radio-checked')?.scrollIntoView({ block: 'nearest' });
      },
    });
  }

  protected pick(roleId: string): void {
    this.pickedRoleId.set(roleId);
    this.selected.emit(roleId);
  }

  protected async submit(): Promise<void> {
    const [user, role] = [this.userRecord(), this.newRole()];
    if (user && role) await this.saving.run(() => this.changeRole(user, role));
  }

  private async changeRole(user: User, role: Role): Promise<void> {
    const { status } = await this.usersService.changeRole([user.userGuid], role.id);
    if (isSuccess(status)) {
      const name = getFullUserName(user);
      this.toastService.openSuccess(`Role of ${name} has been successfully changed`);
    }
    if (isSuccess(status) || isNoChanges(status)) this.close();
  }

  protected close(): void {
    this.undoChanges.emit(false);
  }
}
