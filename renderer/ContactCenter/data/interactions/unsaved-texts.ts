import { inject, Service } from '@angular/core';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { layTextOver, type SentText, withoutSent } from '@core/utils/text-utils.model';

/** A client who is being entered. */
export type NewClient = { firstName: string; lastName: string; phone: string };
type ClientName = Omit<NewClient, 'phone'>;

type UnsavedText = {
  typed: string;
  /** The stored text from which the user began. */
  opened: string;
  /** What was sent and not confirmed. It may be stored nevertheless. */
  sent?: readonly SentText[];
};

const nobody: NewClient = { firstName: '', lastName: '', phone: '' };

/**
 * Keeps what was typed and neither saved nor cancelled, until the window ends. Messages have drafts of
 * their own.
 */
@Service()
export class UnsavedTexts {
  private readonly toast = inject(ToastNotificationsService);
  /** The keys are the ids of the clients and requests that they are about. */
  private readonly texts = new Map<string, UnsavedText>();
  /** By the ids of the clients, each with the name that was there before. */
  private readonly names = new Map<string, { typed: ClientName; saved: ClientName }>();
  newClient = nobody;

  get(id: string): string | null {
    return this.texts.get(id)?.typed ?? null;
  }

  /** `saved` is the text that the service has. */
  keep(id: string, typed: string, saved: string): void {
    const begun = this.texts.get(id) ?? { opened: saved };
    if (typed.trim() && typed !== saved) this.texts.set(id, { ...begun, typed });
    else this.texts.delete(id);
  }

  /**
   * Returns what to save, with what somebody else has written there since it was begun. If that is too
   * long, it tells the user and returns null.
   */
  complete(id: string, typed: string, saved: string): string | null {
    const begun = this.texts.get(id) ?? { typed, opened: saved };
    const { opened, sent = [] } = begun;
    const over = withoutSent(saved, sent);
    const text = layTextOver(over, opened, typed).trim();
    if (text.length <= ContactCommentMaxLength) {
      this.texts.set(id, { ...begun, sent: [...sent, { text, over }] });
      return text;
    }
    this.toast.openWarning(
      'Somebody else has written here meanwhile. Together, both texts are too long.',
    );
    return null;
  }

  /** Ends what was saved. What the user has typed since then goes on from it. */
  forget(id: string, saved: string): void {
    const typed = this.texts.get(id)?.typed ?? '';
    if (typed.trim() && typed.trim() !== saved.trim()) this.texts.set(id, { typed, opened: saved });
    else this.texts.delete(id);
  }

  /** A name that somebody has saved meanwhile wins. */
  getName(id: string, saved: ClientName): ClientName | null {
    const name = this.names.get(id);
    return name && isSameName(name.saved, saved) ? name.typed : null;
  }

  keepName(id: string, typed: ClientName, saved: ClientName): void {
    if (isSameName(typed, saved)) this.names.delete(id);
    else this.names.set(id, { typed, saved });
  }

  forgetName(id: string): void {
    this.names.delete(id);
  }

  hasNewClient(): boolean {
    return Object.values(this.newClient).some(Boolean);
  }

  forgetNewClient(): void {
    this.newClient = nobody;
  }
}

const isSameName = (a: ClientName, b: ClientName): boolean =>
  a.firstName === b.firstName && a.lastName === b.lastName;
