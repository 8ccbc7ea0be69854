import type { RequestEventRecord } from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { isSamePhone } from '@core/utils/phone-utils.model';
import type { CommunicationRequest } from '../communications/communication-request.model';
import type { CommunicationMessageInterface } from './message.model';

/** A message of the user between "Send" and the moment when it is known to have gone out. */
export type OutgoingMessage = {
  guid: string;
  /** The interaction to which it was written. */
  interactionId: string;
  /** The client's number. */
  phone: string;
  /** The number as it was typed for a new message. */
  number: string;
  text: string;
  fileCount: number;
  /** It is newer than this, by the service's clock. */
  after: IsoText;
  /** Whether it stands in the composer again, because there was no answer. */
  isOffered: boolean;
  /** Its files, if they stand in the composer again. Only this window has them. */
  files?: CommunicationMessageInterface['files'];
};

/** Whether an event about a message of the user tells of this one. */
export function isToldBy(message: OutgoingMessage, record: RequestEventRecord): boolean {
  const { clientAddress = '', text = '', attachmentFileNames = [] } = record;
  return isSameContent(message, clientAddress, text, attachmentFileNames.length);
}

/** Whether the history holds the message as that request. */
export function isRequestOf(
  message: OutgoingMessage,
  { type, origin, agent, client, textModel, attachments = [] }: CommunicationRequest,
  userGuid: string | undefined,
): boolean {
  if (type !== 'message' || origin !== 'outbound' || agent?.id !== userGuid) return false;
  return isSameContent(message, client?.address ?? '', textModel?.text ?? '', attachments.length);
}

function isSameContent(
  message: OutgoingMessage,
  phone: string,
  text: string,
  fileCount: number,
): boolean {
  return (
    message.text === text.trim() &&
    message.fileCount === fileCount &&
    isSamePhone(message.phone, phone, { omitPlus: true })
  );
}

/** Whether another message repeats this one, which has returned to the composer. */
export function isPartOf(
  { text, fileCount, files = [] }: OutgoingMessage,
  { message = '', files: others = [] }: CommunicationMessageInterface,
): boolean {
  const repeatsText = withoutMessage(message, text) !== message;
  const repeatsFile = others.some(({ file }) => files.some((returned) => returned.file === file));
  // Files that were chosen again after a reload can't be told from the former ones.
  return repeatsText || repeatsFile || (message === text && others.length === fileCount);
}

/** Takes a message out of a draft to which it had returned, and leaves what was typed since. */
export function withoutMessage(draft: string, message: string): string {
  if (!message) return draft;
  const rest = draft.slice(message.length);
  // A letter right behind it has made another word of its last one.
  if (draft.startsWith(message) && !/^[\p{L}\p{N}]/u.test(rest)) return rest.trimStart();
  // Whoever has taken over the draft may have had one before.
  const start = `\n${draft}\n`.indexOf(`\n${message}\n`);
  if (start < 0) return draft;
  return [draft.slice(0, Math.max(0, start - 1)), draft.slice(start + message.length + 1)]
    .filter(Boolean)
    .join('\n');
}
