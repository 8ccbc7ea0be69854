/*
 * Reads and changes the do-not-call check over HTTP. The abstract class is the contract and
 * injection token; the HTTP class isn't provided automatically, so it must be registered for that
 * token. Both requests return settings that the caller can put into the store.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import { FdncRateLimitError, type FdncSettings } from './fdnc-settings.model';

export abstract class FdncSettingsApiService {
  abstract loadSettings(): Promise<FdncSettings>;
  /** Throws an `FdncRateLimitError` if it is too soon after the last change. */
  abstract updateSettings(isEnabled: boolean): Promise<FdncSettings>;
}

@Service({ autoProvided: false })
export class HttpFdncSettingsApiService extends RestApiService implements FdncSettingsApiService {
  protected readonly serviceLogName = 'FdncSettingsApiService';

  loadSettings(): Promise<FdncSettings> {
    return this.send('loadSettings', 'GET', ['instanceSettingsBaseUrl', 'fdnc-check']);
  }

  async updateSettings(isEnabled: boolean): Promise<FdncSettings> {
    try {
      return await this.send(
        'updateSettings',
        'PUT',
        ['instanceSettingsBaseUrl', 'fdnc-check', 'enabled'],
        { body: isEnabled },
      );
    } catch (error) {
      // Only a 429 becomes the special error. Other failures, such as a 504, are rethrown
      // unchanged, so callers can still examine them.
      const isTooSoon = error instanceof HttpErrorResponse && error.status === 429;
      throw isTooSoon ? new FdncRateLimitError() : error;
    }
  }
}
