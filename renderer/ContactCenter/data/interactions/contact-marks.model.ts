/** What is saved separately: a field of a client, or a new client as a whole. */
export type ContactField = 'name' | 'comment' | 'email' | 'phones' | 'newClient';
/** A list holds the channel ids of the marked numbers. */
export type ContactMark = boolean | readonly string[];
/** The keys are the ids of the contacts. */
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
    const others = typeof current === 'object' ? current : [];
    mark = isMarked
      ? [...others, ...channelIds]
      : others.filter((channelId) => !channelIds.includes(channelId));
  }
  return { ...marks, [id]: { ...marks[id], [field]: mark } };
}
