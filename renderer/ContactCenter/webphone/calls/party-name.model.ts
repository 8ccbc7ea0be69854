import { formatPhone } from '@core/utils/phone-utils.model';
import { getFullUserName } from '@data/users/user-rules.model';
import type { CallParty } from './webphone-call.model';

/** Returns an empty string if only the party's number is known. */
export const getPartyName = ({ displayName, user }: CallParty): string =>
  displayName || getFullUserName(user);

export const getPartyNameOrNumber = (party: CallParty): string =>
  getPartyName(party) || formatPhone(party.number);
