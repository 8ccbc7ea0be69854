import type { RequestEventRecord } from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { isSamePhone } from '@core/utils/phone-utils.model';
import type { CommunicationRequest } from '../communications/communication-request.model';
import type { CommunicationMessageInterface } from './message.model';

/**
 * What happens to a message after the user has pressed "Send":
 *
 *   new ──┬───────────────► sending ──┬──► ended
 *         │                    ▲      │
 *         └──► checking ───────┘      └──► returned ◄──► repeated
 *                 │                           │             │
 *                 └──► ended                  └──► ended ◄──┘
 *
 * - `sending`: The backend was asked to send the message, and hasn't responded yet.
 * - `returned`: The backend neither confirmed nor refused the message. The text is back in the
 *   message field, although the client may have received the message.
 * - `checking`: The user has sent another message to a number with a `returned` message. First, the
 *   history is searched for the earlier message. If the client has received it, the new message
 *   isn't sent, but put back into the message field.
 * - `repeated`: A `returned` message changes to this state while a new message is `checking`.
 * - `ended`: The message was delivered, refused or put back without being sent. Or the client never
 *   received it, and the user has sent another message or deleted the text.
 */
export type OutgoingMessageState =
  'new' | 'checking' | 'sending' | 'returned' | 'repeated' | 'ended';

export type OutgoingMessageEvent =
  /** The user has pressed "Send", and no earlier message to this number is `returned`. */
  | 'sent'
  /** The user has pressed "Send", but an earlier message to this number is `returned`. */
  | 'sent-again'
  /** The history shows that none of the earlier messages was delivered. */
  | 'earlier-lost'
  /**
   * The new message isn't sent. Either the client has received an earlier message, which may
   * contain the same text, or the page couldn't finish the search, for example because the window
   * was closed.
   */
  | 'check-stopped'
  /** The backend's response, a realtime event or the history confirms the delivery. */
  | 'delivered'
  | 'refused'
  /** The request timed out or failed, but the message may have been delivered. */
  | 'unanswered'
  /**
   * The user has deleted the text that was put back into the message field. The page only notices
   * the deletion at the next start.
   */
  | 'deleted';

/**
 * The result of an event: the new state of the message, and whether to remove its text from the
 * message field or put it back.
 */
export type OutgoingMessageStep = {
  state: OutgoingMessageState;
  fieldText?: 'removed' | 'put back';
};

const steps: Record<
  OutgoingMessageState,
  Partial<Record<OutgoingMessageEvent, OutgoingMessageStep>>
> = {
  new: {
    sent: { state: 'sending', fieldText: 'removed' },
    'sent-again': { state: 'checking', fieldText: 'removed' },
  },
  checking: {
    'earlier-lost': { state: 'sending' },
    'check-stopped': { state: 'ended', fieldText: 'put back' },
  },
  sending: {
    delivered: { state: 'ended' },
    refused: { state: 'ended', fieldText: 'put back' },
    unanswered: { state: 'returned', fieldText: 'put back' },
  },
  returned: {
    'sent-again': { state: 'repeated' },
    delivered: { state: 'ended', fieldText: 'removed' },
    deleted: { state: 'ended' },
  },
  repeated: {
    'earlier-lost': { state: 'ended' },
    'check-stopped': { state: 'returned' },
    delivered: { state: 'ended' },
  },
  ended: {},
};

/** Returns undefined if the event has no effect in this state. */
export const nextStep = (
  state: OutgoingMessageState,
  event: OutgoingMessageEvent,
): OutgoingMessageStep | undefined => steps[state][event];

export type OutgoingMessage = MessageContent & {
  guid: string;
  state: OutgoingMessageState;
  /** For a message to a new phone number, this is `NEW_MESSAGE_ID`. */
  interactionId: string;
  phone: string;
  fileCount: number;
  /**
   * The history search for this message starts at this time. The message is always newer, even if
   * this computer's clock is a few minutes fast.
   */
  after: IsoText;
  /**
   * Earlier messages to the same number that the backend neither confirmed nor refused. The page
   * searches the history for them before it sends this message.
   */
  earlier: readonly EarlierMessage[];
};

/** `files` is only set in the window where the user attached the files. */
export type MessageContent = { text: string; files?: CommunicationMessageInterface['files'] };
export type EarlierMessage = MessageContent & { guid: string };

export const isUnderway = ({ state }: OutgoingMessage): boolean =>
  state === 'checking' || state === 'sending';

/** Whether the backend neither confirmed nor refused the message, so it may have been delivered. */
export const isUnanswered = ({ state }: OutgoingMessage): boolean =>
  state === 'returned' || state === 'repeated';

/** Whether the realtime event `record` is about this message. */
export function matchesEvent(message: OutgoingMessage, record: RequestEventRecord): boolean {
  const { clientAddress = '', text = '', attachmentFileNames = [] } = record;
  return isSameContent(message, clientAddress, text, attachmentFileNames.length);
}

/** Whether a `CommunicationRequest` from the history is this message. */
export function matchesRequest(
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

/** Removes a sent message from the text of a message field, and keeps what the user has added. */
export function removeMessageText(fieldText: string, messageText: string): string {
  if (fieldText.trim() === messageText) return '';
  if (!messageText) return fieldText;
  if (fieldText.startsWith(messageText)) {
    const textAfterMessage = fieldText.slice(messageText.length);
    const endsInsideWord = /^[\p{L}\p{N}]/u.test(textAfterMessage);
    if (!endsInsideWord) return textAfterMessage.trimStart();
  }
  // Other text may come before the message, because two drafts are joined when a contact replaces
  // an unsaved number.
  return removeLines(fieldText, messageText);
}

/** Removes `lines` from the text, but only if the text contains them as whole lines. */
function removeLines(text: string, lines: string): string {
  const start = `\n${text}\n`.indexOf(`\n${lines}\n`);
  if (start < 0) return text;
  const textBefore = text.slice(0, Math.max(0, start - 1));
  const textAfter = text.slice(start + lines.length + 1);
  return [textBefore, textAfter].filter(Boolean).join('\n');
}
