/*
 * Loads a role into a draft, tracks whether the form differs from it, and saves or discards the
 * result. The constructor starts `loadDraft`, which asks `findRole` for the role and opens the
 * form; edits then pass through `change`, and `save` hands the draft to `send`. Leaving is
 * reported to the parent through `actionSelected`. The dirty and saving flags live in the shared
 * RoleEditorContext, so they must be kept up to date at each step and cleared before the editor
 * asks to be closed.
 */
import { Component, computed, DestroyRef, inject, output, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { toLoggedError } from '@core/http/logged-error.model';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { NotificationTexts } from '@core/toasts/notification-texts.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isNoChanges, isSuccess } from '@core/utils/operation-status.model';
import { defaultRestrictive, isNew } from '@data/roles/role-utils.model';
import type { Role } from '@data/roles/role.model';
import { RolesQuery } from '@data/roles/roles.query';
import { RolesService } from '@data/roles/roles.service';
import type { User } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { openConfirmation } from '@ui-kit/modal/confirmation-modal.component';
import { discardChangesQuestion } from '@ui-kit/modal/discard-changes';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { filter, firstValueFrom } from 'rxjs';
import { RoleTooltipConstants } from '../permissions/permission-texts.model';
import {
  createRoleForm,
  findFormErrors,
  isRoleChanged,
  MAX_NAME_LENGTH,
  type RoleEditorForm,
  toRoleUpdate,
} from '../permissions/role-form.model';
import { RoleEditorContext } from '../state/role-editor-context';
import { RolesViewStateQuery } from '../state/roles-view-state.query';
import type { RoleViewAction } from '../state/roles-view.store';
import { CallsEditorSectionComponent } from './calls-editor-section.component';
import {
  AccountEditorSectionComponent,
  AutodialerEditorSectionComponent,
  BasicActionsEditorSectionComponent,
  CommunicationHistoryEditorSectionComponent,
  IntegrationsEditorSectionComponent,
  NumbersEditorSectionComponent,
  SupervisorEditorSectionComponent,
  TeamEditorSectionComponent,
} from './editor-sections.component';
import { injectMayGrant } from './inject-may-grant';
import { ReportsEditorSectionComponent } from './reports-editor-section.component';

/**
 * The key of the warning that appears when the user closes the application while the editor is
 * open.
 */
const UNLOAD_KEY = 'unload';

/**
 * loading ──> editing <──> saving
 *    └──> failed ──> loading
 */
type EditorState = 'loading' | 'failed' | 'editing' | 'saving';

/** The role as it was when the editor opened, and the current values of the form. */
type Draft = { role: Role; form: RoleEditorForm };

/** Edits an existing role, a copy of a role or a new role. */
@Component({
  selector: 'app-role-editor',
  imports: [
    AccountEditorSectionComponent,
    AutodialerEditorSectionComponent,
    BasicActionsEditorSectionComponent,
    CallsEditorSectionComponent,
    CommunicationHistoryEditorSectionComponent,
    InputComponent,
    IntegrationsEditorSectionComponent,
    LoadFailureComponent,
    NumbersEditorSectionComponent,
    ReportsEditorSectionComponent,
    ScrollbarComponent,
    SupervisorEditorSectionComponent,
    TeamEditorSectionComponent,
  ],
  templateUrl: './role-editor.component.html',
  styleUrls: ['../role-pane.scss', './role-editor.component.scss'],
  host: { '(document:keydown.escape)': 'closeByKey($event)' },
})
export class RoleEditorComponent {
  readonly actionSelected = output<RoleViewAction>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly stateForGuard = inject(RoleEditorContext);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dialog = inject(MatDialog);
  private readonly rolesQuery = inject(RolesQuery);
  private readonly rolesService = inject(RolesService);
  private readonly router = inject(Router);
  private readonly toastService = inject(ToastNotificationsService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly windowUnloadController = inject(WindowUnloadController);
  private readonly mayGrant = injectMayGrant();
  /**
   * Read once, when the editor is created. Later changes of the view state don't turn an open
   * editor from editing into copying; that takes a new instance. The same holds for roleId below.
   */
  private readonly view = inject(RolesViewStateQuery).getValue();
  private readonly roleId = this.rolesQuery.getActiveId();

  protected readonly help = RoleTooltipConstants;
  protected readonly maxNameLength = MAX_NAME_LENGTH;
  protected readonly state = signal<EditorState>('loading');
  /**
   * `role` stays the baseline for the whole session and only `form` is replaced, so comparisons
   * are made with the role as it was opened. Null until loading has succeeded.
   */
  protected readonly draft = signal<Draft | null>(null);
  private readonly errors = computed(() => {
    const draft = this.draft();
    return draft ? findFormErrors(draft.form) : [];
  });
  protected readonly isNameTooLong = computed(() => this.errors().includes('maxlength'));
  private readonly isDirty = toSignal(this.stateForGuard.formDirty$);
  /**
   * Needs both a change and a form without errors. A new role counts as changed from the start, so
   * it can be saved untouched if its initial values are valid.
   */
  protected readonly maySave = computed(() => this.isDirty() && this.errors().length === 0);

  constructor() {
    this.stateForGuard.formDirty$.next(false);
    // The unload warning is kept outside this component, so it would remain after the editor is
    // gone if it weren't switched off here.
    this.destroyRef.onDestroy(() =>
      this.windowUnloadController.updateBeforeUnloadValue(UNLOAD_KEY, false),
    );
    void this.loadDraft();
  }

  protected async loadDraft(): Promise<void> {
    this.state.set('loading');
    const role = await this.findRole();
    // The user may have left while the role was loading. Going on would switch the unload warning
    // back on after the destroy callback has switched it off, and nothing would clear it again. A
    // null role means that there is nothing to edit.
    const hasLeftEditor = this.destroyRef.destroyed || role === null;
    if (hasLeftEditor) return;
    if (role === 'load-failed') {
      this.state.set('failed');
      return;
    }
    this.draft.set({ role, form: createRoleForm(role) });
    this.stateForGuard.formDirty$.next(isNew(role));
    this.windowUnloadController.updateBeforeUnloadValue(UNLOAD_KEY, true);
    this.state.set('editing');
  }

  /**
   * Replaces the given fields and compares the whole form with the original role again. Undoing an
   * edit by hand therefore makes an existing role unchanged, while a new role stays dirty whatever
   * the form contains.
   */
  protected change(changes: Partial<RoleEditorForm>): void {
    const draft = this.draft();
    if (!draft) return;
    const form = { ...draft.form, ...changes };
    this.draft.set({ ...draft, form });
    this.stateForGuard.formDirty$.next(isNew(draft.role) || isRoleChanged(draft.role, form));
  }

  protected async save(): Promise<void> {
    const draft = this.draft();
    // Accepting only the "editing" state keeps a second click from sending the same draft again
    // while the first request is running.
    if (!draft || this.state() !== 'editing') return;
    if (this.errors().length > 0) {
      console.warn('[RoleEditorComponent.save]: form invalid:', this.errors());
      return;
    }
    this.state.set('saving');
    this.stateForGuard.saving$.next(true);
    try {
      await this.send(draft);
    } catch (error) {
      // The service has already shown the error, and the form keeps the user's input.
      console.error('[RoleEditorComponent.save]:', toLoggedError(error));
    } finally {
      // Runs after success and failure alike. Without it, a failed request would leave the editor
      // in "saving", where `save` and `close` both do nothing.
      this.state.set('editing');
      this.stateForGuard.saving$.next(false);
    }
    // Reached after failed requests too, because the catch block doesn't rethrow. The early
    // returns above skip it.
    this.analyticsService.sendEvent('Create_Custom_Role_Save', this.analyticsScreen.value);
  }

  /**
   * Does nothing while a request is running or a dialog is open, so Escape can't stack a second
   * confirmation on the first. Unsaved changes need a confirmation; because a new role is dirty
   * from the start, closing it untouched asks as well.
   */
  protected close(): void {
    const isDialogOpen = this.dialog.openDialogs.length > 0;
    if (this.state() === 'saving' || isDialogOpen) return;
    if (!this.stateForGuard.formDirty$.value) {
      this.cancel();
      return;
    }
    // A refusal is filtered out, and an answer that comes after the editor has been destroyed is
    // ignored.
    openConfirmation(this.dialog, discardChangesQuestion)
      .pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.cancel());
  }

  /** Closes the editor, unless the key press has already closed a menu or a dialog. */
  protected closeByKey(event: Event): void {
    if (!event.defaultPrevented) this.close();
  }

  private async send({ role, form }: Draft): Promise<void> {
    // Receives the stored role separately from the role that the form started with, so
    // toRoleUpdate can tell the user's edits from changes made elsewhere in the meantime. For a
    // new role, both are the same object.
    const mergeChanges = (storedRole: Role) => toRoleUpdate(storedRole, role, form, this.mayGrant);
    const { status, data } = isNew(role)
      ? await this.rolesService.create(mergeChanges(role))
      : await this.rolesService.put(role.id, mergeChanges);
    // With any other status the editor stays open and dirty, so the input isn't lost. "No changes"
    // counts as finished: the editor closes, but without the success toast.
    if (!isSuccess(status) && !isNoChanges(status)) return;
    if (isSuccess(status)) {
      const roleName = data?.name ?? form.name;
      const operation = isNew(role) ? 'created' : 'updated';
      this.toastService.openSuccess(`Role ${roleName} has been successfully ${operation}`);
    }
    // Must come before the event below, so that the flag no longer reports unsaved changes when
    // the parent reacts by closing the editor.
    this.stateForGuard.formDirty$.next(false);
    // A navigation already in progress will take the user to the page they chose. Selecting the
    // saved role now would compete with it.
    const hasUserClickedLink = !!this.router.currentNavigation();
    if (hasUserClickedLink) return;
    // A created role has an id only in the response, so that id comes first. Without response
    // data, the role that was active when the editor opened is shown.
    this.actionSelected.emit({ action: 'view', target: data?.id ?? this.roleId });
  }

  private cancel(): void {
    this.stateForGuard.formDirty$.next(false);
    // Returns to where the user came from: the source role after copying, no particular role after
    // starting from scratch, and the edited role otherwise.
    const previousRoleId = this.view.uiAction === 'new' ? this.view.copyFrom : this.roleId;
    // A missing entity proves a deletion only if the roles are cached. For example, if a colleague
    // deletes the source role while it is being copied, the target becomes null instead of an id
    // that no longer exists.
    const isDeleted =
      !!previousRoleId &&
      this.rolesQuery.getHasCache() &&
      !this.rolesQuery.hasEntity(previousRoleId);
    this.actionSelected.emit({ action: 'view', target: isDeleted ? null : previousRoleId });
  }

  /**
   * Returns the role to edit. Reloads the roles first, so that the form includes the latest changes
   * by colleagues. Returns null if the user can't edit the role. In that case, the editor closes
   * and a toast shows the reason.
   */
  private async findRole(): Promise<Role | 'load-failed' | null> {
    const areRolesLoaded = await this.rolesQuery.refresh();
    const user = await firstValueFrom(this.usersQuery.selectCurrentUser());
    if (!areRolesLoaded || !user) return 'load-failed';
    const { uiAction, copyFrom } = this.view;
    // Starting from scratch needs no source role, so the lookup and the permission checks below
    // are skipped.
    if (uiAction === 'new' && !copyFrom) {
      const newName = await firstValueFrom(this.rolesQuery.selectNewDefaultName());
      return defaultRestrictive(newName);
    }
    const existingRole = this.rolesQuery.getEntity(copyFrom ?? this.roleId ?? '');
    if (!existingRole) return this.leaveWithError('Could not find the target role');
    // Checked after the refresh, so the decision rests on the reloaded role. The role still
    // exists, and its id is passed on so that the user lands on its view.
    const obstacle = this.findObstacle(existingRole, user);
    if (obstacle) return this.leaveWithError(obstacle, existingRole.id);
    if (uiAction === 'edit') return existingRole;
    const copy = await firstValueFrom(this.rolesQuery.selectCopyFrom(existingRole.id));
    return copy ?? null;
  }

  /** Returns the reason why the user can't edit or copy the role, or null if they can. */
  private findObstacle(role: Role, currentUser: User): string | null {
    // The first two obstacles concern editing only. A default role, or the user's own role, can
    // therefore be copied, provided that it is covered; the last check applies to both actions.
    const isEditing = this.view.uiAction === 'edit';
    if (isEditing && role.isDefault) {
      return `It is not possible to edit the default role of ${role.name}`;
    }
    if (isEditing && role.id === currentUser.role) {
      return 'It is not possible to edit personal role';
    }
    return role.isCovered ? null : NotificationTexts.accessError;
  }

  private leaveWithError(message: string, target?: string): null {
    // The callers get here after waiting for data. If the editor has been closed since, a toast
    // and a change of view would disturb whatever the user is doing now.
    if (this.destroyRef.destroyed) return null;
    this.toastService.openError(message);
    this.actionSelected.emit({ action: 'view', target });
    return null;
  }
}
