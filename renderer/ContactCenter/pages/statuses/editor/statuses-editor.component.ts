/*
 * Loads the status catalog, keeps an editable draft next to the saved one, and sends the whole
 * draft back on save. The difference between the two drafts, together with names still being
 * typed, decides whether there are changes, whether saving is allowed and whether the user is
 * warned before leaving. Loading, discarding, refreshing and a successful save all go through
 * `initValues`, which resets both drafts. A timed flag separates updates caused by the user's own
 * save from those of colleagues, which make a changed draft outdated.
 */
import { Component, computed, DestroyRef, effect, inject, signal, viewChild } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { AccessControlService } from '@core/access-control/access-control.service';
import { toLoggedError } from '@core/http/logged-error.model';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { RoutePaths } from '@core/routing/route-paths.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { jsonEqual } from '@core/utils/object-utils.model';
import { SingleRun } from '@core/utils/task-queues.model';
import { StatusesAccessControlService } from '@data/access/statuses-access-control.service';
import type { StatusCatalog } from '@data/statuses/main-statuses-api.service';
import { MainStatusesController } from '@data/statuses/main-statuses.controller';
import { MainStatusesQuery } from '@data/statuses/main-statuses.query';
import { WarningMarkButtonComponent } from '@ui-kit/buttons/warning-mark-button.component';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { type ModalProperties, ModalService } from '@ui-kit/modal/modal.service';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { discardStatusesChangesTexts, statusEditorUnloadKey } from '../discard-question';
import {
  createDraft,
  isCustomStatusAdded,
  isCustomStatusDeleted,
  listStatuses,
  type StatusesDraft,
} from './statuses-draft.model';
import { StatusesEditorContainerComponent } from './statuses-editor-container.component';

/**
 * For this long after a save, changes to the statuses don't make the draft outdated, because the
 * save itself has probably caused them.
 */
const ownUpdatePeriodMs = 10_000;

const SaveWarningText =
  'Some status names still need confirmation. Click the checkmark buttons next to the green-bordered fields to continue.';

const answers = { confirmText: 'Yes, save changes', cancelText: 'No, go back to edit' };
/**
 * Asked if a saved custom status is missing from the draft. It takes precedence over
 * `additionQuestion`.
 */
const deletionQuestion: ModalProperties = {
  title: 'Reassigning active statuses',
  description:
    'Some agents are using statuses you’re hiding or deleting. Hiding default statuses will reassign them to the first available custom status with the same property. Hiding or deleting custom statuses will reassign them to the corresponding default status. Are you sure you want to proceed?',
  ...answers,
};
const additionQuestion: ModalProperties = {
  title: 'Changes confirmation',
  description:
    'Once saved, the properties of custom statuses cannot be changed. You’ll still be able to rename or delete custom statuses later. Are you sure you want to proceed?',
  ...answers,
};

/** The saved statuses, and the draft as it was before the user's changes. */
type SavedStatuses = { catalog: StatusCatalog; draft: StatusesDraft };

/** Lets the user edit a draft of all statuses and save all changes at once. */
@Component({
  selector: 'app-statuses-editor',
  imports: [
    LoadFailureComponent,
    StatusesEditorContainerComponent,
    TooltipDirective,
    WarningMarkButtonComponent,
  ],
  templateUrl: './statuses-editor.component.html',
  styleUrl: './statuses-editor.component.scss',
})
export class StatusesEditorComponent {
  private readonly accessControlService = inject(AccessControlService);
  protected readonly mainStatusesQuery = inject(MainStatusesQuery);
  private readonly mainStatusesController = inject(MainStatusesController);
  private readonly modalService = inject(ModalService);
  private readonly router = inject(Router);
  private readonly statusesAccessControlService = inject(StatusesAccessControlService);
  private readonly toastService = inject(ToastNotificationsService);

  /**
   * A required query throws if it is read before the container is rendered. `isNameUnconfirmed`
   * and `initValues` both read it.
   */
  private readonly container = viewChild.required(StatusesEditorContainerComponent);
  protected readonly saveWarningText = SaveWarningText;
  protected readonly mayEditStatuses = computed(() => this.statusesAccessControlService.mayEdit());

