import { inject, Service } from '@angular/core';
import { normalizePhone } from '@core/utils/phone-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { CampaignsStore } from './campaigns.store';

/** Stores a client's notes from the campaign's record list for the duration of the call. */
@Service()
export class CampaignNotesService {
  private readonly campaignsStore = inject(CampaignsStore);

  saveNotes(phones: string | readonly string[], value: string, date: IsoText): void {
    const phoneList = typeof phones === 'string' ? [phones] : phones;
    const note = { value, date };
    const newNotes = Object.fromEntries(phoneList.map((phone) => [toNotesKey(phone), note]));
    this.campaignsStore.update(({ notes }) => ({ notes: { ...notes, ...newNotes } }));
  }

  resetNotes(phones: readonly string[]): void {
    const removedKeys = phones.map(toNotesKey);
    this.campaignsStore.update(({ notes }) => {
      const remainingNotes = Object.entries(notes).filter(([key]) => !removedKeys.includes(key));
      return { notes: Object.fromEntries(remainingNotes) };
    });
  }
}

/** Returns the same key for all formats of a phone number. */
export function toNotesKey(phone: string): string {
  return normalizePhone(phone, { omitPlus: true });
}
