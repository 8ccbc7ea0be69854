import {
  afterNextRender,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { replaceFullWidthCharacters } from '@core/utils/text-utils.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { Observable } from 'rxjs';
import { readTyped, type Segment } from './segments.model';

const isWholeTextSelected = ({ selectionStart, selectionEnd, value }: HTMLInputElement): boolean =>
  selectionStart === 0 && selectionEnd === value.length;

/** The text fields for a date or time. When a field is full, the focus moves to the next one. */
@Component({
  selector: 'app-segments',
  imports: [TooltipDirective],
  template: `
    @for (segment of segments(); track segment.name) {
      @if (!$first) {
        <span class="separator">{{ separator() }}</span>
      }
      <input
        #field
        type="text"
        inputmode="numeric"
        autocomplete="off"
        appTooltipTextType="html"
        [class]="segment.testId"
        [class.long]="segment.length > 2"
        [name]="segment.name"
        [attr.id-test]="segment.testId"
        [attr.aria-label]="segment.label"
        [placeholder]="segment.placeholder ?? ''"
        [disabled]="disabled()"
        [appTooltip]="getTooltip(segment)"
        [appTooltipClass]="tooltipClass()"
        [appTooltipEvent]="['hover', 'focus']"
        [appTooltipDisabled]="!!focusedName() && focusedName() !== segment.name"
        (beforeinput)="moveFocusOnSeparator($event, field, $index)"
        (input)="hasUserTyped = true; $event.isComposing || readInput(field, segment, $index)"
        (compositionend)="readInput(field, segment, $index)"
        (focus)="enterField(segment, field)"
        (click)="field.select()"
        (blur)="leaveField(segment, $event)"
        (keydown.arrowRight)="moveFocus($event, $index + 1)"
        (keydown.arrowLeft)="moveFocus($event, $index - 1)"
      />
    }
  `,
  styleUrl: './segments.component.scss',
})
export class SegmentsComponent {
  readonly segments = input.required<readonly Segment[]>();
  readonly separator = input.required<string>();
  readonly tooltipClass = input.required<string>();
  readonly disabled = input(false);
  /** Emit `true` to focus the first field, and `false` to remove the focus from all fields. */
  readonly focusControl = input<Observable<boolean>>();

  /** Emits the name of a field that has lost focus. */
  readonly fieldBlurred = output<string>();
  /** Like `fieldBlurred`, but doesn't emit when the focus moves to another field of the group. */
  readonly groupBlurred = output<string>();

  readonly focusedName = signal<string | null>(null);
  /** Whether the user has typed in the focused field since it got the focus. */
  protected hasUserTyped = false;
  private readonly fields = viewChildren<ElementRef<HTMLInputElement>>('field');

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      this.focusControl()
        ?.pipe(takeUntilDestroyed(destroyRef))
        .subscribe((hasFocus) => this.focusField(hasFocus ? 0 : -1));
    });
  }

  /** Returns the number in the field with the given name, or NaN if the field is empty. */
  getNumber(name: string): number {
    return Number.parseInt(this.getField(name)?.value ?? '', 10);
  }

  /**
   * Writes the numbers into their fields. Null clears a field. A field keeps its text if its number
   * is missing or NaN, or if the user is typing in the field.
   */
  showNumbers(numbers: Record<string, number | null>): void {
    for (const { name, length } of this.segments()) {
      const field = this.getField(name);
      const number = numbers[name];
      if (!field || number === undefined || Number.isNaN(number)) continue;
      const isFocused = name === this.focusedName();
      if (isFocused && this.hasUserTyped) continue;
      field.value = number === null ? '' : String(number).padStart(length, '0');
      if (isFocused) field.select(); // The next typed digit replaces the new number
    }
  }

  protected getTooltip(highlightedSegment: Segment): string {
    const hints = this.segments().map(({ name, hint }) =>
      name === highlightedSegment.name ? `<span class="tooltip-active">${hint}</span>` : hint,
    );
    return hints.join(` ${this.separator()} `);
  }

  protected enterField({ name }: Segment, field: HTMLInputElement): void {
    this.focusedName.set(name);
    this.hasUserTyped = false;
    field.select();
  }

  protected readInput(field: HTMLInputElement, { length }: Segment, index: number): void {
    const { text, isFilled } = readTyped(replaceFullWidthCharacters(field.value), length);
    if (text !== field.value) field.value = text;
    if (isFilled) this.focusField(index + 1);
  }

  /**
   * A typed separator moves the focus to the next field. If the last digit has already moved the
   * focus there, the separator does nothing.
   */
  protected moveFocusOnSeparator(event: InputEvent, field: HTMLInputElement, index: number): void {
    const isSeparator = [this.separator(), '-', '.'].includes(event.data ?? '');
    if (!isSeparator) return;
    event.preventDefault();
    const hasFocusJustMovedHere = isWholeTextSelected(field);
    const isLastField = index === this.segments().length - 1;
    if (!hasFocusJustMovedHere && !isLastField) this.focusField(index + 1);
  }

  protected moveFocus(event: Event, index: number): void {
    // By default, the browser would move the caret, which would deselect the text.
    event.preventDefault();
    this.focusField(index);
  }

  /** Focuses a field, or removes the focus if the index is out of range. */
  protected focusField(index: number): void {
    const field = this.fields()[index];
    if (field) field.nativeElement.focus();
    else for (const { nativeElement } of this.fields()) nativeElement.blur();
  }

  protected leaveField({ name }: Segment, { relatedTarget: newFocus }: FocusEvent): void {
    this.focusedName.set(null);
    this.fieldBlurred.emit(name);
    const isFocusInGroup = this.fields().some(({ nativeElement }) => nativeElement === newFocus);
    if (!isFocusInGroup) this.groupBlurred.emit(name);
  }

  private getField(name: string): HTMLInputElement | undefined {
    return this.fields().find(({ nativeElement }) => nativeElement.name === name)?.nativeElement;
  }
}
