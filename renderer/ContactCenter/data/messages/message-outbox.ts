import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { toLoggedError } from '@core/http/logged-error.model';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { filterDefined } from '@core/utils/stream-operators.model';
import {
  concat,
  filter,
  from,
  lastValueFrom,
  map,
  merge,
  of,
  Subject,
  switchMap,
  timeout,
  timer,
} from 'rxjs';
import { type CachedFile, FileUploadService } from '../interactions/file-upload.service';
import type { Interaction, InteractionDraft } from '../interactions/interaction.model';
import { InteractionsQuery } from '../interactions/interactions.query';
import { InteractionsService } from '../interactions/interactions.service';
import { isNewMessageId } from '../interactions/placeholder-interaction.model';
import { type CommunicationMessageInterface, readRetryAfter } from './message.model';
import { MessagesRealtimeController } from './messages-realtime.controller';
import { MessagesController } from './messages.controller';

/** Without an answer for that long, a message counts as not sent. */
const ANSWER_WAIT_MS = 60_000;

/**
 * Sends the draft of an interaction, also when another one is open by the time of the answer. What
 * has not gone out returns to its interaction, before what was begun there since.
 */
@Service()
export class MessageOutbox {
  private readonly messagesController = inject(MessagesController);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly fileUploadService = inject(FileUploadService);
  private readonly toast = inject(ToastNotificationsService);
  private readonly windowUnloadController = inject(WindowUnloadController);

  private readonly sendingIds = signal<ReadonlySet<string>>(new Set());
  private readonly refusals = new Subject<Date>();
  /** Until then the backend refuses all messages of the account. Null if it accepts them. */
  readonly restrictionDate = toSignal(
    merge(
      this.refusals,
      inject(MessagesRealtimeController)
        .selectTooManyRequests()
        .pipe(
          map(({ restriction }) => restriction),
          filterDefined(),
        ),
    ).pipe(
      filter((date) => date.getTime() > Date.now()),
      switchMap((date) => concat(of(date), timer(date).pipe(map(() => null)))),
    ),
    { initialValue: null },
  );

  /** Whether a message of the interaction, or of the one it has replaced, is on its way. */
  isSending(interactionId: string): boolean {
    return [...this.sendingIds()].some(
      (id) => this.interactionsQuery.getCurrentId(id) === interactionId,
    );
  }

  async send(message: CommunicationMessageInterface, interaction: Interaction): Promise<void> {
    const { id, draft } = interaction;
    const files = this.fileUploadService.getContactCache(id)?.files ?? [];
    this.markSending(id, true);
    this.fileUploadService.clearContactCacheById(id);
    // The next message can be begun at once. A new one goes to the same number.
    const rest = isNewMessageId(id) && draft ? { ...draft, message: '' } : null;
    this.interactionsService.updateDraft(id, rest);
    try {
      const answer$ = from(this.messagesController.send(message, interaction));
      await lastValueFrom(answer$.pipe(timeout(ANSWER_WAIT_MS)));
    } catch (error) {
      this.giveBack(id, draft, files);
      this.tellFailure(error);
    } finally {
      this.markSending(id, false);
    }
  }

  private giveBack(
    sentId: string,
    sent: InteractionDraft | undefined,
    files: readonly CachedFile[],
  ): void {
    const id = this.interactionsQuery.getCurrentId(sentId);
    this.fileUploadService.returnFiles(id, files);
    if (!sent) return;
    const begun = this.interactionsQuery.getEntity(id)?.draft;
    const message = [sent.message, begun?.message].filter(Boolean).join('\n');
    this.interactionsService.updateDraft(id, { ...sent, message, date: new Date() });
  }

  private tellFailure(error: unknown): void {
    const isRefusal = error instanceof HttpErrorResponse && error.status === 429;
    const date = isRefusal ? readRetryAfter(error.headers.get('Retry-After'), Date.now()) : null;
    if (date) {
      this.refusals.next(date);
      return;
    }
    console.error('[MessageOutbox.send]:', toLoggedError(error));
    this.toast.openDefaultError();
  }

  private markSending(id: string, isSending: boolean): void {
    const ids = new Set(this.sendingIds());
    if (isSending) ids.add(id);
    else ids.delete(id);
    this.sendingIds.set(ids);
    this.windowUnloadController.updateBeforeUnloadValue('message-outbox', ids.size > 0);
  }
}
