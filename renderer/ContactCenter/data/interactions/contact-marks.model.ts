/** The parts of a client that are saved separately. "newClient" is for adding a new client. */
export type ContactField = 'name' | 'comment' | 'email' | 'phones' | 'newClient';
/**
 * Whether a client's field is marked as being saved or as failed. For phone numbers, the channel
 * ids of the marked numbers.
 */
export type ContactMark = boolean | readonly string[];
/** The marked fields of each client, by contact id. */
export type ContactMarks = Readonly<Record<string, Partial<Record<ContactField, ContactMark>>>>;

export function hasContactMark(
  marks: ContactMarks,
  id: string,
  field: ContactField,
  channelId = '',
): boolean {
  const mark = marks[id]?.[field];
  return typeof mark === 'object' ? mark.includes(channelId) : !!mark;
}

export function changeContactMark(
  marks: ContactMarks,
  id: string,
  field: ContactField,
  isMarked: boolean,
  channelIds?: readonly string[],
): ContactMarks {
  const current = marks[id]?.[field];
  let mark: ContactMark = isMarked;
  if (channelIds) {
    const markedIds = typeof current === 'object' ? current : [];
    mark = isMarked
      ? [...markedIds, ...channelIds]
      : markedIds.filter((channelId) => !channelIds.includes(channelId));
  }
  return { ...marks, [id]: { ...marks[id], [field]: mark } };
}
