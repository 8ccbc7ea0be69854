import type { CallInfoMessage } from './call-message.model';
import type { WebphoneCall } from './webphone-call.model';

/** Describes a call for the log. Never log the whole record, because it leads to the SIP password. */
export const toLoggedCall = ({ callid, guid, direction }: WebphoneCall): string =>
  `${callid} ${guid ?? 'without guid'} ${direction}`;

/** Returns the platform's reason for the message, or an empty string. */
export const toLoggedReason = ({ cfreport, cevent, cstate }: CallInfoMessage): string =>
  cfreport?.reason ?? cevent?.reason ?? cstate?.state_change_reason_name ?? '';
