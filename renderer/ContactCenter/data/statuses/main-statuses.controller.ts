import { inject, Service } from '@angular/core';
import { filterDefined } from '@core/utils/stream-operators.model';
import { firstValueFrom } from 'rxjs';
import { isDeletedStatus, type MainStatus } from './main-status.model';
import type { StatusCatalog, StatusCatalogAnswer } from './main-statuses-api.service';
import { MainStatusesQuery } from './main-statuses.query';
import { MainStatusesService } from './main-statuses.service';

/** For whoever edits the catalog: reads it, and saves what was made from it. */
@Service()
export class MainStatusesController {
  private readonly mainStatusesQuery = inject(MainStatusesQuery);
  private readonly mainStatusesService = inject(MainStatusesService);

  /** Returns the present catalog without its deleted statuses, once it has loaded. */
  async getCatalog(): Promise<StatusCatalog> {
    const updated = await firstValueFrom(
      this.mainStatusesQuery.selectLastUpdate().pipe(filterDefined()),
    );
    const filterBy = (status: MainStatus) => !isDeletedStatus(status);
    return { updated, statuses: [...this.mainStatusesQuery.getAll({ filterBy })] };
  }

  /**
   * Saves the differences to the catalog that the new one was made from. With the present one it
   * would undo what others have saved since.
   */
  update({ statuses }: StatusCatalog, next: readonly MainStatus[]): Promise<StatusCatalogAnswer> {
    return this.mainStatusesService.update(statuses, next);
  }
}
