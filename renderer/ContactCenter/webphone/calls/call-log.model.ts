import type { CallInfoMessage } from './call-message.model';
import type { WebphoneCall } from './webphone-call.model';

/**
 * Describes a call for the log. Never log the call object itself, because it can contain the SIP
 * session, through which the password is accessible.
 */
export const toLoggedCall = ({ callid, guid, direction }: WebphoneCall): string =>
  `${callid} ${guid ?? 'without guid'} ${direction}`;

/** Returns the platform's reason for the message, or an empty string. */
export const toLoggedReason = ({ cfreport, cevent, cstate }: CallInfoMessage): string =>
  cfreport?.reason ?? cevent?.reason ?? cstate?.state_change_reason_name ?? '';
