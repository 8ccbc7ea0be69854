import { inject, Service } from '@angular/core';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { objectEntries } from '@core/utils/object-utils.model';
import { mergeTexts, removeSentTexts, type SentText } from '@core/utils/text-utils.model';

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
  /** By client id: the parts of the name that the user has typed, and the name that was saved then. */
  private readonly names = new Map<string, { typed: Partial<ClientName>; saved: ClientName }>();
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
    const previous = removeSentTexts(saved, sent);
    const text = mergeTexts(previous, opened, typed).trim();
    if (text.length <= ContactCommentMaxLength) {
      this.texts.set(id, { ...begun, sent: [...sent, { text, previous }] });
      return text;
    }
    this.toast.openWarning(
      'Someone else also edited this text, and the two versions together are too long. Shorten yours and try again.',
    );
    return null;
  }

  /** Ends what was saved. What the user has typed since then goes on from it. */
  forget(id: string, saved: string): void {
    const typed = this.texts.get(id)?.typed ?? '';
    if (typed.trim() && typed.trim() !== saved.trim()) this.texts.set(id, { typed, opened: saved });
    else this.texts.delete(id);
  }

  /**
   * Returns the typed parts of a name, without those that a colleague has changed since. Returns null
   * if no part has a new text, because Escape also empties a field that the user only looked at.
   */
  getName(id: string, saved: ClientName): Partial<ClientName> | null {
    const name = this.names.get(id);
    if (!name) return null;
    const parts = objectEntries(name.typed).filter(([part]) => name.saved[part] === saved[part]);
    return parts.some(([, text]) => text?.trim()) ? Object.fromEntries(parts) : null;
  }

  keepName(id: string, typed: ClientName, saved: ClientName): void {
    this.names.set(id, { typed: pickChangedParts(typed, saved), saved });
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

/** Returns the first name, the last name or both, if they differ from the saved name. */
export const pickChangedParts = (name: ClientName, saved: ClientName): Partial<ClientName> => ({
  ...(name.firstName !== saved.firstName && { firstName: name.firstName }),
  ...(name.lastName !== saved.lastName && { lastName: name.lastName }),
});
