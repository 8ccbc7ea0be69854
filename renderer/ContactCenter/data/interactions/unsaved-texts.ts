import { inject, Service } from '@angular/core';
import { ContactCommentMaxLength } from '@core/limits/text-limits.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { objectEntries } from '@core/utils/object-utils.model';
import { mergeTexts, removeSentTexts, type SentText } from '@core/utils/text-utils.model';

/** What the user has typed for a new client. */
export type NewClient = { firstName: string; lastName: string; phone: string };
type ClientName = Omit<NewClient, 'phone'>;

type TextEdit = {
  typedText: string;
  /** The saved text when the user started typing. */
  textBeforeEdit: string;
  /**
   * Texts that were sent to the backend, but not confirmed. Any of these texts may have been saved.
   */
  unconfirmedSaves?: readonly SentText[];
};
type NameEdit = {
  typedParts: Partial<ClientName>;
  nameBeforeEdit: ClientName;
  /** Whether the service has refused to save this name. */
  isRefused: boolean;
};

/** `savedText` is the saved text when the user typed. */
type ChannelEdit = { typedText: string; savedText: string };

const emptyClient: NewClient = { firstName: '', lastName: '', phone: '' };

/**
 * Remembers what the user has typed about clients, calls and messages but neither saved nor
 * cancelled, until the window is closed. Unsent messages are stored as drafts instead.
 */
@Service()
export class UnsavedTexts {
  private readonly toast = inject(ToastNotificationsService);
  /** Keyed by client id for comments, and by request guid for notes on calls and messages. */
  private readonly textEdits = new Map<string, TextEdit>();
  /** Keyed by client id. */
  private readonly nameEdits = new Map<string, NameEdit>();
  /** Keyed by client id and channel key. */
  private readonly channelEdits = new Map<string, ChannelEdit>();
  newClient = emptyClient;

  get(id: string): string | null {
    return this.textEdits.get(id)?.typedText ?? null;
  }

  /** Remembers the typed text, unless it is empty or equal to the saved text. */
  rememberText(id: string, typedText: string, savedText: string): void {
    const previousEdit = this.textEdits.get(id) ?? { textBeforeEdit: savedText };
    const isUnsaved = typedText.trim() !== '' && typedText !== savedText;
    if (isUnsaved) this.textEdits.set(id, { ...previousEdit, typedText });
    else this.textEdits.delete(id);
  }

  /**
   * Call this before saving a comment or note, and save the result. Returns the typed text, merged
   * with changes that colleagues have saved since the user started typing. If the merged text is
   * too long, shows a warning and returns null.
   */
  mergeWithSavedText(id: string, typedText: string, savedText: string): string | null {
    const edit = this.textEdits.get(id) ?? { typedText, textBeforeEdit: savedText };
    const { textBeforeEdit, unconfirmedSaves: ownSaves = [] } = edit;
    const textFromColleagues = removeSentTexts(savedText, ownSaves);
    const mergedText = mergeTexts(textFromColleagues, textBeforeEdit, typedText).trim();
    if (mergedText.length > ContactCommentMaxLength) {
      this.toast.openWarning(
        'Someone else also edited this text, and the two versions together are too long. Shorten yours and try again.',
      );
      return null;
    }
    const newSave = { text: mergedText, previous: textFromColleagues };
    this.textEdits.set(id, { ...edit, unconfirmedSaves: [...ownSaves, newSave] });
    return mergedText;
  }

  /**
   * Call this after saving a comment or note. Keeps anything that the user has typed since then.
   */
  forgetSavedText(id: string, savedText: string): void {
    const typedText = this.textEdits.get(id)?.typedText ?? '';
    const hasTypedMore = typedText.trim() !== '' && typedText.trim() !== savedText.trim();
    if (hasTypedMore) this.textEdits.set(id, { typedText, textBeforeEdit: savedText });
    else this.textEdits.delete(id);
  }

  /**
   * Returns the typed parts of the name, except those that a colleague has changed in the meantime.
   * Returns null if all parts are empty, because the user may have cleared them with Escape. If the
   * service has refused to save the name, the user did want to delete these parts.
   */
  getName(id: string, savedName: ClientName): Partial<ClientName> | null {
    const edit = this.nameEdits.get(id);
    if (!edit) return null;
    const { typedParts, nameBeforeEdit, isRefused } = edit;
    const typedPartsToKeep = objectEntries(typedParts).filter(([part]) => {
      const hasColleagueChangedPart = savedName[part] !== nameBeforeEdit[part];
      return !hasColleagueChangedPart;
    });
    const hasPartToKeep = typedPartsToKeep.some(([, text]) => isRefused || text?.trim());
    return hasPartToKeep ? Object.fromEntries(typedPartsToKeep) : null;
  }

  rememberName(id: string, typedName: ClientName, savedName: ClientName): void {
    const typedParts = pickChangedParts(typedName, savedName);
    this.nameEdits.set(id, { typedParts, nameBeforeEdit: savedName, isRefused: false });
  }

  rememberRefusedName(id: string, refusedName: ClientName, savedName: ClientName): void {
    const typedParts = pickChangedParts(refusedName, savedName);
    this.nameEdits.set(id, { typedParts, nameBeforeEdit: savedName, isRefused: true });
  }

  forgetName(id: string): void {
    this.nameEdits.delete(id);
  }

  /**
   * Returns the e-mail address or phone number that the user has typed. Returns null if a colleague
   * has changed the saved one in the meantime. `channelKey` is the key that `rememberChannel` got.
   */
  getChannel(clientId: string, channelKey: string, savedText: string): string | null {
    const edit = this.channelEdits.get(joinKeys(clientId, channelKey));
    return edit?.savedText === savedText ? edit.typedText : null;
  }

  /** Whether the user has typed, but not saved, an e-mail address or phone number of the client. */
  hasChannel(clientId: string): boolean {
    const keyStart = joinKeys(clientId, '');
    return [...this.channelEdits.keys()].some((key) => key.startsWith(keyStart));
  }

  /**
   * Remembers a typed e-mail address or phone number, unless it is empty or equal to the saved one.
   * `channelKey` must be different for each address and number of the client.
   */
  rememberChannel(
    clientId: string,
    channelKey: string,
    typedText: string,
    savedText: string,
  ): void {
    const key = joinKeys(clientId, channelKey);
    const isUnsaved = typedText !== '' && typedText !== savedText;
    if (isUnsaved) this.channelEdits.set(key, { typedText, savedText });
    else this.channelEdits.delete(key);
  }

  forgetChannel(clientId: string, channelKey: string): void {
    this.channelEdits.delete(joinKeys(clientId, channelKey));
  }

  hasNewClient(): boolean {
    return Object.values(this.newClient).some(Boolean);
  }

  forgetNewClient(): void {
    this.newClient = emptyClient;
  }
}

const joinKeys = (clientId: string, channelKey: string): string => `${clientId}/${channelKey}`;

export const pickChangedParts = (name: ClientName, saved: ClientName): Partial<ClientName> => ({
  ...(name.firstName !== saved.firstName && { firstName: name.firstName }),
  ...(name.lastName !== saved.lastName && { lastName: name.lastName }),
});
