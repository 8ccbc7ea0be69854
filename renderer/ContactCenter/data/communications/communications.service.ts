import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { sendOrFindAfterLostAnswer } from '@core/http/lost-answer.model';
import { transaction } from '@core/store/transaction';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { deepEqual } from '@core/utils/object-utils.model';
import { getFullUserName } from '../users/user-rules.model';
import { UsersQuery } from '../users/users.query';
import { firstValueFrom } from 'rxjs';
import { type ActiveContact, ActiveContactKind } from './active-contact.model';
import type { CommunicationRequest } from './communication-request.model';
import { CommunicationsApiService, type RequestChangeAnswer } from './communications-api.service';
import { CommunicationsInternalService } from './communications-internal.service';
import { CommunicationsLoader } from './communications-loader';
import { type CommunicationsState, CommunicationsStore } from './communications.store';

type RequestWork = keyof CommunicationsState['loadingByRequests'][string];

/** Opens the history with a client or colleague, and changes its calls and messages. */
@Service()
export class CommunicationsService {
  private readonly communicationsApiService = inject(CommunicationsApiService);
  private readonly communicationsStore = inject(CommunicationsStore);
  private readonly internal = inject(CommunicationsInternalService);
  private readonly loader = inject(CommunicationsLoader);
  private readonly usersQuery = inject(UsersQuery);
  private readonly toast = inject(ToastNotificationsService);

  setActiveUser(userId: string): void {
    this.open({ kind: ActiveContactKind.Collegue, userId });
  }

  /** Opens the history with the client. Without phone numbers, closes the history. */
  setActiveClient(phones?: readonly string[] | null): void {
    this.open(phones?.length ? { kind: ActiveContactKind.Contact, phones } : null);
  }

  /** Loads the calls and messages with these guids. Without guids, loads the next older page. */
  load(guids?: readonly string[]): void {
    this.loader.load(guids);
  }

  /** Call this when the user clicks "Try again" after a part of the history has failed to load. */
  retry(): void {
    this.loader.retry();
  }

  /**
   * Adds or updates a call or message with the open client or colleague, and ignores all others. An
   * existing call or message keeps its time, because the new time may come from this computer's
   * clock.
   */
  upsertRequest(request: CommunicationRequest): void {
    if (!this.internal.isContactActive(request)) return;
    const existingRequest = this.communicationsStore.getEntity(request.requestGuid);
    const created = existingRequest ? existingRequest.created : request.created;
    this.internal.addOrUpdate([{ ...request, created }]);
    this.internal.showChangesImmediately();
  }

  /**
   * Call this when this page starts sending a message. `sending` must resolve after `upsertRequest`
   * has added the message. The realtime event about the message is then ignored.
   */
  trackSending(sending: Promise<unknown>, text: string): void {
    this.internal.trackSending(sending, text);
  }

  /**
   * Saves a note, and returns whether it was saved. `mergeComment` gets the latest text, which a
   * colleague may have changed, and returns the text to save. If `mergeComment` returns null, the
   * note isn't saved.
   */
  saveRequestComment(
    requestGuid: string,
    mergeComment: (latestComment: string) => string | null,
  ): Promise<boolean> {
    return this.changeComment(requestGuid, async () => {
      const latestComment = await this.fetchComment(requestGuid);
      const comment = mergeComment(latestComment);
      if (comment === null) return false;
      const saveComment = () =>
        this.communicationsApiService.saveRequestComment(requestGuid, comment);
      await this.sendCommentChange(requestGuid, saveComment, comment);
      return true;
    });
  }

  /**
   * Deletes a note, unless a colleague has changed it since it was loaded. In that case, the
   * history shows the colleague's text and a warning.
   */
  deleteRequestComment(requestGuid: string): Promise<boolean> {
    const shownComment = this.communicationsStore.getEntity(requestGuid)?.comment ?? '';
    return this.changeComment(requestGuid, async () => {
      const latestComment = await this.fetchComment(requestGuid);
      if (latestComment && latestComment.trim() !== shownComment.trim()) {
        this.communicationsStore.update(requestGuid, { comment: latestComment });
        this.toast.openWarning(
          "A colleague changed this note, so it wasn't deleted. Check the new version and try again.",
        );
        return false;
      }
      const deleteComment = () => this.communicationsApiService.deleteRequestComment(requestGuid);
      await this.sendCommentChange(requestGuid, deleteComment);
      return true;
    });
  }

