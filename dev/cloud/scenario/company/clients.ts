/*
 * Fills the contact book with random clients. Names, comments and optional channels are drawn from
 * the dice, while phone numbers are calculated from the client's index, so they can't collide.
 * Other code can use the same calculation to get numbers that no client has.
 */
import { type Channel, type Contact, type ContactBook } from '../contacts.ts';
import { type Dice } from './dice.ts';
import { firstNames, lastNames } from './names.ts';
import { contactComments } from './phrases.ts';

const DAY_IN_MS = 24 * 3600_000;

/**
 * Adding or removing a code changes nearly all numbers, because clientNumber divides by the length
 * of this list.
 */
export const areaCodes =
  `512 737 210 214 469 972 713 281 832 817 682 361 254 830 903 806 940 979 409 325 505 405 318
  480`.split(/\s+/);

/** Returns a different phone number for each index. */
export const clientNumber = (index: number): string => {
  const areaCode = areaCodes[index % areaCodes.length];
  const line = 1000 + Math.floor(index / areaCodes.length);
  return `+1${areaCode}555${String(line).padStart(4, '0')}`;
};

/**
 * Reserves two number indexes per client, even if the second isn't used: client 3 has 6 and 7. The
 * first phone is always present.
 */
function createChannels(id: string, index: number, name: string, dice: Dice): Channel[] {
  const phone = { id: `${id}-1`, phone: clientNumber(index * 2), labels: [] };
  const second = { id: `${id}-2`, phone: clientNumber(index * 2 + 1), labels: [] };
  const email = { id: `${id}-3`, email: `${name}@mail.example`, labels: [] };
  return [phone, ...(dice.chance(0.2) ? [second] : []), ...(dice.chance(0.55) ? [email] : [])];
}

function createClient(id: string, index: number, dice: Dice, now: Date): Contact {
  const firstName = dice.pick(firstNames);
  const lastName = dice.pick(lastNames);
  const createdAt = new Date(now.getTime() - dice.whole(5, 900) * DAY_IN_MS);
  const isInCrm = dice.chance(0.06);
  // A client without a last name still has it in the email address and the CRM entry.
  return {
    id,
    firstName,
    lastName: dice.chance(0.04) ? '' : lastName,
    comment: dice.chance(0.12) ? dice.pick(contactComments) : null,
    channels: createChannels(id, index, `${firstName}.${lastName}`.toLowerCase(), dice),
    isAutomatic: false,
    externalContacts: isInCrm
      ? [
          {
            system: 'HubSpot',
            fullName: `${firstName} ${lastName}`,
            link: `https://app.hubspot.com/contacts/${id}`,
            connectedAt: createdAt,
          },
        ]
      : [],
    createdAt,
    changedAt: createdAt,
    isDeleted: false,
    importTag: null,
  };
}

export function addClients(contacts: ContactBook, count: number, dice: Dice, now: Date): void {
  for (let index = 0; index < count; index++) {
    contacts.put(createClient(contacts.nextId(), index, dice, now));
  }
}
