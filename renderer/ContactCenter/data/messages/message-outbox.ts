import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { toLoggedError } from '@core/http/logged-error.model';
import { ANSWER_WAIT_MS, isRefusal } from '@core/http/lost-answer.model';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { formatPhone } from '@core/utils/phone-utils.model';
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
  take,
  takeUntil,
  timeout,
  timer,
} from 'rxjs';
import { BusinessNumbersQuery } from '../business-numbers/business-numbers.query';
import { type CachedFile, FileUploadService } from '../interactions/file-upload.service';
import { getInteractionDisplayName } from '../interactions/interaction-rules.model';
import type { Interaction } from '../interactions/interaction.model';
import { InteractionsQuery } from '../interactions/interactions.query';
import { InteractionsService } from '../interactions/interactions.service';
import { isNewMessageId } from '../interactions/placeholder-interaction.model';
import { type CommunicationMessageInterface, readRetryAfter } from './message.model';
import { MessagesRealtimeController } from './messages-realtime.controller';
import { MessagesController } from './messages.controller';
import { isPartOf, type OutgoingMessage, withoutMessage } from './outgoing-message.model';
import { OutgoingMessages } from './outgoing-messages';

/** How long the backend may take to create a contact for a new number. */
const NEW_CLIENT_WAIT_MS = 5000;

/**
 * Sends the draft of an interaction, also when another one is open by the time of the answer. What
 * has not gone out returns to its interaction, before what was begun there since:
 *
 *   sending ──► gone out ◄──────────────┐ by a late answer, an event or the history
 *      ├──────► refused, and offered    │
 *      └──────► without answer, and offered ──► lost, and sent again
 *
 * It is only sent again when the history has shown that it has not gone out.
 */
@Service()
export class MessageOutbox {
  private readonly messagesController = inject(MessagesController);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly fileUploadService = inject(FileUploadService);
  private readonly outgoingMessages = inject(OutgoingMessages);
  private readonly toast = inject(ToastNotificationsService);
  private readonly windowUnloadController = inject(WindowUnloadController);

  private readonly sentTo = new Subject<string>();
  /** Emits the interaction to which a message has gone out. */
  readonly sentTo$ = this.sentTo.asObservable();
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

  constructor() {
    this.outgoingMessages.found$
      .pipe(
        filter(({ isOffered }) => isOffered),
        takeUntilDestroyed(),
      )
      .subscribe((message) => this.takeBack(message));
    void this.outgoingMessages.recover((...args) => this.recover(...args));
  }

  /** Whether a message of the interaction, or of the one it has replaced, is on its way. */
  isSending(interactionId: string): boolean {
    return this.interactionsService.isSending(interactionId);
  }

  async send(message: CommunicationMessageInterface, shown: Interaction): Promise<void> {
    const { phone = '' } = message.clientNumber;
    const written = this.interactionsService.getDraft(shown.id)?.message ?? '';
    const files = this.fileUploadService.getContactCache(shown.id)?.files ?? [];
    if (this.outgoingMessages.hasOffered(phone) && !(await this.isUnsent(message, shown))) return;
    const id = this.interactionsQuery.getCurrentId(shown.id);
    // The page may not have rendered the last keys yet.
    const draft = this.interactionsService.getDraft(id);
    const interaction = { ...shown, id, draft };
    this.interactionsService.beginSending(id, phone);
    this.holdWindow();
    this.fileUploadService.removeFiles(id, files);
    // The next message can be begun at once. A new one goes to the same number.
    const next = draft?.message.replace(written, '').trimStart() ?? '';
    const rest = draft && (next || isNewMessageId(id)) ? { ...draft, message: next } : null;
    this.interactionsService.updateDraft(id, rest);

    const answer = this.messagesController.send(message, interaction);
    const outgoing = this.outgoingMessages.add(message, interaction, answer);
    const found$ = this.outgoingMessages.found$.pipe(filter(({ guid }) => guid === outgoing.guid));
    try {
      await lastValueFrom(merge(answer, found$).pipe(take(1), timeout(ANSWER_WAIT_MS)));
      this.finish(outgoing);
    } catch (error) {
      this.giveBack(outgoing, files);
      this.tellFailure(error, id, phone);
      if (isRefusal(error)) {
        this.outgoingMessages.end(outgoing);
        // The company may have given up the number from which it was to go.
        if (error.status === 403) {
          void this.businessNumbersQuery.reload({ skipLoadingIndication: true });
        }
      } else {
        this.outgoingMessages.markOffered(outgoing, files);
      }
    } finally {
      this.interactionsService.endSending(id);
      this.holdWindow();
    }
  }

