/*
 * Connects a text input to a form through a mask that subclasses supply. Text from the form enters
 * through `writeValue`, and text from the user through `maskTyped` or, after a composition,
 * `maskText`. Both paths mask the text, show it and remember it in `shownText`, which is also what
 * the form receives.
 */
import { Directive, ElementRef, inject, input, type OnChanges } from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { applyMask, type EditedText, type MaskableText } from './input-mask.model';

/** Formats the text of an input with a mask and reports the formatted text to the form. */
@Directive({
  host: { '(input)': 'maskTyped($event)', '(compositionend)': 'maskText()' },
})
export abstract class MaskedInput implements ControlValueAccessor {
  private readonly element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  /**
   * The text that was last written to the input. Comparing it with newly masked text reveals an
   * edit that the mask has undone.
   */
  protected shownText = '';
  private onChange = (_value: string): void => {};
  private onTouched = (): void => {};

  protected abstract mask(edited: MaskableText): EditedText;

  writeValue(value: string | null): void {
    const text = value ?? '';
    const { text: maskedText } = this.mask({ text, caret: text.length, isCopied: true });
    this.showText(maskedText);
    // The form hears back only if the mask has changed its value. For example, a phone control set
    // to "15550100000" then holds "+1 555 010 0000", while null shows an empty input and stays
    // null.
    if (maskedText !== text) this.reportToForm();
  }

  registerOnChange(onChange: (value: string) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  setDisabledState(isDisabled: boolean): void {
    this.element.disabled = isDisabled;
  }

  /**
   * Leaves the text alone while an input method, such as one for Japanese, is composing. A change
   * during that time would insert the composed text twice.
   */
  protected maskTyped({ inputType, isComposing }: InputEvent): void {
    if (!isComposing) this.maskText(inputType);
  }

  protected maskText(inputType?: string): void {
    const { value, selectionEnd } = this.element;
    const isCopied = inputType === 'insertFromPaste' || inputType === 'insertFromDrop';
    const masked = this.mask({ text: value, caret: selectionEnd ?? value.length, isCopied });
    // Delete in front of a blank removes the blank, and the mask puts it back.
    const hasMaskUndoneDeletion =
      inputType === 'deleteContentForward' && masked.text === this.shownText;
    // In "+1 555 010 0000" with the caret at 6, Delete leaves the text as it was. The caret moves
    // to 7, so that the next Delete removes the 0 instead of the same blank again.
    const caretBehindRestoredCharacter = masked.caret + 1;
    const caret = hasMaskUndoneDeletion ? caretBehindRestoredCharacter : masked.caret;
    this.showText(masked.text);
    // This must follow `showText`, because assigning a new value to an input moves its caret to
    // the end.
    this.element.setSelectionRange(caret, caret);
    this.reportToForm();
  }

  private showText(text: string): void {
    this.shownText = text;
    this.element.value = text;
  }

  private reportToForm(): void {
    this.onChange(this.shownText);
    this.onTouched();
  }
}

@Directive({
  selector: 'input[appInputMask]',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: InputMaskDirective, multi: true }],
})
export class InputMaskDirective extends MaskedInput implements OnChanges {
  /** Without a mask, the text is not changed. */
  readonly appInputMask = input<string | null>();

  /**
   * Formats the current text again when the mask changes.
   */
  ngOnChanges(): void {
    this.writeValue(this.shownText);
  }

  protected override mask(edited: EditedText): EditedText {
    const mask = this.appInputMask();
    return mask ? applyMask(edited, mask) : edited;
  }
}
