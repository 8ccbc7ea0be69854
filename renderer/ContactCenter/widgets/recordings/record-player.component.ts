/*
 * Turns the state of the shared `RecordPlayerController` into signals for the template, and passes
 * the user's commands back to it. The component holds no playback state itself, just the pointer's
 * position and the voicemail being deleted. Each command goes to the controller first and then to
 * analytics, and downloads and deletions are reported only if they succeed.
 */
import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import type { AnalyticsEventName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { limit } from '@core/utils/number-utils.model';
import { DurationPipe } from '@core/utils/pipes/duration.pipe';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { REQUEST_GUID_QUERY_KEY } from '@data/communications/request-link.model';
import {
  INTERACTION_ID_QUERY_KEY,
  INTERACTION_TAB_QUERY_KEY,
} from '@data/interactions/interactions-tab.model';
import { UserDatePipe, UserTimePipe } from '@data/people/user-date.pipe';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import {
  IconDownloadComponent,
  IconPauseComponent,
  IconPlayComponent,
  IconTrashComponent,
} from '@ui-kit/icons/icons.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { RecordBadgeComponent } from './record-badge.component';
import { RecordPlayerController } from './record-player.controller';
import { type RecordPlayData, RecordPlayingState } from './record-player.model';
import { TranscriptionButtonComponent } from './transcription-button.component';

/** The player for call recordings and voicemails. Playback stops when the user leaves the page. */
@Component({
  selector: 'app-record-player',
  imports: [
    ChevronComponent,
    CutTextDirective,
    DurationPipe,
    IconDownloadComponent,
    IconLabelDirective,
    IconPauseComponent,
    IconPlayComponent,
    IconTrashComponent,
    PhonePipe,
    RecordBadgeComponent,
    RouterLink,
    TertiaryButtonComponent,
    TooltipDirective,
    TranscriptionButtonComponent,
    UserDatePipe,
    UserTimePipe,
  ],
  templateUrl: './record-player.component.html',
  styleUrl: './record-player.component.scss',
})
export class RecordPlayerComponent {
  protected readonly recordPlayerController = inject(RecordPlayerController);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  protected readonly record = this.recordPlayerController.current;
  protected readonly isPlaying = computed(
    () => this.recordPlayerController.playingState() === RecordPlayingState.Playing,
  );
  /**
   * `requireSync` works because `playerData$` is a `BehaviorSubject`, which emits on subscription.
   * The signal therefore never holds undefined.
   */
  private readonly playerData = toSignal(this.recordPlayerController.playerData$, {
    requireSync: true,
  });
  /** The length of the recording in whole seconds. 0 until it is known. */
  protected readonly duration = computed(() =>
    Math.ceil(this.record()?.duration || this.playerData().duration || 0),
  );
  /**
   * Rounded up like the duration, then capped by it. For example, if the record says 61 and the
   * element is at 61.4, rounding gives 62 and the cap gives 61. While the duration is 0, the
   * position is 0 as well.
   */
  protected readonly position = computed(() =>
    Math.min(Math.ceil(this.playerData().currentTime), this.duration()),
  );
  /** The pointer's position on the progress bar, from 0 to 1. */
  protected readonly pointerPosition = signal(0);

  /**
   * With no recording, or one without `navigation`, the missing values become undefined, and the
   * router leaves such parameters out of the URL.
   */
  protected readonly queryParams = computed(() => {
    const { navigation, requestGuid } = this.record() ?? {};
    return {
      [INTERACTION_TAB_QUERY_KEY]: navigation?.tab,
      [INTERACTION_ID_QUERY_KEY]: navigation?.id,
      [REQUEST_GUID_QUERY_KEY]: requestGuid,
    };
  });
  /** The voicemail that is being deleted. */
  protected readonly deleting = signal<RecordPlayData | null>(null);

  constructor() {
    // The audio element belongs to the controller, which outlives this component, so it would play
    // on without this call.
    inject(DestroyRef).onDestroy(() => this.recordPlayerController.stop());
  }

  /**
   * Measures against `currentTarget`, the element that has the listener, so a child under the
   * pointer doesn't distort the result. With a left edge of 100 and a width of 200, an x of 150
   * gives 0.25, and 320 gives 1.1, which is limited to 1.
   */
  protected trackPointer({ clientX, currentTarget }: PointerEvent): void {
    if (!(currentTarget instanceof Element)) return;
    const { left, width } = currentTarget.getBoundingClientRect();
    this.pointerPosition.set(limit((clientX - left) / width, { min: 0, max: 1 }));
  }

  protected play(): void {
    this.recordPlayerController.play();
    this.sendEvent('Play_Recording');
  }

  protected close(): void {
    this.recordPlayerController.stop();
    this.sendEvent('Stop_Recording');
  }

  /**
   * A failed download needs no handling here, because `PlayerController` has already shown a
   * toast.
   */
  protected async download(): Promise<void> {
    if (await this.recordPlayerController.downloadRecord()) this.sendEvent('Download_Recording');
  }

  protected async delete(): Promise<void> {
    // Keeps the record itself instead of a flag, because another recording may enter the player
    // before the backend answers.
    this.deleting.set(this.record());
    if (await this.recordPlayerController.deleteRecord()) this.sendEvent('Delete_Recording');
    this.deleting.set(null);
  }

  protected sendEvent(name: AnalyticsEventName): void {
    this.analyticsService.sendEvent(name, this.analyticsScreen.value);
  }
}
