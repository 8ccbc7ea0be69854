import type { CommunicationItem } from '@data/communications/communication-item.model';

/** What an item shows about its sender and receiver. Obvious parts are left out. */
export type PartyLine = {
  /** The person in the company who called or wrote. */
  sender?: string;
  /** The position of the client's number. Only set if the client has several numbers. */
  numberIndex?: number;
  /** The business number that was called. Only set if there are several. */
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
