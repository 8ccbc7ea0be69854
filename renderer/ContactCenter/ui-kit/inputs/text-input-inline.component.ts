import {
  booleanAttribute,
  Component,
  computed,
  effect,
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
import type { InputType } from './input.model';

type Saved = { text: string; isEditing: boolean };

/**
 * A saved text that is edited where it stands. The owner saves and deletes, and shows the outcome
 * by passing it back through `text`.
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
  host: {
    '[attr.aria-label]': 'null',
    '(mouseenter)': 'isHovered.set(true)',
    '(mouseleave)': 'isHovered.set(false)',
  },
})
export class TextInputInlineComponent {
  readonly text = input<string | null>();
  readonly edit = input(false, { transform: booleanAttribute });
  readonly type = input<InputType>('text');
  readonly placeholder = input('');
  readonly ariaLabel = input<string | null>(null, { alias: 'aria-label' });
  readonly maxLength = input<number | null>();
  readonly minLength = input<number | null>();
  readonly hideCounter = input(false, { transform: booleanAttribute });
  /** True for an error without words. */
  readonly error = input<boolean | string | null>(false);
  readonly errorAlignment = input<'start' | 'end'>('start');
  /** Leaves the error to the tooltip. */
  readonly errorHintDisabled = input(false, { transform: booleanAttribute });
  readonly tooltipShown = input(false, { transform: booleanAttribute });
  readonly tooltipShowIcon = input(false, { transform: booleanAttribute });
  /** The error's tooltip goes by `tooltipShown` instead of the pointer. */
  readonly isTooltipManual = input(false, { transform: booleanAttribute });
  readonly saveTooltip = input('Save');
  readonly allowDelete = input(false, { transform: booleanAttribute });
  readonly deleteConfirmationText = input<string | null>();
  readonly deleteDisabled = input(false, { transform: booleanAttribute });
  readonly deleteDisabledTooltip = input<string | null>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  /** The owner saves or deletes. */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly autofocus = input(false, { transform: booleanAttribute });
  readonly size = input('small');

  readonly textChange = output<string>();
  readonly editNote = output<boolean>();
  readonly save = output<string>();
  readonly undoChanges = output<void>();
  readonly clearNote = output<true>();
  readonly delete = output<string>();

  private readonly field = viewChild.required(InputInlineBaseComponent);

  protected readonly isEditing = linkedSignal(() => this.edit());
  protected readonly isDeletePending = signal(false);
  protected readonly isHovered = signal(false);
  protected readonly initialText = computed(() => this.text() ?? '');
  /** Sent to the owner and not come back: the next edit goes on from it. */
  private readonly sentText = linkedSignal<string, string | null>({
    source: this.initialText,
    computation: () => null,
  });
  protected readonly currentText = linkedSignal<Saved, string>({
    source: () => ({ text: this.initialText(), isEditing: this.isEditing() }),
    computation: ({ text, isEditing }, previous) => {
      if (!isEditing) return text;
      const isGoingOn = previous?.source.isEditing && previous.source.text === text;
      return isGoingOn ? previous.value : (untracked(this.sentText) ?? text);
    },
  });

  protected readonly hasChanges = computed(() => this.currentText() !== this.initialText());
  protected readonly errorText = computed(() => {
    const error = this.error();
    return typeof error === 'string' ? error : '';
  });
  protected readonly isSaveBlocked = computed(() => {
    const { length } = this.currentText().trim();
    const isTooLong = length > (this.maxLength() || Infinity);
    return !this.hasChanges() || !!this.error() || length < (this.minLength() ?? 0) || isTooLong;
  });
  protected readonly isCounterShown = computed(
    () => this.isEditing() && !!this.maxLength() && !this.hideCounter(),
  );

  constructor() {
    effect(() => {
      if (this.isEditing()) untracked(() => this.field().writeValue(this.currentText()));
    });
  }

  onEdit(isEditing: boolean): void {
    if (this.disabled() || this.readonly()) return;
    this.isEditing.set(isEditing);
    this.editNote.emit(isEditing);
    this.field().focus(true);
  }

  onSave(): void {
    if (this.isSaveBlocked()) return;
    const text = this.currentText();
    this.sentText.set(text);
    this.isEditing.set(false);
    this.textChange.emit(text);
    this.save.emit(text);
    this.isDeletePending.set(false);
  }

  onCancel(): void {
    this.sentText.set(null);
    this.isEditing.set(false);
    this.textChange.emit(this.initialText());
    this.undoChanges.emit();
    this.isDeletePending.set(false);
  }

  onChange(text: string): void {
    // Enter saves, and only then adds its line break to a text area.
    if (!this.isEditing()) return;
    this.currentText.set(text);
    this.textChange.emit(text);
  }

  onDelete(): void {
    this.delete.emit(this.initialText());
  }
}
