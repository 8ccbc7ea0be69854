/*
 * Saves the user's ringtone on the server. Other code injects the abstract class, so a provider
 * must map it to the HTTP class, which isn't provided automatically.
 */
import { Service } from '@angular/core';
import { HttpHeaders } from '@angular/common/http';
import { authorized, RestApiService } from '@core/http/rest-api.service';

export abstract class WebphoneRingApiService {
  abstract setRing(file: string): Promise<void>;
}

@Service({ autoProvided: false })
export class HttpWebphoneRingApiService extends RestApiService implements WebphoneRingApiService {
  protected readonly serviceLogName = 'WebphoneRingApiService';

  async setRing(file: string): Promise<void> {
    const headers = new HttpHeaders({ 'Content-Type': 'application/json' });
    // The request has no body. The file name travels in the `ringname` query parameter.
    await this.sendTo('setRing', ['setUserRingtone'], (url) =>
      this.$http.put(url, null, { ...authorized, headers, params: { ringname: file } }),
    );
  }
}
