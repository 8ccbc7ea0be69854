/*
 * Connects one status to the generic row component. The status and the draft come in as inputs,
 * and each edit computes a changed draft and emits it. The row doesn't keep that draft, so the
 * parent must pass it back in for the change to show. The only state held here is the text being
 * typed, which is compared with the confirmed name to detect an unfinished or duplicate name.
 */
import {
  booleanAttribute,
  Component,
  computed,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import type { MatMenu } from '@angular/material/menu';
import {
  InnerPresenceLabels,
  isSelectableAny,
  type MainStatus,
} from '@data/statuses/main-status.model';
import { StatusBadgeComponent } from '@data/statuses/status-badge.component';
import { ButtonAssignmentComponent } from '../rows/button-assignment.component';
import { getStatusSettings } from './status-row-settings.model';
import {
  deleteStatus,
  isAutomaticStatus,
  isNameTaken,
  renameStatus,
  changeVisibility,
  type StatusesDraft,
} from './statuses-draft.model';

export const NAME_TAKEN_TEXT =
  'Please choose a unique name, as a status with this name already exists';

/** A row for viewing and editing one of the statuses in the draft. */
@Component({
  selector: 'app-status-row',
  imports: [ButtonAssignmentComponent, StatusBadgeComponent],
  template: `
    <app-button-assignment
      [settings]="settings()"
      [disabled]="disabled()"
      [menu]="menu()"
      [action]="isSwitchShown() ? 'slide-toggle' : undefined"
      [hasError]="isTypedNameTaken()"
      [errorText]="takenText"
      [checked]="isVisible()"
      [name]="name()"
      [selectorName]="labels[status().systemPresence]"
      (checkedChange)="draftChanged.emit(changeVisibility(draft(), status(), $event))"
      (nameChange)="rename($event)"
      (textChange)="typedName.set($event)"
      (delete)="draftChanged.emit(deleteStatus(draft(), status().id))"
      (selectorMenuStateChange)="menuStateChange.emit($event)"
    >
      <app-status-badge aria-hidden="true" tooltipDisabled [status]="status()" />
    </app-button-assignment>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class StatusRowComponent {
  readonly status = input.required<MainStatus>();
  readonly draft = input.required<StatusesDraft>();
  /**
   * Serves only to tell saved statuses from those added since.
   */
  readonly initialDraft = input.required<StatusesDraft>();
  readonly mayEdit = input.required({ transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly menu = input<MatMenu | null>(null);
  /**
   * Emits the whole changed draft, not just the changed status.
   */
  readonly draftChanged = output<StatusesDraft>();
  readonly menuStateChange = output<boolean>();

  private readonly row = viewChild.required(ButtonAssignmentComponent);
  /**
   * Templates can reach only members of the class, so this constant and the imports below are
   * exposed as fields.
   */
  protected readonly takenText = NAME_TAKEN_TEXT;
  protected readonly labels = InnerPresenceLabels;
  protected readonly changeVisibility = changeVisibility;
  protected readonly deleteStatus = deleteStatus;

  protected readonly isVisible = computed(() => isSelectableAny(this.status()));
  /**
   * Custom statuses always have the switch. A system status has it only if the system doesn't set
   * it automatically.
   */
  protected readonly isSwitchShown = computed(
    () => !this.status().isSystem || !isAutomaticStatus(this.status()),
  );
  /**
   * A status added in this session is missing from the initial draft, so `isSaved` is false and
   * its presence can still be chosen. Once the initial draft contains its id, the presence is
   * locked.
   */
  protected readonly settings = computed(() =>
    getStatusSettings(this.status(), this.draft(), {
      mayEdit: this.mayEdit(),
      isSaved: this.initialDraft().customStatuses.some(({ id }) => id === this.status().id),
    }),
  );

  protected readonly name = computed(() => this.status().name);
  /** The text in the name field. Resets when the name in the draft changes. */
  protected readonly typedName = linkedSignal(this.name);
  /**
   * Spaces at the ends don't count: with "Lunch" in the draft, typing "Lunch " leaves nothing to
   * confirm.
   */
  readonly isUnconfirmed = computed(() => this.typedName().trim() !== this.name().trim());
  /**
   * Leaves out the status's own id, so changing "Lunch" to "LUNCH" isn't reported as a duplicate
   * of itself.
   */
  protected readonly isTypedNameTaken = computed(
    () => this.isUnconfirmed() && isNameTaken(this.draft(), this.typedName(), this.status().id),
  );

  /** Discards a name that the user hasn't confirmed yet. */
  cancel(): void {
    this.row().cancel();
  }

  protected rename(name: string | null): void {
    // Null and an empty name are ignored, and the draft keeps the old name.
    if (!name) return;
    // The linked signal resets only when the name in the draft changes. Setting the text here also
    // covers a confirmation that leaves that name as it was.
    this.typedName.set(name);
    this.draftChanged.emit(renameStatus(this.draft(), this.status().id, name));
  }
}
