import {
  booleanAttribute,
  ChangeDetectorRef,
  computed,
  Directive,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  type Signal,
  signal,
  untracked,
  viewChild,
  type WritableSignal,
} from '@angular/core';
import type {
  AbstractControl,
  ControlValueAccessor,
  ValidationErrors,
  Validator,
} from '@angular/forms';
import { validatePhoneControl } from '@core/utils/phone-utils.model';
import {
  findInputError,
  getPhoneInputSize,
  type InputText,
  type InputType,
  isSameInput,
  toSavedText,
} from './input.model';

let lastId = 0;

type EditState = { savedText: InputText; isEditing: boolean };

/** The base class of `app-input` and `app-input-inline`, which also share a template. */
@Directive({ host: { '[attr.aria-label]': 'null' } })
export abstract class InputFieldDirective implements ControlValueAccessor, Validator {
  readonly type = input<InputType>('text');
  /** The saved value. When editing ends, the field discards the typed text and shows this value. */
  readonly text = input<InputText>();
  /** Whether the value is unsaved. If not set, the field compares its text with the saved value. */
  readonly hasChanges = input<boolean | null>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  /** Whether the value is being saved. */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly placeholder = input('');
  /** The accessible name of a field without a label. */
  readonly ariaLabel = input<string | null>(null, { alias: 'aria-label' });
  /** The width in px. */
  readonly width = input<number | null>();
  readonly maxLength = input<number | null>();
  readonly minLength = input<number | null>();
  readonly min = input<number | null>();
  readonly max = input<number | null>();
  readonly focusIfEdit = input(false, { transform: booleanAttribute });
  readonly autofocus = input(false, { transform: booleanAttribute });
  readonly omitValidation = input(false, { transform: booleanAttribute });
  readonly disableActiveOnUnfocus = input(false, { transform: booleanAttribute });
  readonly allowClear = input(true, { transform: booleanAttribute });
  /**
   * Whether Escape keeps the text instead of clearing the field. Set this on pages that Escape
   * closes.
   */
  readonly keepOnEscape = input(false, { transform: booleanAttribute });
  readonly allowDelete = input(false, { transform: booleanAttribute });
  readonly deleteConfirmationText = input<string | null>();
  readonly deleteDisabled = input(false, { transform: booleanAttribute });
  readonly deleteDisabledTooltip = input<string | null>();
  readonly showLock = input(false, { transform: booleanAttribute });
  readonly lockTooltip = input<string | null>();
  /** A tooltip that is shown while the field is focused. */
  readonly hint = input<string | null>();
  readonly inputTooltip = input<string | null>();
  /** Whether `tooltipShown` opens and closes the hint. By default, the hint appears on focus. */
  readonly isTooltipManual = input(false, { transform: booleanAttribute });
  readonly tooltipShown = input(false, { transform: booleanAttribute });
  readonly tooltipShowIcon = input(false, { transform: booleanAttribute });
  /** Forces the hover style. */
  readonly hover = input(false, { transform: booleanAttribute });
  readonly highlighted = input(false, { transform: booleanAttribute });
  readonly stretched = input(false, { transform: booleanAttribute });
  readonly highlightUnsaved = input(true, { transform: booleanAttribute });

  readonly textChange = output<string>();
  readonly save = output<string>();
  readonly delete = output<void>();
  readonly clearNote = output<true>();
  readonly hovered = output<boolean>();
  readonly focused = output<void>();
  /** Emits when the user leaves the field, but only if the field is bound to a form. */
  readonly touched = output<void>();

  protected abstract readonly isEditing: WritableSignal<boolean>;
  protected abstract readonly isDeletePending: WritableSignal<boolean>;
  protected abstract readonly isInError: Signal<boolean>;
  protected abstract readonly errorMessage: Signal<string>;
  protected readonly isDisabled: Signal<boolean> = this.disabled;

  // Some subclasses override these signals with inputs or computed values.
  readonly label: Signal<string | null | undefined> = signal(null);
  readonly labelHint: Signal<string | null | undefined> = signal(null);
  readonly bottomInfo: Signal<string | null | undefined> = signal(null);
  readonly errorAlignment: Signal<'start' | 'end'> = signal('start');
  protected readonly isErrorLineShown: Signal<boolean> = signal(false);
  protected readonly boxTooltip: Signal<string | null | undefined> = this.hint;
  protected readonly isEditOffered: Signal<boolean> = signal(false);
  /** The minimum height of a text area in px. */
  protected readonly minTextAreaHeight: Signal<number | null> = signal(null);

