import { inject, Service } from '@angular/core';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { objectEntries } from '@core/utils/object-utils.model';
import { mergeTexts, removeSentTexts, type SentText } from '@core/utils/text-utils.model';

/** What the user has typed for a new client. */
export type NewClient = { firstName: string; lastName: string; phone: string };
type ClientName = Omit<NewClient, 'phone'>;

type UnsavedText = {
  typedText: string;
  /** The saved text at the time when the user started typing. */
  originalText: string;
  /** Texts that were sent to the backend without a response. The backend may have saved them. */
  sentTexts?: readonly SentText[];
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
  private readonly names = new Map<
    string,
    { typedParts: Partial<ClientName>; originalName: ClientName }
  >();
  newClient = emptyClient;

  get(id: string): string | null {
    return this.texts.get(id)?.typedText ?? null;
  }

  /** Remembers the typed text, unless it is empty or equal to the saved text. */
  rememberText(id: string, typedText: string, savedText: string): void {
    const unsavedText = this.texts.get(id) ?? { originalText: savedText };
    const isUnsaved = typedText.trim() !== '' && typedText !== savedText;
    if (isUnsaved) this.texts.set(id, { ...unsavedText, typedText });
    else this.texts.delete(id);
  }

  /**
   * Returns the typed text, merged with changes that colleagues have saved since the user started
   * typing. If the merged text is too long, shows a warning and returns null.
   */
  mergeWithSavedText(id: string, typedText: string, savedText: string): string | null {
    const unsavedText = this.texts.get(id) ?? { typedText, originalText: savedText };
    const { originalText, sentTexts = [] } = unsavedText;
    const colleaguesText = removeSentTexts(savedText, sentTexts);
    const mergedText = mergeTexts(colleaguesText, originalText, typedText).trim();
    if (mergedText.length > ContactCommentMaxLength) {
      this.toast.openWarning(
        'Someone else also edited this text, and the two versions together are too long. Shorten yours and try again.',
      );
      return null;
    }
    const newSentText = { text: mergedText, previous: colleaguesText };
    this.texts.set(id, { ...unsavedText, sentTexts: [...sentTexts, newSentText] });
    return mergedText;
  }

  /** Call this when a text has been saved. If the user has typed more since, remembers that. */
  forgetSavedText(id: string, savedText: string): void {
    const typedText = this.texts.get(id)?.typedText ?? '';
    const hasTypedMore = typedText.trim() !== '' && typedText.trim() !== savedText.trim();
    if (hasTypedMore) this.texts.set(id, { typedText, originalText: savedText });
    else this.texts.delete(id);
  }

  /**
   * Returns the typed parts of a name, without parts that a colleague has changed since. Returns
   * null if the remaining parts are empty, because Escape empties a field even without typed text.
   */
  getName(id: string, savedName: ClientName): Partial<ClientName> | null {
    const unsavedName = this.names.get(id);
    if (!unsavedName) return null;
    const { typedParts, originalName } = unsavedName;
    const isUnchangedByColleague = (part: keyof ClientName) =>
      originalName[part] === savedName[part];
    const remainingParts = objectEntries(typedParts).filter(([part]) =>
      isUnchangedByColleague(part),
    );
    const hasText = remainingParts.some(([, text]) => text?.trim());
    return hasText ? Object.fromEntries(remainingParts) : null;
  }

  rememberName(id: string, typedName: ClientName, savedName: ClientName): void {
    const typedParts = pickChangedParts(typedName, savedName);
    this.names.set(id, { typedParts, originalName: savedName });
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
