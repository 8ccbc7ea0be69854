/*
 * Shows one of three states in a box. While sending is restricted it shows a lock and a countdown;
 * while messaging is disabled or the client is new, a lock and the message type; otherwise the
 * characters left, with the number of parts and the type. The component keeps no state of its own:
 * the inputs supply the data, and the text of `error` sets both the tooltip and the error colors.
 */
import { AsyncPipe } from '@angular/common';
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { IconLockComponent } from '@ui-kit/icons/icons.component';
import { TimerPipe } from '@ui-kit/pipes/timer.pipe';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { PartsAndRemainingSymbols } from './message-segments.model';

/** Shows how many characters are left in the message, or why no message can be sent. */
@Component({
  selector: 'app-message-editor-counter',
  imports: [AsyncPipe, IconLockComponent, TimerPipe, TooltipDirective],
  template: `
    <span class="box" [class.error]="error()" [appTooltip]="error()" appTooltipAlignment="end">
      @if (restrictionDate(); as date) {
        <app-icon-lock class="icon--16px" />
        <span role="timer">{{ date | timer: 'mm:ss' | async }}</span>
      } @else if (!isMessagingEnabled() || isNewClient()) {
        <app-icon-lock class="icon--16px" /> {{ messageTypeText() }}
      } @else {
        <span>{{ parts().symbolsLeft }}</span>
        <span class="separator">/</span>
        <span>
          @if (!hasFiles() && !parts().isFull) {
            {{ parts().partCount }}
          }
          {{ messageTypeText() }}
        </span>
      }
    </span>
  `,
  styles: `
    .box {
      display: flex;
      align-items: center;
      gap: 4px;
      padding: 2px 8px;
      border: 1px solid var(--border);
      border-radius: var(--radius-s);
      color: var(--text-muted);
      background: var(--surface-raised);
      font: var(--text-small);
      font-variant-numeric: tabular-nums;
    }
    .error {
      border-color: currentcolor;
      color: var(--text-error);
    }
    .separator {
      opacity: 0.5;
    }
  `,
})
export class MessageEditorCounterComponent {
  /**
   * With 161 plain letters the box reads "145 / 2 SMS". The number of parts is hidden for an empty
   * text, so that it reads "160 / SMS", and for a message with files.
   */
  readonly parts = input.required<PartsAndRemainingSymbols>();
  readonly hasFiles = input(false, { transform: booleanAttribute });
  readonly restrictionDate = input<Date | null>(null);
  readonly isMessagingEnabled = input(true);
  readonly isNewClient = input(false);

  protected readonly messageTypeText = computed(() => (this.hasFiles() ? 'MMS' : 'SMS'));
  /**
   * The order matches the template, so that the tooltip explains the countdown while it is
   * visible, even if the text is also too long. Exactly 0 characters left is no error, because the
   * text still fits.
   */
  protected readonly error = computed(() => {
    if (this.restrictionDate()) {
      return 'Too many messages are being sent from your account. Wait until the timer ends before you can send a new message.';
    }
    if (!this.isMessagingEnabled()) {
      return 'Registration with the carriers is required to enable messaging on your phone number(s). Please contact support.';
    }
    return this.parts().symbolsLeft < 0 ? 'Reduce the number of characters' : null;
  });
}
