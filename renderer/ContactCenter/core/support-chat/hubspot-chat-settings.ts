import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { StorageService } from '@core/platform/storage.service';
import { HubspotChatApiService } from './hubspot-chat-api.service';
import {
  type HubspotChatIdentification,
  readChatIdentification,
  type StoredChatIdentification,
} from './hubspot-chat.model';

export const HUBSPOT_CHAT_SETTINGS_KEY = 'hubspot_chat_identification_settings';

/** Loads the token that identifies the user in the chat, and stores it for the browser session. */
@Service()
export class HubspotChatSettings {
  private readonly hubspotChatApiService = inject(HubspotChatApiService);
  private readonly storageService = inject(StorageService);

  /** Returns null if the user can't be identified. */
  async getSettings(): Promise<HubspotChatIdentification | null> {
    const storedIdentification = readChatIdentification(this.getFromStorage(), Date.now());
    if (storedIdentification) return storedIdentification;
    try {
      const identification = await this.hubspotChatApiService.getHubspotChatSettings();
      const storedAt = Date.now();
      const entry: StoredChatIdentification = { exp: storedAt, data: identification };
      this.storageService.setItem(HUBSPOT_CHAT_SETTINGS_KEY, entry, 'session');
      return identification;
    } catch (error) {
      // The user can still chat as an anonymous visitor.
      console.error('[HubspotChatSettings.getSettings]:', toLoggedError(error));
      return null;
    }
  }

  getFromStorage(): Partial<StoredChatIdentification> | null {
    return this.storageService.getItem(HUBSPOT_CHAT_SETTINGS_KEY, 'session');
  }

  removeFromStorage(): void {
    this.storageService.deleteItem(HUBSPOT_CHAT_SETTINGS_KEY, 'session');
  }
}
