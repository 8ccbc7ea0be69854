/** The parts of a client that are saved separately. "newClient" is for adding a new client. */
export type ContactField = 'name' | 'comment' | 'email' | 'phones' | 'newClient';
/**
 * Marks a part of a client that is being saved or couldn't be saved. For phone numbers, lists the
 * channel ids of the marked numbers.
 */
export type ContactMark = boolean | readonly string[];
/** The marked parts of each client, by contact id. */
export type ContactMarks = Readonly<Record<string, Partial<Record<ContactField, ContactMark>>>>;

/**
 * Returns whether a part of a client is marked. To check a single phone number, pass `channelId`.
 */
export function hasContactMark(
  marks: ContactMarks,
  contactId: string,
  field: ContactField,
  channelId = '',
): boolean {
  const mark = marks[contactId]?.[field];
  const hasMarkedChannels = typeof mark === 'object';
  return hasMarkedChannels ? mark.includes(channelId) : !!mark;
}

/** Marks or unmarks a part of a client. To change single phone numbers, pass their `channelIds`. */
export function changeContactMark(
  marks: ContactMarks,
  contactId: string,
  field: ContactField,
  isMarked: boolean,
  channelIds?: readonly string[],
): ContactMarks {
  const contactMarks = marks[contactId];
  const mark = channelIds
    ? changeMarkedChannels(contactMarks?.[field], channelIds, isMarked)
    : isMarked;
  return { ...marks, [contactId]: { ...contactMarks, [field]: mark } };
}

function changeMarkedChannels(
  previousMark: ContactMark | undefined,
  channelIds: readonly string[],
  isMarked: boolean,
): readonly string[] {
  const markedIds = typeof previousMark === 'object' ? previousMark : [];
  if (isMarked) return [...markedIds, ...channelIds];
  return markedIds.filter((markedId) => !channelIds.includes(markedId));
}
