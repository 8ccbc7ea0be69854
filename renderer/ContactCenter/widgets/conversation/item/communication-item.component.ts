import { Component, computed, input, output } from '@angular/core';
import { FileSizePipe } from '@core/utils/pipes/file-size.pipe';
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { IconPhoneComponent, IconVoiceMailComponent } from '@ui-kit/icons/icons.component';
import { DateTime } from 'luxon';

/** A message, or what became of a call. What the user's side did stands at the right. */
@Component({
  selector: 'app-communication-item',
  imports: [FileSizePipe, IconPhoneComponent, IconVoiceMailComponent],
  template: `
    <div class="bubble">
      @if (callText(); as text) {
        <p class="call">
          @if (request().isVoicemail) {
            <app-icon-voice-mail class="icon--16px" />
          } @else {
            <app-icon-phone class="icon--16px" />
          }
          {{ text }}
        </p>
      }
      @for (text of request().messageText; track $index) {
        <p>{{ text }}</p>
      }
      @for (file of request().attachments; track file.fileUrl) {
        <a target="_blank" rel="noopener" [href]="file.fileUrl">
          {{ file.fileName }} ({{ file.fileSizeBytes | fileSize }})
        </a>
      }
      @if (request().availability === 'notAvailable') {
        <p class="hidden">Hidden</p>
      }
    </div>
    <small>{{ details() }}</small>
  `,
  styleUrl: './communication-item.component.scss',
  host: { '[class.own]': `request().direction !== 'Inbound'` },
})
export class CommunicationItemComponent {
  readonly request = input.required<CommunicationItem>();
  /** Whether the record of this item plays, at each change. */
  readonly recordPlaying = output<boolean>();

  protected readonly callText = computed(() => {
    const { type, isVoicemail, callState, realtimeCallStatus, durationString } = this.request();
    if (type !== 'Call') return null;
    const state = isVoicemail
      ? 'Voicemail'
      : `${realtimeCallStatus ?? callState ?? ''} call`.trim();
    return durationString && !realtimeCallStatus ? `${state}, ${durationString}` : state;
  });
  protected readonly details = computed(() => {
    const { partyFrom, time } = this.request();
    const clock = DateTime.fromISO(time).toLocaleString(DateTime.TIME_SIMPLE);
    return partyFrom.isClient || !partyFrom.name ? clock : `${partyFrom.name}, ${clock}`;
  });
}
