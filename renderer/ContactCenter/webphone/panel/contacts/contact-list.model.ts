import { isValidPhone, resolveContactNumberIndex } from '@core/utils/phone-utils.model';
import type { Interaction, InteractionChannel } from '@data/interactions/interaction.model';
import type { User } from '@data/users/user.model';
import type { SupervisorRole, WebphoneCall } from '../../calls/webphone-call.model';
import type { ContactScreenGroup, ContactScreenNumber } from '../item-state/contact-screen.model';

/** An entry in the contact list: either a person, or a divider between two groups. */
export type ContactScreenEntry =
  ContactScreenNumber | ({ type: 'divider' } & Omit<ContactScreenGroup, 'numbers'>);

export function toEntries(groups: readonly ContactScreenGroup[]): readonly ContactScreenEntry[] {
  const [firstGroup, ...otherGroups] = groups;
  if (!firstGroup) return [];
  if (!otherGroups.length) return firstGroup.numbers; // Avoids copying a long list
  const otherEntries = otherGroups.flatMap(({ numbers, ...divider }): ContactScreenEntry[] => [
    { type: 'divider', ...divider },
    ...numbers,
  ]);
  return [...firstGroup.numbers, ...otherEntries];
}

/** Returns the height in px. It must match the style sheet. */
export function getEntryHeight(entry: ContactScreenEntry): number {
  if (entry.type !== 'divider') return 64;
  return entry.title ? 32 : 17;
}

/**
 * Returns a unique key for the entry. The phone number isn't enough, because two clients can share
 * it.
 */
export function getEntryKey(entry: ContactScreenEntry): string {
  if (entry.type === 'user') return entry.guid;
  if (entry.type === 'contact') return entry.interactionId ?? entry.number;
  return entry.title ?? ''; // Unique, because only one divider has no title
}

export const isColleague = ({ is_me, is_deleted }: User): boolean => !is_me && !is_deleted;

export const hasExtensionWith =
  (text: string) =>
  (user: User): boolean =>
    isColleague(user) && !!user.extension?.includes(text);

/** Returns the saved clients who have a phone number that contains the text. */
export function findClients(
  interactions: readonly Interaction[],
  text: string,
): ContactScreenNumber[] {
  // A complete number also finds clients whose number was stored without its country prefix.
  const isWholeNumber = isValidPhone(text, { onlyFullNumber: true });
  const rows: ContactScreenNumber[] = [];
  for (const { id, channels, isAutomatic, isInternal } of interactions) {
    if (isAutomatic || isInternal || !channels) continue;
    let channel = channels.find(({ phone }) => phone?.includes(text));
    if (!channel && isWholeNumber) channel = findChannelByNumber(channels, text);
    if (channel?.phone) rows.push({ type: 'contact', number: channel.phone, interactionId: id });
  }
  return rows;
}

function findChannelByNumber(
  channels: readonly InteractionChannel[],
  phoneNumber: string,
): InteractionChannel | undefined {
  const position = resolveContactNumberIndex(channels, phoneNumber); // Counts from 1
  return position ? channels[position - 1] : undefined;
}

/** Groups the people in a conference into clients, colleagues and supervisors. */
export function groupMembers(
  { parties, supervision }: WebphoneCall,
  currentUserGuid: string,
): ContactScreenGroup[] {
  const clients: ContactScreenNumber[] = [];
  const colleagues: ContactScreenNumber[] = [];
  for (const { role, user, displayName: name, number } of parties) {
    const isSupervisor = !!role;
    if (isSupervisor) continue;
    if (user) colleagues.push(toUserRow(user.userGuid));
    else clients.push({ type: 'contact', name, number });
  }
  const listSupervisors = (role: SupervisorRole) =>
    (supervision.parties[role] ?? []).map(({ user }) => toUserRow(user.userGuid));
  const groups: ContactScreenGroup[] = [
    { numbers: clients },
    { numbers: [...colleagues, toUserRow(currentUserGuid)] },
    { title: 'Barge mode', iconRole: 'BargeIn', numbers: listSupervisors('BargeIn') },
    { title: 'Coach mode', iconRole: 'Whisper', numbers: listSupervisors('Whisper') },
  ];
  return groups.filter(({ numbers }) => numbers.length > 0);
}

const toUserRow = (guid: string): ContactScreenNumber => ({
  type: 'user',
  guid,
  styleType: 'modern',
});
