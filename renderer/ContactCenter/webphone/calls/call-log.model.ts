import type { CallInfoMessage } from './call-message.model';
import type { WebphoneCall } from './webphone-call.model';

/**
 * Describes a call for the log. Never log the whole record, because the SIP password
 * can be reached through it.
 */
export const toLoggedCall = ({ callid, guid, direction }: WebphoneCall): string =>
  `${callid} ${guid ?? 'without guid'} ${direction}`;

/** Returns the platform's reason for the message, or an empty text. */
export const toLoggedReason = ({ cfreport, cevent, cstate }: CallInfoMessage): string =>
  cfreport?.reason ?? cevent?.reason ?? cstate?.state_change_reason_name ?? '';
