import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  model,
  output,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DurationPipe } from '@core/utils/pipes/duration.pipe';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import {
  IconPauseComponent,
  IconPlayComponent,
  IconSearchComponent,
} from '@ui-kit/icons/icons.component';
import { OptionsMenuComponent, type OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { RecordBadgeComponent } from './record-badge.component';
import { RecordPlayerController } from './record-player.controller';
import {
  type CallRecordData,
  type RecordNavigation,
  RecordPlayingState,
} from './record-player.model';
import { TranscriptionButtonComponent } from './transcription-button.component';

/** Stands for a call recording or a voicemail, which it plays through the player of the page. */
@Component({
  selector: 'app-call-record',
  imports: [
    DurationPipe,
    IconLabelDirective,
    IconPauseComponent,
    IconPlayComponent,
    IconSearchComponent,
    OptionsMenuComponent,
    RecordBadgeComponent,
    TranscriptionButtonComponent,
  ],
  templateUrl: './call-record.component.html',
  styleUrl: './call-record.component.scss',
  host: { '[class.playing]': 'isPlaying()', '[class.disabled]': 'disabled()' },
})
export class CallRecordComponent {
  private readonly recordPlayerController = inject(RecordPlayerController);

  readonly data = input<CallRecordData>();
  /** Marks a record that nobody has played yet. */
  readonly isNew = model(false);
  readonly navigation = input<RecordNavigation>();
  /** Hides the record, as the user has no access to it. */
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Highlighted in the transcription. */
  readonly search = input('');
  readonly transcriptionTheme = input<'light' | 'dark'>('dark');
  /** With options there is no room for the button of the transcription: they can open it. */
  readonly options = input<readonly OptionsMenuOption[]>([]);

  /** At the start and at each change. */
  readonly recordPlaying = output<boolean>();
  readonly showVoiceToTextThread = output();
  readonly voicemailDeleted = output();

  private readonly transcriptionButton = viewChild(TranscriptionButtonComponent);

  protected readonly isPlaying = computed(() => {
    const data = this.data();
    const isCurrent = data && this.recordPlayerController.isPlaying(data.url, data.requestGuid);
    return !!isCurrent && this.recordPlayerController.playingState() === RecordPlayingState.Playing;
  });

  constructor() {
    effect(() => this.recordPlaying.emit(this.isPlaying()));
    this.recordPlayerController.voicemailDeleted$
      .pipe(takeUntilDestroyed())
      .subscribe((requestGuid) => {
        if (this.data()?.requestGuid === requestGuid) this.voicemailDeleted.emit();
      });
  }

  /** Does nothing for a record without a transcription. */
  showTranscription(): void {
    this.transcriptionButton()?.open();
  }

  protected togglePlay(): void {
    const data = this.data();
    if (!data?.url) return;
    if (this.isNew()) this.isNew.set(false);
    if (this.isPlaying()) this.recordPlayerController.pause();
    else if (this.recordPlayerController.isPlaying(data.url, data.requestGuid)) {
      this.recordPlayerController.play();
    } else {
      const { phone, ...record } = data;
      const navigation = this.navigation();
      this.recordPlayerController.initPlay({ ...record, number: phone, navigation });
    }
  }
}
