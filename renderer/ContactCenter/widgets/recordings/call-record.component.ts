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

/** A call recording or voicemail in a list, with a button that plays it in the page's player. */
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
  /** Whether nobody has played the recording yet. */
  readonly isNew = model(false);
  readonly navigation = input<RecordNavigation>();
  /** Set this if the user has no access to the recording, so that it can't be played. */
  readonly disabled = input(false, { transform: booleanAttribute });
  /** The search text to highlight in the transcription. */
  readonly search = input('');
  readonly transcriptionTheme = input<'light' | 'dark'>('dark');
  /**
   * If set, a menu with these options replaces the transcription button. One of the options should
   * call `showTranscription`, because the transcription can't be opened otherwise.
   */
  readonly options = input<readonly OptionsMenuOption[]>([]);

  /** Emits whether the recording is playing, initially and after each change. */
  readonly recordPlaying = output<boolean>();
  readonly showVoiceToTextThread = output();
  readonly voicemailDeleted = output();

  private readonly transcriptionButton = viewChild(TranscriptionButtonComponent);

  private readonly isInPlayer = computed(() => {
    const data = this.data();
    return !!data && this.recordPlayerController.isPlaying(data.url, data.requestGuid);
  });
  protected readonly isPlaying = computed(
    () =>
      this.isInPlayer() &&
      this.recordPlayerController.playingState() === RecordPlayingState.Playing,
  );

  constructor() {
    effect(() => this.recordPlaying.emit(this.isPlaying()));
    this.recordPlayerController.voicemailDeleted$
      .pipe(takeUntilDestroyed())
      .subscribe((requestGuid) => {
        if (this.data()?.requestGuid === requestGuid) this.voicemailDeleted.emit();
      });
  }

  /** Opens the transcription, if the recording has one. */
  showTranscription(): void {
    this.transcriptionButton()?.open();
  }

  protected togglePlay(): void {
    const data = this.data();
    if (!data?.url) return;
    this.isNew.set(false);
    if (this.isPlaying()) {
      this.recordPlayerController.pause();
    } else if (this.isInPlayer()) {
      this.recordPlayerController.play();
    } else {
      const { phone, ...record } = data;
      const navigation = this.navigation();
      this.recordPlayerController.initPlay({ ...record, number: phone, navigation });
    }
  }
}
