/*
 * Shows one call or message and handles its images, recording and note. What is displayed is
 * derived from `request` through computed signals, so a new request updates the speaker, texts,
 * files and recording together. Unsaved note text lives in `UnsavedTexts` under the request's id,
 * outside this component, and decides whether the editor opens again. Saving merges the text with
 * the saved note, and forgets the unsaved text and closes the editor only on success. Playback
 * state comes from the record player's controller rather than from a copy kept here.
 */
import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import type { AnalyticsEventName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { deepEqual } from '@core/utils/object-utils.model';
import type {
  CommunicationAttachment,
  CommunicationItem,
} from '@data/communications/communication-item.model';
import { CommunicationsService } from '@data/communications/communications.service';
import { UnsavedTexts } from '@data/interactions/unsaved-texts';
import { UserIconComponent } from '@data/people/user-icon.component';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { PictureDirective } from '@ui-kit/directives/picture.directive';
import { IconStickyNoteComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { CallRecordComponent } from '@widgets/recordings/call-record.component';
import { RecordPlayerController } from '@widgets/recordings/record-player.controller';
import { AttachmentFileComponent } from './attachment-file.component';
import { AttachmentGalleryComponent } from './attachment-gallery.component';
import { CallStateComponent } from './call-state.component';
import { getCallRecordData, getFiles, getImages, getTexts } from './communication-item.model';
import { OPEN_CONVERSATION } from './open-conversation';
import { RequestActorsComponent } from './request-actors.component';
import { RequestImagesService } from './request-images.service';
import { RequestNoteComponent } from './request-note.component';
import { RequestPartiesComponent } from './request-parties.component';

/** A call or message in the thread. Outgoing calls and messages are aligned to the right. */
@Component({
  selector: 'app-communication-item',
  imports: [
    AttachmentFileComponent,
    AttachmentGalleryComponent,
    CallRecordComponent,
    CallStateComponent,
    IconStickyNoteComponent,
    PictureDirective,
    RequestActorsComponent,
    RequestNoteComponent,
    RequestPartiesComponent,
    TertiaryButtonComponent,
    TooltipDirective,
    UserIconComponent,
  ],
  templateUrl: './communication-item.component.html',
  styleUrl: './communication-item.component.scss',
  host: {
    '[class]': 'request().direction.toLowerCase()',
    '[attr.request-type]': 'request().type',
    '[attr.request-state]': 'request().callState',
    '[attr.request-voicemail]': 'request().isVoicemail',
    '(mouseenter)': 'isVisited.set(true)',
    '(focusin)': 'isVisited.set(true)',
  },
})
export class CommunicationItemComponent {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly communicationsService = inject(CommunicationsService);
  private readonly recordPlayerController = inject(RecordPlayerController);
  private readonly requestImagesService = inject(RequestImagesService);
  private readonly unsavedTexts = inject(UnsavedTexts);

  readonly request = input.required<CommunicationItem>();
  /** Emits initially, and whenever playback of the call's recording starts or stops. */
  readonly recordPlaying = output<boolean>();

  protected readonly isAvailable = computed(() => this.request().availability === 'available');
  /** The person who called or wrote. Their avatar is shown next to the call or message. */
  protected readonly speaker = computed(() => {
    const { direction, partyFrom } = this.request();
    // A campaign call gets a fixed name instead of `partyFrom`. For internal items the result is
    // null, meaning that there is no speaker.
    if (direction === 'Outcamp') return { name: 'Outbound Campaign', avatarUrl: undefined };
    return direction === 'Internal' ? null : partyFrom;
  });
  /**
   * An item of another type also counts as a message once it has an attachment. The unfiltered
   * list is checked, so an expired file is enough.
   */
  protected readonly isMessage = computed(
    () => this.request().type === 'Message' || this.request().attachments.length > 0,
  );
  /**
   * Keeps expired images, for which the gallery has a tile of its own, whereas `files` leaves
   * expired files out. An index emitted by the gallery refers to the list it was given.
   */
  protected readonly images = computed(() => getImages(this.request()));
  protected readonly files = computed(() => getFiles(this.request()));
  protected readonly texts = computed(() => getTexts(this.request()));
  protected readonly callRecordData = computed(() => getCallRecordData(this.request()));
  /**
   * Not each kind of call record has a `new` field, so `in` must come before reading it. An item
   * without a recording is not new.
   */
  protected readonly isCallRecordingNew = computed(() => {
    const { callRecord } = this.request();
    return !!callRecord && 'new' in callRecord && callRecord.new;
  });
  /**
   * Asks with both the URL and the request's id, so the answer concerns this item's recording.
   * Without a recording, it is false.
   */
  protected readonly isPlaying = computed(() => {
    const data = this.callRecordData();
    return !!data && this.recordPlayerController.isPlaying(data.url, data.requestGuid);
  });
  protected readonly navigation = inject(OPEN_CONVERSATION);

  /**
   * Whether the user has ever hovered or focused this item. Until then, the buttons that appear on
   * hover aren't created, because most items never need them.
   */
  protected readonly isVisited = signal(false);
  /** The saved note. Unlike `request`, this doesn't change with each event of a call. */
  private readonly storedNote = computed(
    () => {
      // Builds a new object on each run, so `deepEqual` is what keeps the signal unchanged when
      // the id and text are the same. Without it, each event of a call would reset `noteEdit` and
      // close an editor that the user has just opened.
      const { requestGuid, note } = this.request();
      return { requestGuid, text: note?.text ?? '' };
    },
    { equal: deepEqual },
  );
  /**
   * Whether the note's editor is open because the user is adding a note, or has returned to unsaved
   * text.
   */
  protected readonly noteEdit = linkedSignal({
    source: this.storedNote,
    // Runs again when the item's id or saved note changes, and then replaces a value set by
    // `createNote` or `cancelNote`.
    computation: ({ requestGuid }) => this.unsavedTexts.get(requestGuid) !== null,
  });

  /**
   * Accepts undefined, so looking up an index that has no image opens nothing.
   */
  protected openImage(image: CommunicationAttachment | undefined): void {
    if (image) this.requestImagesService.open(this.request(), image);
  }

  /**
   * Passes on both start and stop, but reports only a start to analytics.
   */
  protected handlePlayingChange(isPlaying: boolean): void {
    this.recordPlaying.emit(isPlaying);
    if (isPlaying) this.sendEvent('Play_Recording');
  }

  protected createNote(): void {
    this.noteEdit.set(true);
    this.sendEvent('Create_Note');
  }

  /**
   * Hands the service a function instead of a finished text, so that the merge uses the saved note
   * which the service supplies when it calls back.
   */
  protected async saveNote(text: string): Promise<void> {
    this.sendEvent('Save_Note');
    // Read once before waiting, because the `request` input may change during the save. The merge,
    // the save and the cleanup must all use the same id.
    const { requestGuid } = this.request();
    const mergeWithSavedNote = (savedNote: string) =>
      this.unsavedTexts.mergeWithSavedText(requestGuid, text, savedNote);
    const isSaved = await this.communicationsService.saveRequestComment(
      requestGuid,
      mergeWithSavedNote,
    );
    // After a failed save the unsaved text is kept, so the user's words aren't lost.
    if (isSaved) this.unsavedTexts.forgetSavedText(requestGuid, text);
    // Set last, because a changed note may have recomputed `noteEdit` while the unsaved text still
    // existed. A failed save leaves the editor open.
    this.noteEdit.set(!isSaved);
  }

  protected cancelNote(): void {
    this.noteEdit.set(false);
    this.sendEvent('Cancel_Note');
  }

  /**
   * Closes the editor at once instead of waiting for the deletion to finish.
   */
  protected async deleteNote(): Promise<void> {
    this.noteEdit.set(false);
    this.sendEvent('Delete_Note');
    await this.communicationsService.deleteRequestComment(this.request().requestGuid);
  }

  protected sendEvent(name: AnalyticsEventName): void {
    this.analyticsService.sendEvent(name, this.analyticsScreen.value);
  }
}
