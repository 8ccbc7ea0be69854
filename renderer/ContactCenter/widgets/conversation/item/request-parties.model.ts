import type { CommunicationItem } from '@data/communications/communication-item.model';

/** What the thread shows about the sender and the receiver of a call or message. */
export type PartyLine = {
  /** The user who called or wrote to the client. Not set if the client called or wrote. */
  sender?: string;
  /**
   * Which of the client's numbers was used, starting at 1. Only set if the client has several
   * numbers.
   */
  numberIndex?: number;
  /**
   * The label of the business number that the client used. Only set if the account has several
   * numbers.
   */
  businessNumber?: string;
  hasSeveralNumbers: boolean;
};

/** Returns the name, or a default text if it is empty. Undefined stays undefined. */
const toShownName = (name: string | undefined): string | undefined =>
  name === undefined ? undefined : name || 'Business Number';

export function describeParties(request: CommunicationItem): PartyLine {
  const {
    direction,
    partyFrom,
    partyTo,
    clientNumbersCount = 0,
    businessNumbersCount = 0,
  } = request;
  const hasSeveralClientNumbers = clientNumbersCount > 1;
  const hasSeveralBusinessNumbers = businessNumbersCount > 1;
  const hasSeveralNumbers = hasSeveralClientNumbers || hasSeveralBusinessNumbers;
  if (direction === 'Inbound') {
    return {
      hasSeveralNumbers,
      numberIndex: hasSeveralClientNumbers ? partyFrom.numberIndex : undefined,
      businessNumber: hasSeveralBusinessNumbers ? toShownName(partyTo.label) : undefined,
    };
  }
  if (direction === 'Outbound') {
    return {
      hasSeveralNumbers,
      sender: partyFrom.isMe ? 'me' : toShownName(partyFrom.name),
      numberIndex: hasSeveralClientNumbers ? partyTo.numberIndex : undefined,
    };
  }
  return { hasSeveralNumbers };
}