  /** Returns whether no part of the message has gone out before, when its answer was lost. */
  private async isUnsent(
    message: CommunicationMessageInterface,
    { id }: Interaction,
  ): Promise<boolean> {
    const { phone = '' } = message.clientNumber;
    this.interactionsService.beginSending(id, phone);
    this.holdWindow();
    // The text stays until that is known, and what is typed meanwhile begins another message.
    this.changeText(id, (text) => text && `${text}\n`);
    try {
      const settled$ = from(this.outgoingMessages.settle(phone)).pipe(timeout(ANSWER_WAIT_MS));
      const goneOut = await lastValueFrom(settled$);
      return !goneOut.some((sent) => isPartOf(sent, message));
    } catch (error) {
      this.tellUnsent(error, id, phone);
      return false;
    } finally {
      this.changeText(id, (text) => text.replace(/\n$/, ''));
      this.interactionsService.endSending(id);
      this.holdWindow();
    }
  }

  /** Offers what an ended window could not send, unless it has gone out. */
  private recover(message: OutgoingMessage, hasGoneOut: boolean): void {
    if (hasGoneOut && message.isOffered) this.takeBack(message);
    const isForgotten = message.isOffered && !!message.text && !this.isWritten(message);
    if (hasGoneOut || isForgotten) return this.outgoingMessages.end(message);
    if (!message.isOffered) {
      this.giveBack(message);
      void this.interactionsService.restoreDrafts();
    }
    this.outgoingMessages.markOffered(message);
  }

  /** Whether the text of an offered message still stands in the composer. */
  private isWritten({ interactionId, text }: OutgoingMessage): boolean {
    const id = this.interactionsQuery.getCurrentId(interactionId);
    const draft = this.interactionsService.getDraft(id)?.message ?? '';
    return withoutMessage(draft, text) !== draft;
  }

  private giveBack(
    { interactionId, text, number }: OutgoingMessage,
    files: readonly CachedFile[] = [],
  ): void {
    const id = this.interactionsQuery.getCurrentId(interactionId);
    this.fileUploadService.returnFiles(id, files);
    if (!text) return;
    const message = [text, this.interactionsService.getDraft(id)?.message]
      .filter(Boolean)
      .join('\n');
    this.interactionsService.updateDraft(id, { message, number, date: new Date() });
  }

  /** Removes a message that has gone out after all, and leaves what was begun since. */
  private takeBack(sent: OutgoingMessage): void {
    const id = this.interactionsQuery.getCurrentId(sent.interactionId);
    this.fileUploadService.removeFiles(id, sent.files ?? []);
    this.changeText(id, (text) => withoutMessage(text, sent.text));
    this.finish(sent);
  }

  private changeText(interactionId: string, change: (text: string) => string): void {
    const id = this.interactionsQuery.getCurrentId(interactionId);
    const draft = this.interactionsService.getDraft(id);
    if (!draft) return;
    const message = change(draft.message);
    const isKept = !!message || isNewMessageId(id);
    this.interactionsService.updateDraft(id, isKept ? { ...draft, message } : null);
  }

  /** Puts the receiver in the place of a new message, once the service has a contact for the number. */
  private finish({ interactionId, phone }: OutgoingMessage): void {
    this.sentTo.next(interactionId);
    if (!isNewMessageId(interactionId)) return;
    this.interactionsQuery
      .selectByPhone(phone)
      .pipe(filterDefined(), take(1), takeUntil(timer(NEW_CLIENT_WAIT_MS)))
      .subscribe(({ id }) => this.interactionsService.finishNewMessage(id, phone));
  }

  private tellFailure(error: unknown, interactionId: string, phone: string): void {
    const isLimit = error instanceof HttpErrorResponse && error.status === 429;
    const date = isLimit ? readRetryAfter(error.headers.get('Retry-After'), Date.now()) : null;
    if (date) {
      this.refusals.next(date);
      return;
    }
    this.tellUnsent(error, interactionId, phone);
  }

  private tellUnsent(error: unknown, interactionId: string, phone: string): void {
    console.error('[MessageOutbox.send]:', toLoggedError(error));
    const id = this.interactionsQuery.getCurrentId(interactionId);
    if (this.interactionsQuery.getActiveId() === id) {
      this.toast.openDefaultError();
      return;
    }
    const receiver = isNewMessageId(id) ? undefined : this.interactionsQuery.getEntity(id);
    const name = receiver ? getInteractionDisplayName(receiver) : formatPhone(phone);
    const outcome = isRefusal(error) ? 'was not sent' : 'may not have been sent';
    this.toast.openError(`Your message to ${name} ${outcome}. It waits in their conversation.`);
  }

  /** Closing it asks first while a message is on its way. */
  private holdWindow(): void {
    const isSending = this.interactionsService.hasSending();
    this.windowUnloadController.updateBeforeUnloadValue('message-outbox', isSending);
  }
}
