import { CdkDrag, type CdkDragDrop, CdkDropList } from '@angular/cdk/drag-drop';
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  ElementRef,
  input,
  output,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { InnerPresence } from '@data/statuses/main-status.model';
import { StatusSelectorMenuComponent } from '@data/statuses/selector/status-selector-menu.component';
import { StatusBadgeComponent } from '@data/statuses/status-badge.component';
import { ButtonAssignmentComponent } from '../rows/button-assignment.component';
import { CustomStatusesEditorPanelEmptyComponent } from './custom-statuses-editor-panel-empty.component';
import { LOW_PERMISSIONS_TEXT, statusAddSettings } from './status-row-settings.model';
import { NAME_TAKEN_TEXT, StatusRowComponent } from './status-row.component';
import {
  addStatus,
  changePresence,
  isAutomaticStatus,
  isNameTaken,
  MAX_CUSTOM_STATUSES_COUNT,
  moveStatus,
  type StatusesDraft,
} from './statuses-draft.model';
import {
  type AddMoreOptions,
  StatusesEditorGroupComponent,
} from './statuses-editor-group.component';
import { StatusesEditorPanelComponent } from './statuses-editor-panel.component';

/** Shows a draft of the statuses and emits a new draft after every change. */
@Component({
  selector: 'app-statuses-editor-container',
  imports: [
    ButtonAssignmentComponent,
    CdkDrag,
    CdkDropList,
    CustomStatusesEditorPanelEmptyComponent,
    StatusBadgeComponent,
    StatusesEditorGroupComponent,
    StatusesEditorPanelComponent,
    StatusRowComponent,
    StatusSelectorMenuComponent,
  ],
  templateUrl: './statuses-editor-container.component.html',
  styleUrl: './statuses-editor-container.component.scss',
})
export class StatusesEditorContainerComponent {
  /** Null until the statuses are loaded. */
  readonly draft = input.required<StatusesDraft | null>();
  readonly initialDraft = input.required<StatusesDraft | null>();
  readonly mayEditStatuses = input.required({ transform: booleanAttribute });
  /** Locks the rows while the draft is being saved. */
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly draftChanged = output<StatusesDraft>();

  private readonly rows = viewChildren(StatusRowComponent);
  private readonly addRow = viewChild('addRow', { read: ElementRef });
  protected readonly statusAddSettings = statusAddSettings;
  protected readonly takenText = NAME_TAKEN_TEXT;

  protected readonly manualStatuses = computed(
    () => this.draft()?.systemStatuses.filter((status) => !isAutomaticStatus(status)) ?? [],
  );
  protected readonly automaticStatuses = computed(
    () => this.draft()?.systemStatuses.filter(isAutomaticStatus) ?? [],
  );

  /** The text typed as the name of a new status. Null if the user isn't adding a status. */
  protected readonly addingText = signal<string | null>(null);
  protected readonly hasAddingError = computed(() => {
    const [draft, text] = [this.draft(), this.addingText()];
    return !!draft && !!text?.trim() && isNameTaken(draft, text);
  });
  /** Whether the user has typed a name but not yet confirmed it with the checkmark button. */
  readonly isEditingState = computed(
    () => !!this.addingText()?.trim() || this.rows().some((row) => row.isUnconfirmed()),
  );

  protected readonly counter = computed(() => ({
    current: this.draft()?.customStatuses.length ?? 0,
    max: MAX_CUSTOM_STATUSES_COUNT,
  }));
  protected readonly addMoreOptions = computed((): AddMoreOptions => {
    const tooltip = 'Add status';
    if (!this.mayEditStatuses()) {
      return { disabled: true, tooltip, disabledTooltip: LOW_PERMISSIONS_TEXT };
    }
    const { current, max } = this.counter();
    const isFull = current >= max;
    return {
      disabled: isFull || this.addingText() !== null || this.disabled(),
      tooltip,
      disabledTooltip: isFull
        ? `You can only create up to ${max} custom statuses.Delete an existing status to create a new one.`
        : '',
    };
  });

  /**
   * The presences that the user can choose for a custom status, such as "Available". The menu
   * expects statuses, so each presence is represented by its system status.
   */
  protected readonly presenceChoices = computed(
    () =>
      this.draft()
        ?.systemStatuses.filter(({ selectable }) => selectable !== 'automatic')
        .map((status) => ({ ...status, id: status.systemPresence })) ?? [],
  );
  /** The id of the custom status whose presence menu is open. */
  private readonly activeStatusId = signal<string | null>(null);
  private readonly activeStatus = computed(() =>
    this.draft()?.customStatuses.find(({ id }) => id === this.activeStatusId()),
  );
  protected readonly activeSystemPresence = computed(
    () => this.activeStatus()?.systemPresence ?? '',
  );

  constructor() {
    effect(() => {
      const element: HTMLElement | undefined = this.addRow()?.nativeElement;
      element?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    });
  }

  /** Discards all names that the user hasn't confirmed yet. */
  cancelAssignments(): void {
    for (const row of this.rows()) row.cancel();
    this.addingText.set(null);
  }

  protected addNewStatus(draft: StatusesDraft, name: string | null): void {
    if (!name) return;
    this.addingText.set(null);
    this.draftChanged.emit(addStatus(draft, name));
  }

  protected moveDroppedStatus(
    draft: StatusesDraft,
    { previousIndex, currentIndex }: CdkDragDrop<unknown>,
  ): void {
    if (previousIndex === currentIndex) return;
    this.draftChanged.emit(moveStatus(draft, previousIndex, currentIndex));
  }

  protected togglePresenceMenu(statusId: string, isOpen: boolean): void {
    this.activeStatusId.set(isOpen ? statusId : null);
  }

  protected changePresence(value: string): void {
    const [draft, status] = [this.draft(), this.activeStatus()];
    const presence = Object.values(InnerPresence).find((candidate) => candidate === value);
    if (draft && status && presence) {
      this.draftChanged.emit(changePresence(draft, status, presence));
    }
  }
}
