/*
 * Reads and changes the tenant's status catalog over HTTP. Both requests use the same address and
 * convert the backend's records to `MainStatus` before returning, so callers don't see the wire
 * format. Changes are sent as a diff, but the answer is a whole catalog.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import type { OperationStatusCode } from '@core/utils/operation-status.model';
import type { MainStatus } from './main-status.model';
import { decodeRestStatus, type RestCatalog } from './status-records.model';

export type StatusCatalog = { updated: string; statuses: MainStatus[] };
/** `delete` contains the ids of the deleted statuses. */
export type StatusCatalogDiff = { add: MainStatus[]; replace: MainStatus[]; delete: string[] };
export type StatusCatalogAnswer = StatusCatalog & { operationStatus: CatalogOperationStatus };
/**
 * "cantFindNextStatusToTransferError" means that the catalog was saved, but some users still have a
 * status that is now hidden, because the backend found no other status for them.
 */
type CatalogOperationStatus = OperationStatusCode | 'cantFindNextStatusToTransferError';

export abstract class MainStatusesApiService {
  /**
   * The result includes deleted statuses, so callers have to filter them out where they aren't
   * wanted.
   */
  abstract getAll(): Promise<StatusCatalog>;
  abstract update(diff: StatusCatalogDiff): Promise<StatusCatalogAnswer>;
}

const decodeCatalog = ({ updated, statuses }: RestCatalog): StatusCatalog => ({
  updated,
  statuses: statuses.map(decodeRestStatus),
});

/**
 * Isn't provided automatically, so a provider has to bind `MainStatusesApiService` to this class
 * or another implementation.
 */
@Service({ autoProvided: false })
export class HttpMainStatusesApiService extends RestApiService implements MainStatusesApiService {
  protected readonly serviceLogName = 'MainStatusesApiService';

  async getAll(): Promise<StatusCatalog> {
    const params = { withDeleted: true };
    return decodeCatalog(
      await this.send('getAll', 'GET', ['userStatusesUrl', 'StatusesConfig'], { params }),
    );
  }

  async update(diff: StatusCatalogDiff): Promise<StatusCatalogAnswer> {
    // Here the catalog is nested in `statuses.result`, while `getAll` receives it at the top
    // level.
    const { operationStatus, statuses } = await this.send<{
      operationStatus: CatalogOperationStatus;
      statuses: { result: RestCatalog };
    }>('update', 'PUT', ['userStatusesUrl', 'StatusesConfig'], { body: diff });
    // A refusal by the backend can also arrive as a normal answer, so callers must check
    // `operationStatus`.
    return { operationStatus, ...decodeCatalog(statuses.result) };
  }
}
