/*
 * Shows the active role and derives from it, the signed-in user and the member counts which
 * buttons apply. Editing and copying only emit an action for the parent to carry out, while
 * deletion is done here after a confirmation. If the active id has no loaded role, the roles are
 * loaded once more before the user is sent back. Both deletion and reloading wait for a response,
 * so they check afterwards whether the user has moved on in the meantime.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  output,
  signal,
  untracked,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AccessControlService } from '@core/access-control/access-control.service';
import type { AnalyticsEventName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isSuccess } from '@core/utils/operation-status.model';
import type { Role } from '@data/roles/role.model';
import { RolesQuery } from '@data/roles/roles.query';
import { RolesService } from '@data/roles/roles.service';
import { UsersQuery } from '@data/users/users.query';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import {
  IconCopyComponent,
  IconPencilComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import { type ModalProperties, ModalService } from '@ui-kit/modal/modal.service';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { RoleTooltipConstants } from '../permissions/permission-texts.model';
import type { RoleViewAction } from '../state/roles-view.store';
import { CallsSectionComponent } from './calls-section.component';
import {
  AccountSectionComponent,
  AutodialerSectionComponent,
  BasicActionsSectionComponent,
  CommunicationHistorySectionComponent,
  IntegrationsSectionComponent,
  NumbersSectionComponent,
  ReportsSectionComponent,
  SupervisorSectionComponent,
  TeamSectionComponent,
} from './viewer-sections.component';

const deletionQuestion: ModalProperties = {
  title: 'Delete role',
  description:
    "You won't be able to recover it after deleting. \nAre you sure you want to continue?",
  confirmText: 'Delete',
  cancelText: 'Cancel',
};

/** Shows the rights of the active role, with buttons to edit, copy or delete it. */
@Component({
  selector: 'app-role-viewer',
  imports: [
    AccountSectionComponent,
    AutodialerSectionComponent,
    BasicActionsSectionComponent,
    CallsSectionComponent,
    CommunicationHistorySectionComponent,
    CutTextDirective,
    IconCopyComponent,
    IconPencilComponent,
    IconTrashComponent,
    IntegrationsSectionComponent,
    LoadFailureComponent,
    NumbersSectionComponent,
    ReportsSectionComponent,
    RoundButtonComponent,
    ScrollbarComponent,
    SupervisorSectionComponent,
    TeamSectionComponent,
    TooltipDirective,
  ],
  templateUrl: './role-viewer.component.html',
  styleUrls: ['../role-pane.scss', './role-viewer.component.scss'],
})
export class RoleViewerComponent {
  /**
   * An action without a target asks the parent to leave the current role and return to the default
   * view.
   */
  readonly actionSelected = output<RoleViewAction>();

  private readonly accessControlService = inject(AccessControlService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly modalService = inject(ModalService);
  private readonly rolesQuery = inject(RolesQuery);
  private readonly rolesService = inject(RolesService);
  private readonly toastService = inject(ToastNotificationsService);
  private readonly usersQuery = inject(UsersQuery);

  protected readonly help = RoleTooltipConstants;
  protected readonly role = this.rolesQuery.selectSignal((roles) => roles.getActive());
  /** The role id from the URL, if no role with that id is loaded. */
  private readonly missingId = this.rolesQuery.selectSignal((roles) => {
    const id = roles.getActiveId();
    // Before the roles have been loaded, no id counts as missing, so the first load doesn't cause
    // a needless reload.
    return id && roles.getHasCache() && !roles.hasEntity(id) ? id : null;
  });
  protected readonly hasLoadFailed = signal(false);

  private readonly areUsersLoaded = this.usersQuery.selectSignal((users) => users.getHasCache());
  private readonly memberCounts = toSignal(this.usersQuery.selectCountByRole());
  private readonly currentUser = toSignal(this.usersQuery.current$);
  /** Null until the users have been loaded. */
  private readonly hasMembers = computed(() => {
    // A role without an entry in the counts has no members, just like one with a count of 0. The
    // check that users are loaded keeps counts made too early from passing for an empty role.
    const [id, counts] = [this.role()?.id, this.memberCounts()];
    return id && counts && this.areUsersLoaded() ? !!counts[id] : null;
  });
  /**
   * False for default roles and for the signed-in user's own role.
   */
  protected readonly isChangeable = computed(
    () => !this.role()?.isDefault && this.role()?.id !== this.currentUser()?.role,
  );
  protected readonly isEditable = computed(
    () => !!this.role()?.isCovered && this.accessControlService.isAllowed('full', 'roles'),
  );
  /**
   * Compares with `false` because null means that the number of members isn't known yet. Negating
   * the value would allow deletion during that time.
   */
  protected readonly isDeletable = computed(() => this.isEditable() && this.hasMembers() === false);
  protected readonly deletionTooltip = computed(() => {
    // Checked first, so a user without the rights isn't told to reassign members.
    if (!this.isEditable()) return 'Insufficent permissions to delete this role';
    return this.hasMembers()
      ? "Assign this role's users to another role before deleting it"
      : 'Delete';
  });

  constructor() {
    // Depends on `missingId` alone. Without `untracked`, signals read while the reload starts
    // would become dependencies and could run it again.
    effect(() => {
      if (this.missingId()) void untracked(() => this.reloadMissingRole());
    });
  }

  protected edit({ id }: Role): void {
    this.sendEvent('Edit_Custom_Role');
    this.actionSelected.emit({ action: 'edit', target: id });
  }

  protected copy({ id }: Role): void {
    this.sendEvent('Create_Custom_Role_Copy');
    this.actionSelected.emit({ action: 'new', target: id });
  }

  protected async delete({ id, name }: Role): Promise<void> {
    // Sent before the question, so it also counts deletions that the user then cancels.
    this.sendEvent('Delete_Custom_Role');
    if (!(await this.modalService.ask(deletionQuestion))) return;
    const { status } = await this.rolesService.delete(id);
    // The viewer stays on the role if deletion fails, with no success message.
    if (!isSuccess(status)) return;
    this.toastService.openSuccess(`Role ${name} has been successfully deleted`);
    // An active id at this point means that another role was opened while the question or the
    // request was pending. Going back would take the user away from it.
    const hasOpenedAnotherRole = this.rolesQuery.getActiveId() !== null;
    if (!hasOpenedAnotherRole) this.emitBack();
  }

  /**
   * Reloads the roles, because a colleague may have created the missing role since the last load.
   */
  protected async reloadMissingRole(): Promise<void> {
    // Remembered before waiting, to be compared afterwards. If "7" was missing and the reload
    // finds it, `missingId` becomes null. If the user has opened "8" instead, it is no longer "7"
    // either. In both cases nothing more is done.
    const missingId = this.missingId();
    // Clears the failure of an earlier attempt while the new one is running.
    this.hasLoadFailed.set(false);
    const areRolesLoaded = await this.rolesQuery.refresh();
    const isStillMissing = !!missingId && this.missingId() === missingId;
    if (!isStillMissing) return;
    // After a failed load it isn't known whether the role exists, so the failure is shown instead
    // of the message that the role could not be found.
    if (!areRolesLoaded) {
      this.hasLoadFailed.set(true);
      return;
    }
    this.toastService.openError('Could not find the target role');
    this.emitBack();
  }

  private emitBack(): void {
    // The callers wait for requests, and the component may be destroyed by then. An Angular output
    // throws an error if it emits after that.
    if (!this.destroyRef.destroyed) this.actionSelected.emit({ action: 'view' });
  }

  private sendEvent(event: AnalyticsEventName): void {
    this.analyticsService.sendEvent(event, this.analyticsScreen.value);
  }
}
