import { isValidPhone, resolveContactNumberIndex } from '@core/utils/phone-utils.model';
import type { Interaction } from '@data/interactions/interaction.model';
import type { User } from '@data/users/user.model';
import type { SupervisorRole, WebphoneCall } from '../../calls/webphone-call.model';
import type { ContactScreenGroup, ContactScreenNumber } from '../item-state/contact-screen.model';

/** What the list draws: rows, and lines or titles between the groups. */
export type ContactScreenEntry =
  ContactScreenNumber | ({ type: 'divider' } & Omit<ContactScreenGroup, 'numbers'>);

export function toEntries(groups: readonly ContactScreenGroup[]): readonly ContactScreenEntry[] {
  const [first, ...others] = groups;
  if (!first) return [];
  if (!others.length) return first.numbers; // the long lists have one group
  const entries = others.flatMap(({ numbers, ...data }): ContactScreenEntry[] => [
    { type: 'divider', ...data },
    ...numbers,
  ]);
  return [...first.numbers, ...entries];
}

/** In px, as in the style sheet. */
export function getEntryHeight(entry: ContactScreenEntry): number {
  if (entry.type !== 'divider') return 64;
  return entry.title ? 32 : 17;
}

/** Tells the entries of a list apart. Two clients may have the same number. */
export function getEntryKey(entry: ContactScreenEntry): string {
  if (entry.type === 'user') return entry.guid;
  if (entry.type === 'contact') return entry.interactionId ?? entry.number;
  return entry.title ?? ''; // there is one line at most
}

/** Colleagues whom the user may call. */
export const isColleague = ({ is_me, is_deleted }: User): boolean => !is_me && !is_deleted;

export const hasExtensionWith =
  (text: string) =>
  (user: User): boolean =>
    isColleague(user) && !!user.extension?.includes(text);

/** The saved clients with a number that holds the text, anywhere in it. */
export function findClients(
  interactions: readonly Interaction[],
  text: string,
): ContactScreenNumber[] {
  // One that was stored without its country prefix is found by the whole number.
  const isWholeNumber = isValidPhone(text, { onlyFullNumber: true });
  const rows: ContactScreenNumber[] = [];
  for (const { id, channels, isAutomatic, isInternal } of interactions) {
    if (isAutomatic || isInternal || !channels) continue;
    let channel = channels.find(({ phone }) => phone?.includes(text));
    if (!channel && isWholeNumber) {
      channel = channels[(resolveContactNumberIndex(channels, text) ?? 0) - 1];
    }
    if (channel?.phone) rows.push({ type: 'contact', number: channel.phone, interactionId: id });
  }
  return rows;
}

/** Who is on a conference, and who supervises it. */
export function groupMembers(
  { parties, supervision }: WebphoneCall,
  currentUserGuid: string,
): ContactScreenGroup[] {
  const members = parties.filter(({ role }) => !role);
  const modern = (guid: string): ContactScreenNumber => ({
    type: 'user',
    guid,
    styleType: 'modern',
  });
  const listSupervisors = (role: SupervisorRole) =>
    (supervision.parties[role] ?? []).map(({ user }) => modern(user.userGuid));
  const groups: ContactScreenGroup[] = [
    {
      numbers: members
        .filter(({ user }) => !user)
        .map(({ displayName: name, number }) => ({ type: 'contact', name, number })),
    },
    {
      numbers: [
        ...members.flatMap(({ user }) => (user ? modern(user.userGuid) : [])),
        modern(currentUserGuid),
      ],
    },
    { title: 'Barge mode', iconRole: 'BargeIn', numbers: listSupervisors('BargeIn') },
    { title: 'Coach mode', iconRole: 'Whisper', numbers: listSupervisors('Whisper') },
  ];
  return groups.filter(({ numbers }) => numbers.length > 0);
}
