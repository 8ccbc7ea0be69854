import { normalizePhone } from '@core/utils/phone-utils.model';
import type {
  CommunicationAttachment,
  CommunicationItem,
} from '@data/communications/communication-item.model';
import { AttachmentType } from '@data/interactions/request.model';
import type { CallRecordData } from '@widgets/recordings/record-player.model';

const isImage = ({ type }: CommunicationAttachment): boolean => type === AttachmentType.Image;

/** Returns all images of a message, including expired images. */
export const getImages = ({ attachments }: CommunicationItem): CommunicationAttachment[] =>
  attachments.filter(isImage);

export const getOpenImages = (request: CommunicationItem): CommunicationAttachment[] =>
  getImages(request).filter(({ isExpired }) => !isExpired);

export const getFiles = ({ attachments }: CommunicationItem): CommunicationAttachment[] =>
  attachments.filter((attachment) => !isImage(attachment) && !attachment.isExpired);

/** Returns the text of each speech bubble, or null if the user may not read it. */
export function getTexts(request: CommunicationItem): (string | null)[] {
  const { messageText: texts = [], attachments, availability } = request;
  const unreadableText = null;
  if (texts.length > 0) {
    const mayReadText = availability === 'available';
    return texts.map((text) => (mayReadText ? text : unreadableText));
  }
  const isContentMissing = attachments.length === 0;
  return isContentMissing ? [unreadableText] : [];
}

export function getCallRecordData(request: CommunicationItem): CallRecordData | undefined {
  const { callRecord, direction, partyFrom, partyTo, requestGuid, time } = request;
  if (!callRecord) return undefined;
  const otherParty = direction === 'Inbound' ? partyFrom : partyTo;
  const callData = {
    requestGuid,
    name: otherParty.name,
    phone: otherParty.number ?? '',
    date: time,
  };
  if ('voicemailDeleted' in callRecord) {
    return { ...callData, url: '', duration: 0, isVoicemail: true, deleted: true };
  }
  const { url, durationSeconds: duration, voicemail: isVoicemail, transcription } = callRecord;
  return { ...callData, url, duration, isVoicemail, transcription };
}

/**
 * Returns the file name for downloading all images of a message. The file is named after the
 * client. If the client has no name, it is named after the user, or else after a phone number.
 */
export function getArchiveName({ direction, partyFrom, partyTo }: CommunicationItem): string {
  const parties = direction === 'Inbound' ? [partyFrom, partyTo] : [partyTo, partyFrom];
  const find = (key: 'name' | 'number') => parties.map((party) => party[key]).find(Boolean) ?? '';
  return `${find('name').replace(/\s/g, '_') || normalizePhone(find('number'))}.zip`;
}