  /** Null until the statuses are loaded. */
  protected readonly savedStatuses = signal<SavedStatuses | null>(null);
  /**
   * Starts as the same object as `savedStatuses().draft`. The draft functions return new objects,
   * so edits leave the saved one intact for comparison.
   */
  protected readonly draft = signal<StatusesDraft | null>(null);
  protected readonly saving = new SingleRun();
  /** True during a save and, if the save succeeds, for `ownUpdatePeriodMs` afterwards. */
  private readonly saveButtonJustPressed = signal(false);
  /**
   * Holds the one pending timeout that ends the ignoring of updates. It must be cleared before a
   * new period starts, or the older timeout would end that period too early.
   */
  private ownUpdateTimer?: ReturnType<typeof setTimeout>;

  /**
   * Before loading, `?? null` makes both sides null, so nothing counts as changed.
   */
  private readonly isDraftChanged = computed(
    () => !jsonEqual(this.savedStatuses()?.draft ?? null, this.draft()),
  );
  /**
   * Typed names stay in the rows until they are confirmed, so comparing the drafts can't reveal
   * them.
   */
  protected readonly isNameUnconfirmed = computed(() => this.container().isEditingState());
  protected readonly hasChanges = computed(() => this.isDraftChanged() || this.isNameUnconfirmed());
  /**
   * `toObservable` needs an injection context, which a field initializer provides.
   */
  readonly hasChanges$ = toObservable(this.hasChanges);
  /** Whether loading failed. The query retries automatically, so this can become false again. */
  protected readonly hasFailed = this.mainStatusesQuery.selectSignal((statuses) =>
    statuses.hasLoadFailed(),
  );
  private readonly lastUpdate = this.mainStatusesQuery.selectSignal(
    (statuses) => statuses.getValue().lastUpdate,
  );
  /**
   * Whether the user has changed the draft, but a colleague has changed the statuses since the
   * draft was created. Saving is then disabled.
   */
  private readonly isDraftOutdated = computed(() => {
    const [savedStatuses, lastUpdate] = [this.savedStatuses(), this.lastUpdate()];
    // An update that arrives while the draft is unchanged isn't reported yet, but it counts as
    // soon as the user makes the first edit.
    if (!savedStatuses || !lastUpdate || !this.isDraftChanged() || this.saveButtonJustPressed()) {
      return false;
    }
    // With a catalog updated at 10:00:00, a last update at 10:00:05 makes the draft outdated, and
    // one at 10:00:00 doesn't. A date that can't be parsed gives NaN, so the result is false.
    return Date.parse(lastUpdate) > Date.parse(savedStatuses.catalog.updated);
  });

  /**
   * An unconfirmed name blocks saving because it isn't part of the draft, so the save would leave
   * it out.
   */
  protected readonly isSaveAllowed = computed(
    () =>
      this.isDraftChanged() &&
      !this.isNameUnconfirmed() &&
      !this.isDraftOutdated() &&
      !this.saving.isRunning(),
  );

  constructor() {
    // Injected here because `inject` doesn't work inside an effect callback.
    const windowUnloadController = inject(WindowUnloadController);
    effect((onCleanup) => {
      windowUnloadController.updateBeforeUnloadValue(statusEditorUnloadKey, this.hasChanges());
      // Runs before each rerun and on destruction, so the unload warning doesn't outlive the
      // editor.
      onCleanup(() => windowUnloadController.updateBeforeUnloadValue(statusEditorUnloadKey, false));
    });
    effect((onCleanup) => {
      if (!this.isDraftOutdated()) return;
      const toast = this.toastService.openError(
        'Your changes couldn’t be saved. Please refresh and try again.',
        { action: { label: 'Refresh', handler: () => void this.initValues() } },
      );
      // Closes the toast once the draft is no longer outdated, for example after a refresh, or
      // when the editor is destroyed.
      onCleanup(() => this.toastService.close(toast));
    });
    inject(DestroyRef).onDestroy(() => clearTimeout(this.ownUpdateTimer));
    // The container doesn't exist yet at this point. `initValues` touches it only after awaiting
    // the catalog.
    void this.initValues();
  }

  async onDiscardChanges(): Promise<void> {
    // Gets the catalog again instead of going back to `savedStatuses().draft`, and also clears the
    // names being typed.
    if (await this.modalService.ask(discardStatusesChangesTexts)) await this.initValues();
  }

