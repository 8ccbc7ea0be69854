/*
 * Shows call records as a recording and as a voicemail, including new, searched, deleted and
 * disabled ones, above a record player. RecordPlayerController is provided on the component, so
 * the records and the player that inject it share one instance.
 */
import { Component } from '@angular/core';
import { CallRecordComponent } from '@widgets/recordings/call-record.component';
import { PlayerController } from '@widgets/recordings/player.controller';
import { RecordPlayerComponent } from '@widgets/recordings/record-player.component';
import { RecordPlayerController } from '@widgets/recordings/record-player.controller';
import type { CallRecordData } from '@widgets/recordings/record-player.model';

const recording: CallRecordData = {
  requestGuid: 'recording',
  url: 'assets/audio/rings/10_Ringtone_River.mp3',
  phone: '+15550100142',
  name: 'Ann Weaver',
  date: '2026-03-01T10:00:00Z',
  duration: 0,
  isVoicemail: false,
};
/**
 * The overrides must follow the spread, or the recording's values would replace them. The query
 * suffix gives the voicemail a different url for the same audio path. Four of the six records use
 * this object or a copy, so they share one requestGuid. The transcription contains 'invoice', the
 * word one of them searches for.
 */
const voicemail: CallRecordData = {
  ...recording,
  requestGuid: 'voicemail',
  url: `${recording.url}?voicemail`,
  isVoicemail: true,
  transcription: 'Hello, could somebody please call me back about the invoice? Thank you.',
};

@Component({
  selector: 'app-records-demo',
  imports: [CallRecordComponent, RecordPlayerComponent],
  // The demo has no login, so recordings can't be downloaded or deleted.
  providers: [RecordPlayerController, { provide: PlayerController, useValue: {} }],
  template: `
    <h2>Records</h2>
    <div class="demo-panel light">
      <app-call-record [data]="recording" />
      <app-call-record [data]="voicemail" [isNew]="true" />
      <app-call-record search="invoice" [data]="voicemail" />
      <app-call-record [data]="{ ...voicemail, deleted: true }" />
      <app-call-record disabled [data]="voicemail" />
      <app-call-record disabled [data]="recording" />
    </div>
    <app-record-player />
  `,
})
export class RecordsDemoComponent {
  protected readonly recording = recording;
  protected readonly voicemail = voicemail;
}
