import {
  ALLOWED_UPLOAD_FILES_COUNT,
  ALLOWED_UPLOAD_SIZE_IN_BYTES,
} from '@core/limits/message-limits.model';
import { hasInternationalLength } from '@core/utils/phone-utils.model';

type SizedFile = { sizeBytes: number };

/** The state of the message editor that determines whether the message can be sent. */
export type MessageState = {
  text: string;
  symbolsLeft: number;
  files: readonly SizedFile[];
  phone: string | undefined;
  /** Whether the user typed the number instead of choosing a client. */
  isPhoneTyped: boolean;
  /** Whether the carriers have registered one of the account's numbers for messages. */
  isMessagingEnabled: boolean;
  businessNumber: { isMmsEnabled: boolean } | null | undefined;
};

export const getTotalSize = (files: readonly SizedFile[]): number =>
  files.reduce((total, { sizeBytes }) => total + sizeBytes, 0);

export const hasAttachmentsError = (files: readonly SizedFile[]): boolean =>
  files.length > ALLOWED_UPLOAD_FILES_COUNT || getTotalSize(files) > ALLOWED_UPLOAD_SIZE_IN_BYTES;

export function isReadyToSend(state: MessageState): boolean {
  const { text, files, phone, businessNumber } = state;
  const isTextTooLong = state.symbolsLeft < 0;
  if (!state.isMessagingEnabled || !businessNumber || !phone || isTextTooLong) return false;
  const isPhoneIncomplete = state.isPhoneTyped && !hasInternationalLength(phone);
  if (isPhoneIncomplete) return false;
  if (files.length === 0) return !!text.trim();
  return businessNumber.isMmsEnabled && !hasAttachmentsError(files);
}
