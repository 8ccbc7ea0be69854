/*
 * Picks one of two icons and a matching `aria-label` from the same required input, so that the
 * picture and its spoken name can't disagree.
 */
import { Component, input } from '@angular/core';
import { IconRecordingComponent, IconVoiceMailComponent } from '@ui-kit/icons/icons.component';

/** An icon that distinguishes voicemails from call recordings. */
@Component({
  selector: 'app-record-badge',
  imports: [IconRecordingComponent, IconVoiceMailComponent],
  template: `
    @if (isVoicemail()) {
      <app-icon-voice-mail />
    } @else {
      <app-icon-recording />
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      flex-shrink: 0;
      align-items: center;
      justify-content: center;
      width: 24px;
      height: 16px;
      border-radius: var(--radius-s);
      color: var(--text-muted);
      background: var(--tint-pressed);
      fill: currentColor;

      > * {
        width: 12px;
        height: 12px;
      }
    }
  `,
  host: {
    role: 'img',
    '[attr.aria-label]': `isVoicemail() ? 'Voicemail' : 'Call recording'`,
  },
})
export class RecordBadgeComponent {
  /**
   * Required, because a missing value would be falsy and a voicemail would silently be announced
   * as a call recording.
   */
  readonly isVoicemail = input.required<boolean>();
}
