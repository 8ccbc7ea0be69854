import { digitsOf } from './journal.ts';

export type Contact = {
  id: string;
  firstName: string;
  lastName: string;
  comment: string | null;
  channels: Channel[];
  /** Whether the service created the contact for a number that nobody has saved. */
  isAutomatic: boolean;
  externalContacts: ExternalContact[];
  createdAt: Date;
  /** The time of the last edit, call or message. */
  changedAt: Date;
  isDeleted: boolean;
  /** Identifies the import that added the contact, so that the import can be undone. */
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

/** Stores the company's contacts, including deleted ones, and finds them by id or number. */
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

  /** Stores a new or changed contact, and updates the index of phone numbers. */
  put(contact: Contact): void {
    const previousContact = this.contacts.get(contact.id);
    const previousPhones = previousContact ? phonesOf(previousContact) : [];
    for (const phone of previousPhones) {
      const isStillOwner = this.findByPhone(phone)?.id === contact.id;
      if (isStillOwner) this.idsByPhone.delete(digitsOf(phone));
    }
    this.contacts.set(contact.id, contact);
    if (contact.isDeleted) return;
    phonesOf(contact).forEach((phone) => this.idsByPhone.set(digitsOf(phone), contact.id));
  }
}