  /**
   * Deletes a voicemail. The call stays in the history and shows who deleted the voicemail. On
   * failure, shows a toast and returns false.
   */
  async deleteRequestRecord(requestGuid: string): Promise<boolean> {
    try {
      const user = await firstValueFrom(this.usersQuery.selectCurrentUser());
      throwIfRefused(await this.communicationsApiService.deleteRequestRecord(requestGuid));
      const removal = {
        removedByUserGuid: user?.userGuid,
        whoRemovedName: getFullUserName(user),
        whenRemoved: new Date().toISOString(),
      };
      this.communicationsStore.update(requestGuid, ({ voicemail }) => ({
        voicemail: voicemail && { ...voicemail, ...removal },
      }));
      this.internal.showChangesImmediately();
      return true;
    } catch (error) {
      console.error(
        '[CommunicationsService.deleteRequestRecord]:',
        requestGuid,
        toLoggedError(error),
      );
      this.toast.openDefaultChangesError();
      return false;
    }
  }

  /**
   * Asks the backend whether the user may still see the content of the call or message. If not,
   * adds the guid to `blockedRequests`. If the check fails, shows a toast and throws.
   */
  async updateRequestAccessState(requestGuid: string): Promise<void> {
    this.markLoading(requestGuid, 'access', true);
    try {
      const isAllowed = await this.communicationsApiService.checkRequestAccess(requestGuid);
      if (!isAllowed) {
        this.communicationsStore.update(({ blockedRequests }) => ({
          blockedRequests: { ...blockedRequests, [requestGuid]: true },
        }));
      }
    } catch (error) {
      console.error(
        '[CommunicationsService.updateRequestAccessState]:',
        requestGuid,
        toLoggedError(error),
      );
      this.toast.openDefaultError();
      throw error;
    } finally {
      this.markLoading(requestGuid, 'access', false);
    }
  }

  private open(activeContact: ActiveContact | null): void {
    if (deepEqual(activeContact, this.communicationsStore.getValue().activeContact)) return;
    transaction(() => {
      this.communicationsStore.clear();
      this.loader.open(activeContact);
    });
  }

  /** Loads the latest text of the note, which a colleague may have changed. */
  private async fetchComment(requestGuid: string): Promise<string> {
    const latestRequest = await this.loader.fetchRequest(requestGuid);
    const request = latestRequest ?? this.communicationsStore.getEntity(requestGuid);
    return request?.comment ?? '';
  }

  /**
   * Calls `send`, and shows the changed note once the backend has saved it. Leave out `comment` if
   * `send` deletes the note.
   */
  private async sendCommentChange(
    requestGuid: string,
    send: () => Promise<RequestChangeAnswer>,
    comment?: string,
  ): Promise<void> {
    const sendChange = async () => throwIfRefused(await send());
    const isChangeSaved = async () => {
      const latestRequest = await this.loader.fetchRequest(requestGuid);
      // After the user has closed the history, the note can't be checked.
      if (!latestRequest) return false;
      return (latestRequest.comment ?? '').trim() === (comment ?? '').trim();
    };
    await sendOrFindAfterLostAnswer(sendChange, isChangeSaved);
    this.communicationsStore.update(requestGuid, { comment });
  }

  /**
   * Runs `change`, and shows a loading state on the note until it has finished. On failure, shows a
   * toast and returns false.
   */
  private async changeComment(
    requestGuid: string,
    change: () => Promise<boolean>,
  ): Promise<boolean> {
    this.markLoading(requestGuid, 'note', true);
    try {
      const isChanged = await change();
      this.internal.showChangesImmediately();
      return isChanged;
    } catch (error) {
      console.error('[CommunicationsService.changeComment]:', requestGuid, toLoggedError(error));
      this.toast.openDefaultChangesError();
      return false;
    } finally {
      this.markLoading(requestGuid, 'note', false);
    }
  }

  private markLoading(requestGuid: string, work: RequestWork, isLoading: boolean): void {
    this.communicationsStore.update(({ loadingByRequests }) => ({
      loadingByRequests: {
        ...loadingByRequests,
        [requestGuid]: { ...loadingByRequests[requestGuid], [work]: isLoading },
      },
    }));
  }
}

function throwIfRefused(answer: RequestChangeAnswer): void {
  if (answer?.errorCode) throw new Error(`The service refused: ${answer.errorCode}`);
}
