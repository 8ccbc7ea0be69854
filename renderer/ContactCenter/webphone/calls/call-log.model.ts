import type { CallInfoMessage } from './call-message.model';
import type { WebphoneCall } from './webphone-call.model';

/** What a log may say of a call; the whole of it leads to the line's password. */
export const toLoggedCall = ({ callid, guid, direction }: WebphoneCall): string =>
  `${callid} ${guid ?? 'without guid'} ${direction}`;

/** Why, where the platform says it. */
export const toLoggedReason = ({ cfreport, cevent, cstate }: CallInfoMessage): string =>
  cfreport?.reason ?? cevent?.reason ?? cstate?.state_change_reason_name ?? '';
