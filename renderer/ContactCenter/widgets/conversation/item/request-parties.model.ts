import type { CommunicationItem } from '@data/communications/communication-item.model';

/** What the history shows about the sender and the receiver of a call or message. */
export type PartyLine = {
  /** The user who called or wrote to the client. Not set if the client called or wrote. */
  sender?: string;
  /**
   * The position of the client's number among all numbers of this client, starting at 1. Only set
   * if there are several.
   */
  numberIndex?: number;
  /**
   * The label of the business number that the client used. Only set if there are several numbers.
   */
  businessNumber?: string;
  hasSeveralNumbers: boolean;
};

const unnamed = 'Business Number';

export function describeParties(request: CommunicationItem): PartyLine {
  const {
    direction,
    partyFrom,
    partyTo,
    clientNumbersCount = 0,
    businessNumbersCount = 0,
  } = request;
  const hasClientNumbers = clientNumbersCount > 1;
  const hasBusinessNumbers = businessNumbersCount > 1;
  const hasSeveralNumbers = hasClientNumbers || hasBusinessNumbers;
  if (direction === 'Inbound') {
    const hasLabel = hasBusinessNumbers && partyTo.label !== undefined;
    return {
      hasSeveralNumbers,
      numberIndex: hasClientNumbers ? partyFrom.numberIndex : undefined,
      businessNumber: hasLabel ? partyTo.label || unnamed : undefined,
    };
  }
  if (direction === 'Outbound') {
    const name = partyFrom.name === undefined ? undefined : partyFrom.name || unnamed;
    return {
      hasSeveralNumbers,
      sender: partyFrom.isMe ? 'me' : name,
      numberIndex: hasClientNumbers ? partyTo.numberIndex : undefined,
    };
  }
  return { hasSeveralNumbers };
}
