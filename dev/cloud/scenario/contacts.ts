import { digitsOf } from './journal.ts';

export type Contact = {
  id: string;
  firstName: string;
  lastName: string;
  comment: string | null;
  channels: Channel[];
  /** Created by the service for a number that isn't saved. */
  isAutomatic: boolean;
  externalContacts: ExternalContact[];
  createdAt: Date;
  /** A change of the last request counts too. */
  changedAt: Date;
  isDeleted: boolean;
  /** The import that the contact came with. */
  importTag: string | null;
};

export type Channel = { id: string; phone?: string; email?: string; labels: string[] };
export type ExternalContact = {
  system: 'HubSpot' | 'SalesForce' | 'Zoho';
  fullName: string;
  link: string;
  connectedAt: Date;
};

export const phonesOf = ({ channels }: Contact): string[] =>
  channels.flatMap(({ phone }) => (phone ? [phone] : []));

/** The company's contacts, deleted ones included, found by id or by number. */
export class ContactBook {
  private readonly contacts = new Map<string, Contact>();
  private readonly idsByPhone = new Map<string, string>();
  private lastId = 50_000;

  nextId(): string {
    this.lastId += 1;
    return String(this.lastId);
  }

  get(id: string): Contact | undefined {
    return this.contacts.get(id);
  }

  all(): Contact[] {
    return [...this.contacts.values()];
  }

  findByPhone(number: string): Contact | undefined {
    return this.contacts.get(this.idsByPhone.get(digitsOf(number)) ?? '');
  }

  /** Stores a new state of the contact and moves its numbers with it. */
  put(contact: Contact): void {
    const previous = this.contacts.get(contact.id);
    for (const phone of previous ? phonesOf(previous) : []) {
      if (this.findByPhone(phone)?.id === contact.id) this.idsByPhone.delete(digitsOf(phone));
    }
    this.contacts.set(contact.id, contact);
    if (contact.isDeleted) return;
    phonesOf(contact).forEach((phone) => this.idsByPhone.set(digitsOf(phone), contact.id));
  }
}
