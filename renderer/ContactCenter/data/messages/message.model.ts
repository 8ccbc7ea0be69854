import type { IsoText } from '@core/utils/iso-text.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';
import type { BusinessNumber } from '../business-numbers/business-number.model';
import {
  type CommunicationRequest,
  mapRequestAgent,
  type RequestAttachment,
} from '../communications/communication-request.model';
import type { Interaction, InteractionChannel } from '../interactions/interaction.model';
import { AttachmentType } from '../interactions/request.model';
import type { User } from '../users/user.model';

export type CommunicationMessageType = 'SMS' | 'MMS';

/** A message from the editor that hasn't been sent yet. */
export type CommunicationMessageInterface = {
  type: CommunicationMessageType;
  businessNumber: BusinessNumber;
  clientNumber: InteractionChannel;
  message?: string;
  /** The attached files. A message with files is sent as MMS. */
  files?: readonly { file: File }[];
};

/** The request body for sending a message. */
export type MessageModel = {
  from: string;
  to: string[];
  message?: string;
  attachments?: MessageFile[];
};
/** `data` is the content of the file, encoded as Base64. */
export type MessageFile = { data: string; name: string };

export type MessageSendResult = {
  /** The guid of the new request. */
  id: string;
  destinationPhoneNumbers: string[];
  sendTime: IsoText;
  attachments?: RequestAttachment[];
};

/** `restriction` is the time when the backend accepts messages again, or null if it is unknown. */
export type TooManyRequestsNotice = { restriction: Date | null };

export function mapToServiceMessageModel(
  { type, businessNumber, clientNumber, message }: CommunicationMessageInterface,
  files: MessageFile[],
): MessageModel {
  if (!clientNumber.phone) {
    throw new Error('MessageModel cannot be parsed from CommunicationMessageInterface');
  }
  return {
    from: businessNumber.number,
    to: [clientNumber.phone],
    message,
    ...(type === 'MMS' && { attachments: files }),
  };
}

/** Returns a copy of the client's `interaction` with the sent message as its last request. */
export function mapToInteraction(
  interaction: Interaction,
  { message }: CommunicationMessageInterface,
  { id, destinationPhoneNumbers, sendTime, attachments }: MessageSendResult,
): Interaction {
  const hasOnlyImages = attachments?.every(({ isImage }) => isImage);
  const fileType = hasOnlyImages ? AttachmentType.Image : AttachmentType.File;
  return {
    ...interaction,
    requestGuid: id,
    lastRequestType: 'Message',
    isVoicemail: false,
    lastRequestDirection: 'Outbound',
    lastRequestTime: new Date(sendTime),
    hasServiceTime: true,
    lastMessageText: message,
    lastMessageAttachmentType: attachments?.length ? fileType : undefined,
    lastMessageAttachmentCount: attachments?.length,
    lastMessageAttachmentName: attachments?.[0]?.fileName,
    lastInteractedNumber: destinationPhoneNumbers[0],
    isLastRequestRead: true,
    unanswered: false,
    accessedByCurrentUser: true,
  };
}

/** Converts the sent message to a `CommunicationRequest` for the history. */
export function mapToRequest(
  { type, businessNumber, message }: CommunicationMessageInterface,
  { id, destinationPhoneNumbers, sendTime, attachments }: MessageSendResult,
  { user, businessNumbersCount }: { user: User; businessNumbersCount: number },
): CommunicationRequest {
  return {
    requestGuid: id,
    type: 'message',
    origin: 'outbound',
    created: new Date(sendTime).toISOString(),
    agent: mapRequestAgent(user),
    client: {
      address: destinationPhoneNumbers[0],
      callerKind: 'default',
      type: 'phoneNumber',
    },
    businessNumber,
    businessNumbersCount,
    textModel: { text: message ?? '', availability: 'available' },
    attachments: type === 'MMS' ? attachments : undefined,
    availability: 'available',
    read: true,
    favorite: false,
    wfstate: { state: 'open' },
  };
}

/**
 * Returns the time from a "Retry-After" header, which contains either seconds or a date. Returns
 * null if the time is invalid or in the past.
 */
export function readRetryAfter(header: string | null, now: number): Date | null {
  const text = header?.trim() ?? '';
  const time = /^\d+$/.test(text) ? now + Number(text) * MS_IN_SECOND : Date.parse(text);
  return time > now ? new Date(time) : null;
}
