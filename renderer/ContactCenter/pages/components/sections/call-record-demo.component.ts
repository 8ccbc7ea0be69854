/*
 * Renders a single call record widget with a made-up voicemail. The component provides the real
 * record player controller but replaces the general player with an empty object, so a call to one
 * of that player's methods would throw.
 */
import { Component } from '@angular/core';
import { CallRecordComponent } from '@widgets/recordings/call-record.component';
import { PlayerController } from '@widgets/recordings/player.controller';
import { RecordPlayerController } from '@widgets/recordings/record-player.controller';
import type { CallRecordData } from '@widgets/recordings/record-player.model';

@Component({
  selector: 'app-call-record-demo',
  imports: [CallRecordComponent],
  // The demo has no login, so recordings can't be downloaded or deleted.
  providers: [RecordPlayerController, { provide: PlayerController, useValue: {} }],
  template: `
    <h2>Call Record</h2>
    <div class="demo-panel sunken">
      <app-call-record search="text" transcriptionTheme="light" [data]="voicemail" />
    </div>
  `,
  styles: `
    .sunken {
      background: var(--surface-sunken);
    }
  `,
})
export class CallRecordDemoComponent {
  /**
   * Built once for each component instance, so the date is the moment the demo opened and doesn't
   * move on while it stays open.
   */
  protected readonly voicemail: CallRecordData = {
    requestGuid: 'synthetic-requestGuid',
    url: '',
    phone: '+15550100142',
    date: new Date(),
    duration: 10,
    isVoicemail: true,
    transcription: 'transcription text',
    deleted: false,
  };
}
