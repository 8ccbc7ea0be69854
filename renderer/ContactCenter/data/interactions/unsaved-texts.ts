import { inject, Service } from '@angular/core';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { objectEntries } from '@core/utils/object-utils.model';
import { mergeTexts, removeSentTexts, type SentText } from '@core/utils/text-utils.model';

/** What the user has typed for a new client. */
export type NewClient = { firstName: string; lastName: string; phone: string };
type ClientName = Omit<NewClient, 'phone'>;

type UnsavedText = {
  typed: string;
  /** The saved text at the time when the user started typing. */
  opened: string;
  /** Texts that were sent to the backend without a response. The backend may have saved them. */
  sent?: readonly SentText[];
};

const emptyClient: NewClient = { firstName: '', lastName: '', phone: '' };

/**
 * Remembers names, comments and notes that the user has typed but neither saved nor cancelled,
 * until the window is closed. Unsent messages are stored as drafts instead.
 */
@Service()
export class UnsavedTexts {
  private readonly toast = inject(ToastNotificationsService);
  /** The keys are client ids for comments, and request guids for notes on calls and messages. */
  private readonly texts = new Map<string, UnsavedText>();
  /** By client id: the typed parts of a name, and the saved name at the time of typing. */
  private readonly names = new Map<string, { typed: Partial<ClientName>; saved: ClientName }>();
  newClient = emptyClient;

  get(id: string): string | null {
    return this.texts.get(id)?.typed ?? null;
  }

  /** Remembers the typed text, unless it is empty or equal to the saved text. */
  rememberText(id: string, typed: string, saved: string): void {
    const unsavedText = this.texts.get(id) ?? { opened: saved };
    if (typed.trim() && typed !== saved) this.texts.set(id, { ...unsavedText, typed });
    else this.texts.delete(id);
  }

  /**
   * Returns the typed text, merged with changes that colleagues have saved since the user started
   * typing. If the merged text is too long, shows a warning and returns null.
   */
  mergeWithSavedText(id: string, typed: string, saved: string): string | null {
    const unsavedText = this.texts.get(id) ?? { typed, opened: saved };
    const { opened, sent = [] } = unsavedText;
    const previous = removeSentTexts(saved, sent);
    const text = mergeTexts(previous, opened, typed).trim();
    if (text.length <= ContactCommentMaxLength) {
      this.texts.set(id, { ...unsavedText, sent: [...sent, { text, previous }] });
      return text;
    }
    this.toast.openWarning(
      'Someone else also edited this text, and the two versions together are too long. Shorten yours and try again.',
    );
    return null;
  }

  /** Call this when the text `saved` has been saved. If the user has typed more, remembers that. */
  forgetSavedText(id: string, saved: string): void {
    const typed = this.texts.get(id)?.typed ?? '';
    if (typed.trim() && typed.trim() !== saved.trim()) this.texts.set(id, { typed, opened: saved });
    else this.texts.delete(id);
  }

  /**
   * Returns the typed parts of a name, without parts that a colleague has changed since. Returns
   * null if the remaining parts are empty, because Escape empties a field even without typed text.
   */
  getName(id: string, saved: ClientName): Partial<ClientName> | null {
    const name = this.names.get(id);
    if (!name) return null;
    const parts = objectEntries(name.typed).filter(([part]) => name.saved[part] === saved[part]);
    return parts.some(([, text]) => text?.trim()) ? Object.fromEntries(parts) : null;
  }

  rememberName(id: string, typed: ClientName, saved: ClientName): void {
    this.names.set(id, { typed: pickChangedParts(typed, saved), saved });
  }

  forgetName(id: string): void {
    this.names.delete(id);
  }

  hasNewClient(): boolean {
    return Object.values(this.newClient).some(Boolean);
  }

  forgetNewClient(): void {
    this.newClient = emptyClient;
  }
}

/** Returns only the parts of the name that differ from the saved name. */
export const pickChangedParts = (name: ClientName, saved: ClientName): Partial<ClientName> => ({
  ...(name.firstName !== saved.firstName && { firstName: name.firstName }),
  ...(name.lastName !== saved.lastName && { lastName: name.lastName }),
});
