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
 * - `sending`: The request is in flight. It ends when the message was delivered or refused.
 * - `returned`: There was no answer. The text is back in the message field, although the client may
 *   have received it.
 * - `checking`: An earlier message to the number is `returned`, so the history is loaded first. If
 *   the client has received the earlier message, the new one is put back into the message field.
 * - `repeated`: The message was `returned`, and a later one is `checking` whether it was delivered.
 * - `ended`: Nothing is left to do for the message. It was delivered, refused, put back unsent, or given
 *   up because the client never received it.
 */
export type OutgoingMessageState =
  'new' | 'checking' | 'sending' | 'returned' | 'repeated' | 'ended';

export type OutgoingMessageEvent =
  /** The user has pressed "Send", and no earlier message to the number is unanswered. */
  | 'sent'
  /** The user has pressed "Send", and an earlier message to the number is unanswered. */
  | 'sent-again'
  /** The history was read, and contains none of the earlier messages. */
  | 'earlier-lost'
  /** An earlier message was delivered, or the history couldn't be read. */
  | 'check-stopped'
  /** The answer, a realtime event or the history shows that the client has received the message. */
  | 'delivered'
  | 'refused'
  /** The request has failed in another way, or has taken too long. */
  | 'unanswered'
  /** After a reload, the message field no longer contains any text. */
  | 'deleted';

/** `field` says whether to remove the message from the message field or to put it back. */
export type OutgoingMessageStep = {
  state: OutgoingMessageState;
  field?: 'removed' | 'put back';
};

const steps: Record<
  OutgoingMessageState,
  Partial<Record<OutgoingMessageEvent, OutgoingMessageStep>>
> = {
  new: {
    sent: { state: 'sending', field: 'removed' },
    'sent-again': { state: 'checking', field: 'removed' },
  },
  checking: {
    'earlier-lost': { state: 'sending' },
    'check-stopped': { state: 'ended', field: 'put back' },
  },
  sending: {
    delivered: { state: 'ended' },
    refused: { state: 'ended', field: 'put back' },
    unanswered: { state: 'returned', field: 'put back' },
  },
  returned: {
    'sent-again': { state: 'repeated' },
    delivered: { state: 'ended', field: 'removed' },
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
  /** The interaction whose message field the text was written in. */
  interactionId: string;
  phone: string;
  fileCount: number;
  /** The backend received the message after this time, by the backend's clock. */
  after: IsoText;
  /**
   * Unanswered messages to the same number. The history is searched for them before this one is
   * sent.
   */
  earlier: readonly EarlierMessage[];
};

/** `files` is only set in the window where the user attached them. */
export type MessageContent = { text: string; files?: CommunicationMessageInterface['files'] };
export type EarlierMessage = MessageContent & { guid: string };

export const isUnderway = ({ state }: OutgoingMessage): boolean =>
  state === 'checking' || state === 'sending';

/** Whether the message was sent and may have been delivered, but without any confirmation yet. */
export const isUnanswered = ({ state }: OutgoingMessage): boolean =>
  state === 'returned' || state === 'repeated';

/** Whether a realtime event about one of the user's messages refers to this message. */
export function isToldBy(message: OutgoingMessage, record: RequestEventRecord): boolean {
  const { clientAddress = '', text = '', attachmentFileNames = [] } = record;
  return isSameContent(message, clientAddress, text, attachmentFileNames.length);
}

/** Whether a request in the history is this message. */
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

/** Removes a sent message from the text of a message field, but keeps what was typed since. */
export function withoutMessage(fieldText: string, sent: string): string {
  if (fieldText.trim() === sent) return '';
  if (!sent) return fieldText;
  const rest = fieldText.slice(sent.length);
  // If a letter follows directly, the user has changed the last word of the message.
  if (fieldText.startsWith(sent) && !/^[\p{L}\p{N}]/u.test(rest)) return rest.trimStart();
  // Other text may come first if the drafts of two entries for the same client were joined.
  const start = `\n${fieldText}\n`.indexOf(`\n${sent}\n`);
  if (start < 0) return fieldText;
  return [fieldText.slice(0, Math.max(0, start - 1)), fieldText.slice(start + sent.length + 1)]
    .filter(Boolean)
    .join('\n');
}
