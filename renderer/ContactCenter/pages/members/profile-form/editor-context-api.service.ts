/*
 * Fetches the reserved extensions with a GET request through the `send` method inherited from
 * `RestApiService`, and leaves keeping the answer to its caller.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';

/** `reserved` lists the extensions that no member may have. */
export type OccupiedExtensionsAnswer = { reserved: string[] };

@Service()
export class EditorContextApiService extends RestApiService {
  protected readonly serviceLogName = 'EditorContextApiService';

  loadOccupiedExtensions(): Promise<OccupiedExtensionsAnswer> {
    return this.send('loadOccupiedExtensions', 'GET', ['getOccupiedExtensions']);
  }
}