  protected readonly control =
    viewChild<ElementRef<HTMLInputElement | HTMLTextAreaElement>>('control');
  private readonly box = viewChild.required<ElementRef<HTMLElement>>('box');
  private readonly cancelButton = viewChild<ElementRef<HTMLButtonElement>>('cancelButton');
  protected readonly controlId = `input-${++lastId}`;

  protected readonly accessibleName = computed(
    () => this.ariaLabel() ?? (this.type() === 'password' && !this.label() ? 'password' : null),
  );

  protected readonly savedText = computed(() => toSavedText(this.type(), this.text()));
  private readonly editState = computed<EditState>(() => ({
    savedText: this.savedText(),
    isEditing: this.isEditing(),
  }));
  /**
   * The typed text. It is discarded when editing ends or the parent component sets a new `text`.
   */
  protected readonly currentText = linkedSignal<EditState, InputText>({
    source: this.editState,
    computation: ({ savedText, isEditing }, previous) => {
      if (!previous || !isEditing) return savedText;
      const typedText = previous.value;
      const hasNewText = savedText !== previous.source.savedText;
      // Many parent components set `text` to the typed text in another format, for example without
      // the spaces in a phone number. The field then keeps the typed text.
      const differsFromTyped = !isSameInput(this.type(), savedText, typedText);
      return hasNewText && differsFromTyped ? savedText : typedText;
    },
  });
  protected readonly unsavedChanges = linkedSignal({
    source: this.editState,
    computation: () => false,
  });
  private readonly active = linkedSignal<boolean, boolean>({
    source: () => this.isEditing(),
    computation: (isEditing, previous) => isEditing || (previous?.value ?? true),
  });

  protected readonly isInputReadonly = computed(() => !this.isEditing() || this.readonly());
  protected readonly isActive = computed(
    () => (this.isEditing() || this.loading()) && this.active(),
  );
  protected readonly isChanged = computed(() => this.hasChanges() ?? this.unsavedChanges());
  protected readonly unsaved = computed(
    () => this.highlightUnsaved() && this.isChanged() && !this.loading(),
  );
  private readonly isResting = computed(
    () => !this.isEditing() && !this.loading() && !this.readonly(),
  );
  protected readonly showActionClear = computed(
    () =>
      !!this.currentText() &&
      (this.isEditing() || this.loading()) &&
      this.allowClear() &&
      !this.readonly() &&
      !this.isDisabled(),
  );
  protected readonly showActionDelete = computed(
    () => !!this.savedText() && this.allowDelete() && !this.deleteDisabled() && this.isResting(),
  );
  protected readonly showActionDeleteDisabled = computed(
    () => this.deleteDisabled() && this.isResting(),
  );
  protected readonly deleteQuestion = computed(() => this.deleteConfirmationText() || 'Delete?');
  protected readonly formattedPhoneSize = computed(() => getPhoneInputSize(this.currentText()));

  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private reportChangeToForm = (_text: InputText): void => {};
  private reportVisitToForm?: () => void;

  constructor() {
    effect(() => {
      if (this.isEditing()) untracked(() => this.focus());
    });
  }

  /**
   * Focuses the field once it has been rendered. Without `force`, this only happens if
   * `focusIfEdit` is set and the user isn't typing in another field.
   */
  focus(force = false): void {
    const isUserTyping = () => !!document.activeElement?.matches(':read-write');
    const wasUserTypingElsewhere = isUserTyping();
    setTimeout(() => {
      // On a slow computer, the user may have clicked another field before this timer runs.
      const mayTakeFocus = this.focusIfEdit() && !wasUserTypingElsewhere && !isUserTyping();
      if (force || mayTakeFocus) this.control()?.nativeElement.focus();
    });
  }

  /** Focuses the field immediately, or once it has been rendered. */
  forceFocus(): void {
    const control = this.control()?.nativeElement;
    if (control) control.focus();
    else this.focus(true);
  }

  writeValue(value: InputText): void {
    this.currentText.set(value);
  }

  registerOnChange(reportChangeToForm: (text: InputText) => void): void {
    this.reportChangeToForm = reportChangeToForm;
  }

