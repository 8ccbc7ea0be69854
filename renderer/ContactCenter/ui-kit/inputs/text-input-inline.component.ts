import {
  booleanAttribute,
  ChangeDetectorRef,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import {
  IconCancelComponent,
  IconCheckComponent,
  IconPencilComponent,
} from '@ui-kit/icons/icons.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { InputErrorComponent } from './input-error.component';
import { InputInlineBaseComponent } from './input-inline.component';
import {
  type Edit,
  findInputError,
  type InputType,
  isSameEdit,
  isSameInput,
  type RecordId,
} from './input.model';
import { SecondClickDirective } from './second-click.directive';

/**
 * Text that the user can edit in place. The parent component saves or deletes the text and then
 * sets the new `text`. Buttons inside this element are shown beside the pencil.
 */
@Component({
  selector: 'app-text-input-inline',
  imports: [
    IconCancelComponent,
    IconCheckComponent,
    IconLabelDirective,
    IconPencilComponent,
    InlineLoaderSComponent,
    InputErrorComponent,
    InputInlineBaseComponent,
    TertiaryButtonComponent,
    TooltipDirective,
  ],
  templateUrl: './text-input-inline.component.html',
  styleUrl: './text-input-inline.component.scss',
  hostDirectives: [SecondClickDirective],
  host: {
    '[attr.aria-label]': 'null',
    '(focusout)': 'closeIfUnchanged($event)',
    '(keydown.enter)': 'preventLineBreak($event)',
    '(mouseenter)': 'isHovered.set(true)',
    '(mouseleave)': 'isHovered.set(false)',
  },
})
export class TextInputInlineComponent {
  readonly text = input<string | null>();
  /**
   * The id of the record that the text belongs to, for example of a contact. When the id changes,
   * the typed text is discarded.
   */
  readonly recordId = input<RecordId>(null);
  readonly edit = input(false, { transform: booleanAttribute });
  /** Text that the user typed earlier but didn't save. The editor opens with this text. */
  readonly unsavedText = input<string | null>(null);
  /**
   * Whether the editor closes when the user presses Enter or leaves the field without changing the
   * text. If there is no saved text, the editor stays open.
   */
  readonly closeUnchanged = input(false, { transform: booleanAttribute });
  readonly type = input<InputType>('text');
  readonly placeholder = input('');
  readonly ariaLabel = input<string | null>(null, { alias: 'aria-label' });
  readonly maxLength = input<number | null>();
  readonly minLength = input<number | null>();
  readonly hideCounter = input(false, { transform: booleanAttribute });
  /** `true` marks the text as invalid without showing a message. */
  readonly error = input<boolean | string | null>(false);
  readonly errorAlignment = input<'start' | 'end'>('start');
  /** Whether the error is shown only as a tooltip. */
  readonly errorHintDisabled = input(false, { transform: booleanAttribute });
  readonly tooltipShown = input(false, { transform: booleanAttribute });
  readonly tooltipShowIcon = input(false, { transform: booleanAttribute });
  /**
   * Whether `tooltipShown` opens and closes the error tooltip. By default, the tooltip appears on
   * hover.
   */
  readonly isTooltipManual = input(false, { transform: booleanAttribute });
  readonly saveTooltip = input('Save');
  readonly allowDelete = input(false, { transform: booleanAttribute });
  readonly deleteConfirmationText = input<string | null>();
  readonly deleteDisabled = input(false, { transform: booleanAttribute });
  readonly deleteDisabledTooltip = input<string | null>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  /** Whether the text is being saved or deleted. */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly autofocus = input(false, { transform: booleanAttribute });
  readonly focusIfEdit = input(false, { transform: booleanAttribute });
  /** Forces the hover style. */
  readonly hover = input(false, { transform: booleanAttribute });
  readonly size = input('small');

  /** Emits when the user starts or ends editing, but not when the parent component sets `edit`. */
  readonly editChange = output<boolean>();
  readonly textChange = output<string>();
  /** Like `editChange`, but emits only if the user clicked the pencil or `onEdit` was called. */
  readonly editNote = output<boolean>();
  readonly save = output<string>();
  readonly undoChanges = output<void>();
  readonly clearNote = output<true>();
  readonly delete = output<string>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly field = viewChild.required(InputInlineBaseComponent);

  protected readonly savedText = computed(() => this.text() ?? '');
  private readonly record = computed(() => ({ id: this.recordId(), edit: this.edit() }));
  protected readonly isEditing = linkedSignal<{ id: RecordId; edit: boolean }, boolean>({
    source: this.record,
    computation: ({ id, edit }, previous) => {
      const isOtherRecord = !previous || previous.source.id !== id;
      if (edit || !isOtherRecord) return edit;
      // When `recordId` changes, the editor opens with the unsaved text, if any. While this text is
      // being saved, the editor stays closed.
      return untracked(() => this.unsavedText() !== null && !this.loading());
    },
  });
  protected readonly isDeletePending = linkedSignal({
    source: this.recordId,
    computation: () => false,
  });
  protected readonly isHovered = signal(false);
  /**
   * The text that replaces the saved text when the editor opens. After a failed save, this is the
   * text that the user tried to save. For a new record, this is `unsavedText`.
   */
  private readonly submittedText = linkedSignal<{ id: RecordId; text: string }, string | null>({
    source: () => ({ id: this.recordId(), text: this.savedText() }),
    computation: ({ id }, previous) =>
      previous && previous.source.id === id ? null : untracked(this.unsavedText),
  });
  protected readonly currentText = linkedSignal<Edit, string>({
    source: () => ({
      recordId: this.recordId(),
      savedText: this.savedText(),
      isEditing: this.isEditing(),
    }),
    computation: (edit, previous) => {
      const text = this.savedText();
      if (!edit.isEditing) return text;
      const isStillEditing = previous?.source.isEditing && isSameEdit(previous.source, edit);
      if (!isStillEditing) return untracked(this.submittedText) ?? text;
      return previous.value === previous.source.savedText ? text : previous.value;
    },
  });

  /**
   * The visible error. This is the parent component's `error` until the typed text is validated.
   * Only email addresses and extensions are validated. If the editor opens with an unsaved text,
   * this text is validated immediately.
   */
  protected readonly shownError = linkedSignal<{ isEditing: boolean }, boolean | string | null>({
    source: () => ({ id: this.recordId(), error: this.error(), isEditing: this.isEditing() }),
    computation: ({ isEditing }) =>
      this.error() || (isEditing && untracked(() => this.findErrorInSubmittedText())),
  });

  protected readonly hasChanges = computed(
    () => !isSameInput(this.type(), this.currentText(), this.savedText()),
  );
  protected readonly errorText = computed(() => {
    const error = this.shownError();
    return typeof error === 'string' ? error : '';
  });
  protected readonly isSaveBlocked = computed(() => {
    const { length } = this.currentText().trim();
    const isTooLong = length > (this.maxLength() || Infinity);
    return (
      !this.hasChanges() || !!this.shownError() || length < (this.minLength() ?? 0) || isTooLong
    );
  });
  private readonly isUnchanged = computed(
    () => this.closeUnchanged() && this.isEditing() && !!this.savedText() && !this.hasChanges(),
  );
  protected readonly isCounterShown = computed(
    () => this.isEditing() && !!this.maxLength() && !this.hideCounter(),
  );

  /** The new text while it is being saved, otherwise the current text. */
  protected readonly shownText = computed(() => {
    const isBeingSaved = this.loading() && !this.isEditing();
    const textBeingSaved = isBeingSaved ? this.submittedText() : null;
    return textBeingSaved ?? this.currentText();
  });

  onEdit(isEditing: boolean): void {
    if (this.disabled() || this.readonly()) return;
    this.field().forceFocus();
    this.changeEditing(isEditing);
    this.editNote.emit(isEditing);
  }

  onSave(): void {
    if (this.isUnchanged()) {
      this.onCancel();
      return;
    }
    if (this.isSaveBlocked()) return;
    const text = this.currentText();
    const wasTextCleared = !text.trim() && !!this.savedText().trim();
    if (wasTextCleared && this.allowDelete()) {
      this.field().askToDelete();
      return;
    }
    this.submittedText.set(text);
    this.changeEditing(false);
    this.textChange.emit(text);
    this.save.emit(text);
    this.closeDeleteQuestion();
  }

  onCancel(): void {
    this.submittedText.set(null);
    this.changeEditing(false);
    this.textChange.emit(this.savedText());
    this.undoChanges.emit();
    this.closeDeleteQuestion();
  }

  private closeDeleteQuestion(): void {
    this.isDeletePending.set(false);
  }

  onChange(text: string): void {
    this.currentText.set(text);
    this.textChange.emit(text);
  }

  private findErrorInSubmittedText(): string | false {
    const [type, text] = [this.type(), this.submittedText()];
    const isValidated = type === 'email' || type === 'extension';
    return isValidated && text !== null && findInputError(type, text);
  }

  protected changeEditing(isEditing: boolean): void {
    this.isEditing.set(isEditing);
    this.editChange.emit(isEditing);
    // Renders immediately, so that the field is ready for the next letter.
    if (isEditing) this.changeDetectorRef.detectChanges();
  }

  /** Enter saves the text. By default, the browser would also add a line break. */
  protected preventLineBreak(event: Event): void {
    if (!this.isEditing() && event.target instanceof HTMLTextAreaElement) event.preventDefault();
  }

  protected closeIfUnchanged(event: FocusEvent): void {
    const { target: blurredElement, relatedTarget: newFocus } = event;
    const isFocusStillInside = newFocus instanceof Node && this.host.contains(newFocus);
    if (isFocusStillInside) return;
    // Waits until the browser has moved the focus.
    setTimeout(() => {
      // A click on the pencil opens the editor and removes the pencil, which also fires `focusout`.
      const wasButtonRemoved = blurredElement instanceof Node && !blurredElement.isConnected;
      // The field is still the active element if the user has only switched to another window.
      const isFieldStillActive = this.host.contains(document.activeElement);
      const hasUserLeftField = !wasButtonRemoved && !isFieldStillActive;
      if (hasUserLeftField && this.isUnchanged()) this.onCancel();
    });
  }

  onDelete(): void {
    this.delete.emit(this.savedText());
  }
}
