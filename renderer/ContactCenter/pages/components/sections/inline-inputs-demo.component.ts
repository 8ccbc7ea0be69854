/*
 * Supplies sample values and a simulated save for a page of inline inputs. The lists of themes,
 * sizes and samples are fixed, while two signals hold what changes: the saved comment and whether
 * a save is running.
 */
import { Component, signal } from '@angular/core';
import { InputInlineComponent } from '@ui-kit/inputs/input-inline.component';
import { InputComponent } from '@ui-kit/inputs/input.component';
import type { InputType } from '@ui-kit/inputs/input.model';
import { PasswordInputComponent } from '@ui-kit/inputs/password-input.component';
import { TextInputInlineComponent } from '@ui-kit/inputs/text-input-inline.component';

/**
 * Long enough to fill more than one line in a narrow column; it serves as a sample, as a plain
 * field and as the first value of the comment signal.
 */
const note =
  'Prefers to be called in the morning. Has two open orders and asks for one invoice a month, sent to the office in Green Valley.';

@Component({
  selector: 'app-inline-inputs-demo',
  imports: [InputComponent, InputInlineComponent, PasswordInputComponent, TextInputInlineComponent],
  templateUrl: './inline-inputs-demo.component.html',
  styles: `
    .grid {
      display: grid;
      grid-template-columns: repeat(4, minmax(0, 1fr));
      align-items: start;
    }
  `,
})
export class InlineInputsDemoComponent {
  protected readonly themes = ['light', 'dark'] as const;
  protected readonly sizes = ['normal', 'larger', 'large', 'huge'] as const;
  /**
   * The annotation checks each type against InputType. Every text is a string, also for the number
   * and extension kinds, where '30' and '101' are not numeric values.
   */
  protected readonly samples: { type: InputType; text: string; placeholder: string }[] = [
    { type: 'text', text: 'Nora Lindt', placeholder: 'Add name...' },
    { type: 'email', text: 'nora@example.com', placeholder: 'Add email...' },
    { type: 'phone', text: '15550100100', placeholder: 'Add number...' },
    { type: 'extension', text: '101', placeholder: '100' },
    { type: 'number', text: '30', placeholder: 'Add number...' },
    { type: 'password', text: 'secret', placeholder: 'Add password...' },
    { type: 'multiline', text: note, placeholder: 'Add comment...' },
  ];
  protected readonly note = note;
  protected readonly longQuestion = 'Delete the number that three campaigns still call from?';
  protected readonly comment = signal(note);
  protected readonly isSaving = signal(false);

  /**
   * Raises the flag at once but keeps the old comment for 500 ms. The timer callback then stores
   * the new text and lowers the flag together, so the new comment isn't in the signal while this
   * save is still marked as running.
   */
  protected saveComment(comment: string): void {
    this.isSaving.set(true);
    setTimeout(() => {
      this.comment.set(comment);
      this.isSaving.set(false);
    }, 500);
  }
}