  registerOnTouched(reportVisitToForm: () => void): void {
    this.reportVisitToForm = reportVisitToForm;
  }

  validate(control: AbstractControl<string | null>): ValidationErrors | null {
    if (this.omitValidation()) return null;
    switch (this.type()) {
      case 'email': {
        const error = findInputError('email', control.value);
        // An empty field shows no error before the user has visited it.
        const isTooEarlyForError = !control.value && control.pristine && control.untouched;
        this.setError(isTooEarlyForError ? false : error);
        return error ? { email: control.value } : null;
      }
      case 'phone':
      case 'extension':
        return validatePhoneControl(control);
      default:
        return null;
    }
  }

  protected abstract setError(error: string | false): void;

  protected onEdit(): void {
    this.active.set(true);
    const canEdit = !this.isDeletePending() && !this.readonly() && !this.isDisabled();
    if (!canEdit || this.isEditing()) return;
    this.isEditing.set(true);
    // Renders immediately. Otherwise the field would still be read-only, and lose the letters that
    // the user types right after the click.
    this.changeDetectorRef.detectChanges();
  }

  /** Space starts editing, just like a click. */
  protected editByKey(event: Event): void {
    if (this.isEditing()) return;
    event.preventDefault();
    this.onEdit();
  }

  protected onChange(): void {
    if (this.isDisabled()) return;
    // Email addresses are often pasted with spaces around them.
    if (this.type() === 'email') this.currentText.update((text) => String(text ?? '').trim());
    if (!this.omitValidation()) this.updateError();
    this.textChange.emit(String(this.currentText() ?? ''));
    this.reportChangeToForm(this.currentText());
  }

  protected updateError(): void {
    const type = this.type();
    if (type !== 'email' && type !== 'extension') return;
    this.setError(findInputError(type, this.currentText()));
  }

  protected onSave(): void {
    this.save.emit(String(this.currentText() ?? ''));
  }

  protected onClear(): void {
    this.currentText.set(this.type() === 'number' ? null : '');
    this.onChange();
    this.clearNote.emit(true);
  }

  protected clearByKey(): void {
    if (!this.isInputReadonly() && !this.keepOnEscape()) this.onClear();
  }

  protected clearByButton(): void {
    this.onClear();
    this.forceFocus(); // The focused button disappears when the field is empty
    // Renders the empty field immediately, so that the next letter doesn't follow the old text.
    this.changeDetectorRef.detectChanges();
  }

  protected onFocus(): void {
    if (this.type() !== 'password') this.markUnsaved(false);
    this.focused.emit();
  }

  /** Moving the focus between the text and its clear button doesn't count as leaving the field. */
  protected handleFocusOut({ relatedTarget: newFocus }: FocusEvent): void {
    const isFocusStillInField =
      newFocus instanceof Element &&
      this.box().nativeElement.contains(newFocus) &&
      newFocus.matches('.clear, input, textarea');
    if (!isFocusStillInField) this.unfocus();
  }

  protected unfocus(): void {
    if (this.reportVisitToForm) {
      this.reportVisitToForm();
      const wasEmailLeftEmpty = this.type() === 'email' && !this.currentText();
      if (wasEmailLeftEmpty && !this.omitValidation()) this.updateError();
      this.touched.emit();
    }
    this.showUnsavedChanges();
  }

  protected outsideClick(): void {
    this.showUnsavedChanges();
  }

  private showUnsavedChanges(): void {
    this.markUnsaved(!isSameInput(this.type(), this.currentText(), this.savedText()));
    if (this.disableActiveOnUnfocus()) this.active.set(false);
  }

  protected markUnsaved(isUnsaved: boolean): void {
    this.unsavedChanges.set(isUnsaved);
  }

  askToDelete(): void {
    this.isDeletePending.set(true);
    this.isEditing.set(false);
    setTimeout(() => this.cancelButton()?.nativeElement.focus());
  }

  protected onDelete(): void {
    this.askToDelete();
  }

  protected onDeleteCancel(event: MouseEvent): void {
    event.stopPropagation();
    this.isDeletePending.set(false);
    const isKeyboardClick = event.detail === 0;
    if (isKeyboardClick) this.forceFocus();
  }

  protected onDeleteConfirm(event: MouseEvent): void {
    this.onDeleteCancel(event);
    this.delete.emit();
  }
}
