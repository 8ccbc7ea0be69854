import {
  booleanAttribute,
  ChangeDetectorRef,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { pickChangedParts } from '@data/interactions/unsaved-texts';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import {
  IconCancelComponent,
  IconCheckComponent,
  IconPencilComponent,
  IconTrashComponent,
  IconUndoComponent,
} from '@ui-kit/icons/icons.component';
import { InputErrorComponent } from '@ui-kit/inputs/input-error.component';
import { InputInlineBaseComponent } from '@ui-kit/inputs/input-inline.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import type { ContactName } from './contact-view.model';

/** How long the user can undo the deletion of a name. */
const UNDO_SECONDS = 5;

/**
 * An inline editor for a first and last name. Create a new instance for each client, because a new
 * `name` doesn't discard the typed text.
 */
@Component({
  selector: 'app-name-input',
  imports: [
    IconCancelComponent,
    IconCheckComponent,
    IconLabelDirective,
    IconPencilComponent,
    IconTrashComponent,
    IconUndoComponent,
    InlineLoaderSComponent,
    InputErrorComponent,
    InputInlineBaseComponent,
    TertiaryButtonComponent,
    TooltipDirective,
  ],
  templateUrl: './name-input.component.html',
  styleUrl: './name-input.component.scss',
})
export class NameInputComponent {
  readonly name = input.required<ContactName>();
  /**
   * The parts of the name that the user typed earlier but didn't save. The editor opens with these
   * parts, but doesn't take the focus.
   */
  readonly unsavedName = input<Partial<ContactName> | null>(null);
  readonly edit = input(false, { transform: booleanAttribute });
  readonly pendingDelete = input(false, { transform: booleanAttribute });
  readonly focusIfEdit = input(true, { transform: booleanAttribute });
  readonly deletedText = input('Name deleted');
  readonly allowDelete = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly placeholder = input('Add name...');
  readonly loading = input(false, { transform: booleanAttribute });
  /**
   * If this is true or a string, the editor reopens. A string is shown as the error message, and
   * prevents saving until the message is cleared.
   */
  readonly error = input<boolean | string>(false);

  readonly nameChange = output<ContactName>();
  readonly save = output<ContactName>();
  readonly undoChanges = output();
  readonly delete = output();
  /** Emits true when the user deletes the name, and false once the deletion is final or undone. */
  readonly waitForDelete = output<boolean>();
  readonly editStateChanged = output<boolean>();

  private readonly isOpened = linkedSignal({
    // The source is an object, so that an error always opens the editor. The value of
    // `edit || error` wouldn't change if an error is set when `edit` becomes false.
    source: () => ({ edit: this.edit(), error: this.error() }),
    computation: ({ edit, error }) => edit || !!error,
  });
  protected readonly isEditing = computed(() => this.isOpened() && !this.readonly());
  protected readonly isDeletePending = linkedSignal(() => this.pendingDelete());
  private readonly typedParts = linkedSignal((): Partial<ContactName> => this.unsavedName() ?? {});
  protected readonly isFocusedOnOpening = linkedSignal(
    () => this.focusIfEdit() && !this.unsavedName(),
  );
  protected readonly currentName = computed(() => ({ ...this.name(), ...this.typedParts() }));

  protected readonly fullName = computed(() => {
    const { firstName, lastName } = this.name();
    return `${firstName} ${lastName}`.trim();
  });
  protected readonly fullNameTooltip = computed(() => escapeHtml(this.fullName()));
  protected readonly errorMessage = computed(() => {
    const error = this.error();
    return typeof error === 'string' ? error : '';
  });
  private readonly isEmpty = computed(
    () => !this.currentName().firstName.trim() && !this.currentName().lastName.trim(),
  );
  protected readonly isSaveDisabled = computed(() => {
    const { firstName, lastName } = this.currentName();
    const isSame = firstName === this.name().firstName && lastName === this.name().lastName;
    return isSame || !!this.errorMessage() || this.isEmpty();
  });
  protected readonly saveTooltip = computed(() =>
    this.isEmpty() ? "Client can't be saved without name or last name" : 'Save',
  );
  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly lastNameField = viewChild<InputInlineBaseComponent>('lastNameField');
  private deletionTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.deletionTimer));
  }

  protected openEditor(): void {
    this.typedParts.set({});
    this.isFocusedOnOpening.set(this.focusIfEdit());
    this.isOpened.set(true);
    this.editStateChanged.emit(true);
    // Renders immediately, so that the field receives the letters that the user types next.
    this.changeDetectorRef.detectChanges();
    if (this.focusIfEdit()) this.lastNameField()?.forceFocus();
  }

  private closeEditor(): void {
    this.isOpened.set(false);
    this.editStateChanged.emit(false);
  }

  protected onChange(changedParts: Partial<ContactName>): void {
    // Keeps only the parts that differ from the saved name. A part that the user has changed back
    // must not be saved, because it could overwrite a colleague's newer change.
    this.typedParts.set(pickChangedParts({ ...this.currentName(), ...changedParts }, this.name()));
    this.nameChange.emit(this.currentName());
  }

  protected onSave(): void {
    // Does nothing if the editor is already closed, because a double click may click "Save" twice.
    const canSave = this.isOpened() && !this.isEmpty() && !this.errorMessage() && !this.loading();
    if (!canSave) return;
    const { firstName, lastName } = this.currentName();
    this.closeEditor();
    this.save.emit({ firstName: firstName.trim(), lastName: lastName.trim() });
  }

  protected onCancel(): void {
    this.typedParts.set({});
    this.isFocusedOnOpening.set(this.focusIfEdit());
    this.closeEditor();
    this.nameChange.emit(this.currentName());
    this.undoChanges.emit();
  }

  protected onDelete(): void {
    this.changeDeletePending(true);
    this.deletionTimer = setTimeout(() => {
      this.delete.emit();
      this.changeDeletePending(false);
    }, UNDO_SECONDS * 1000);
  }

  protected undoDelete(): void {
    clearTimeout(this.deletionTimer);
    this.changeDeletePending(false);
  }

  private changeDeletePending(isPending: boolean): void {
    this.isDeletePending.set(isPending);
    this.waitForDelete.emit(isPending);
  }
}
