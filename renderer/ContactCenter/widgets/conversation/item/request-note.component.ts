/*
 * Wraps an inline text input for the note of one request and passes saving, undoing and deleting
 * on to the parent as outputs. Typed text goes into the injected `UnsavedTexts` under the
 * request's guid and is read back from there, so the component holds no draft of its own. It
 * doesn't save the note either: it only follows the loading state from the query.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { UnsavedTexts } from '@data/interactions/unsaved-texts';
import { TextInputInlineComponent } from '@ui-kit/inputs/text-input-inline.component';
import { switchMap } from 'rxjs';

/** The note on a call or message, which the user can edit. */
@Component({
  selector: 'app-request-note',
  imports: [TextInputInlineComponent],
  template: `
    <h5>Note</h5>
    <app-text-input-inline
      type="multiline"
      placeholder="Add note..."
      aria-label="Note"
      deleteConfirmationText="Delete note?"
      allowDelete
      [recordId]="requestGuid()"
      [edit]="isOpened()"
      [autofocus]="isOpened() && unsavedText() === null"
      [unsavedText]="unsavedText()"
      [text]="text()"
      [maxLength]="maxLength"
      [loading]="isLoading()"
      (textChange)="rememberTypedText($event)"
      (save)="save.emit($event)"
      (undoChanges)="undoChanges.emit()"
      (delete)="delete.emit($event)"
      (editNote)="sendEvent('Edit_Note_Button')"
      (clearNote)="sendEvent('Clear_Note')"
    />
  `,
  styles: `
    :host {
      display: block;
      width: 320px;
      max-width: 100%;
      padding: var(--space-s);
      border: 1px solid var(--border);
      border-radius: var(--radius-m);
      background: var(--surface);
    }
    h5 {
      padding: 0 var(--space-xs) var(--space-xs);
      color: var(--text-muted);
      font: var(--text-small-strong);
    }
  `,
})
export class RequestNoteComponent {
  private readonly communicationsQuery = inject(CommunicationsQuery);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  /**
   * Identifies the draft, the loading state and the record in the text input, so all three follow
   * when the parent passes another guid.
   */
  readonly requestGuid = input.required<string>();
  readonly text = input('');
  /**
   * Not enough by itself to open the editor: if this is true while the note is loading, `isOpened`
   * is still false.
   */
  readonly edit = input(false);

  readonly save = output<string>();
  readonly undoChanges = output();
  readonly delete = output<string>();

  private readonly unsavedTexts = inject(UnsavedTexts);
  /** The note that the user typed earlier but didn't save. */
  protected readonly unsavedText = computed(() => this.unsavedTexts.get(this.requestGuid()));
  protected readonly maxLength = ContactCommentMaxLength;
  /**
   * `switchMap` drops the loading state of the previous request when the guid changes, so a slow
   * save of one note doesn't keep the editor of another closed. `toObservable` emits
   * asynchronously, so `initialValue` covers the time before the first result.
   */
  protected readonly isLoading = toSignal(
    toObservable(this.requestGuid).pipe(
      switchMap((requestGuid) => this.communicationsQuery.selectNoteLoading(requestGuid)),
    ),
    { initialValue: false },
  );
  /**
   * Whether the editor is open. It closes while the note is being saved, and reopens on failure.
   */
  protected readonly isOpened = computed(() => this.edit() && !this.isLoading());

  protected rememberTypedText(text: string): void {
    this.unsavedTexts.rememberText(this.requestGuid(), text, this.text());
  }

  protected sendEvent(name: 'Edit_Note_Button' | 'Clear_Note'): void {
    this.analyticsService.sendEvent(name, this.analyticsScreen.value);
  }
}
