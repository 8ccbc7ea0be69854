import { inject, Service } from '@angular/core';
import { normalizePhone } from '@core/utils/phone-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { CampaignsStore } from './campaigns.store';

/** Stores a client's notes from the campaign's record list for the duration of the call. */
@Service()
export class CampaignNotesService {
  private readonly campaignsStore = inject(CampaignsStore);

  saveNotes(phones: string | readonly string[], value: string, date: IsoText): void {
    const entries = [phones].flat().map((phone) => [toNotesKey(phone), { value, date }]);
    this.campaignsStore.update(({ notes }) => ({
      notes: { ...notes, ...Object.fromEntries(entries) },
    }));
  }

  resetNotes(phones: readonly string[]): void {
    const keys = phones.map(toNotesKey);
    this.campaignsStore.update(({ notes }) => ({
      notes: Object.fromEntries(Object.entries(notes).filter(([key]) => !keys.includes(key))),
    }));
  }
}

/** Returns the same key for all formats of a phone number. */
export function toNotesKey(phone: string): string {
  return normalizePhone(phone, { omitPlus: true });
}