  async onSave(): Promise<void> {
    const isConfirmed = await this.confirmSave();
    if (!isConfirmed) return;
    // A colleague may have changed the statuses while the confirmation dialog was open.
    const [savedStatuses, draft] = [this.savedStatuses(), this.draft()];
    if (savedStatuses && draft && this.isSaveAllowed()) {
      await this.saving.run(() => this.doSave(savedStatuses.catalog, draft));
    }
  }

  /** Replaces the draft with the currently saved statuses. */
  private async initValues(): Promise<void> {
    // The period counts from here, not from the end of the load. This call doesn't turn the
    // ignoring on, but it can prolong it: discarding 6 seconds after a save's reload began moves
    // the end from 10 to 16 seconds.
    this.stopIgnoringUpdatesLater();
    const catalog = await this.mainStatusesController.getCatalog();
    const draft = createDraft(catalog.statuses);
    // Both signals are set without an await in between, so effects don't see the new saved draft
    // next to the old edited one.
    this.savedStatuses.set({ catalog, draft });
    this.draft.set(draft);
    // Unconfirmed names live in the container and its rows, so replacing the draft wouldn't remove
    // them.
    this.container().cancelAssignments();
  }

  /**
   * Has no end of its own. `doSave` ends it through `initValues` after a success, or directly
   * after an error.
   */
  private ignoreUpdates(): void {
    clearTimeout(this.ownUpdateTimer);
    this.saveButtonJustPressed.set(true);
  }

  private stopIgnoringUpdatesLater(): void {
    clearTimeout(this.ownUpdateTimer);
    const stopIgnoringUpdates = () => this.saveButtonJustPressed.set(false);
    this.ownUpdateTimer = setTimeout(stopIgnoringUpdates, ownUpdatePeriodMs);
  }

  private async confirmSave(): Promise<boolean> {
    const [savedDraft, draft] = [this.savedStatuses()?.draft, this.draft()];
    if (!savedDraft || !draft) return false;
    // At most one question is asked: deleting one status and adding another brings up only the
    // deletion question. Changes such as renaming or reordering are saved without asking.
    if (isCustomStatusDeleted(savedDraft, draft)) return this.modalService.ask(deletionQuestion);
    if (isCustomStatusAdded(savedDraft, draft)) return this.modalService.ask(additionQuestion);
    return true;
  }

  private async doSave(catalog: StatusCatalog, draft: StatusesDraft): Promise<void> {
    // Must come before the request, because the update it causes may be noticed before the
    // response arrives.
    this.ignoreUpdates();
    try {
      const { operationStatus } = await this.mainStatusesController.update(
        catalog,
        listStatuses(draft),
      );
      // This result means that the statuses were saved but some agents weren't moved, so the code
      // goes on to reload as after a full success.
      if (operationStatus === 'cantFindNextStatusToTransferError') this.warnOfReassignment();
      else this.toastService.openSuccess('Status changes saved successfully');
      // Brings in the backend's ids for added statuses and the new `updated` time, against which
      // later updates are compared.
      await this.initValues();
    } catch (error) {
      console.error('Saving statuses', toLoggedError(error));
      // Colleagues' updates count again at once. The draft keeps the user's edits, so they can try
      // again.
      this.saveButtonJustPressed.set(false);
      this.toastService.openError(
        "Changes couldn't be saved due to a system error. Please try again or contact support if the issue persists.",
      );
    }
  }

  private warnOfReassignment(): void {
    // Users who can't view the supervisor workspace get the text without a button that leads
    // there.
    if (!this.accessControlService.isAllowed('view', 'contactcenter:supervisor')) {
      this.toastService.openWarning(
        'Statuses were saved, but some agents couldn’t be reassigned. This may affect productivity tracking. Please contact your supervisor — they can reassign statuses in the Statuses tab of Supervisor workspace.',
      );
      return;
    }
    const handler = () => void this.router.navigate([RoutePaths.supervisorWorkplace]);
    this.toastService.openWarning(
      "Statuses were saved, but some agents couldn't be reassigned. This may affect productivity tracking. Go to the Statuses tab in Supervisor workspace to reassign them manually.",
      { action: { label: 'Reassign manually', handler } },
    );
  }
}
