import { inject, Service } from '@angular/core';
import { filterDefined } from '@core/utils/stream-operators.model';
import { firstValueFrom } from 'rxjs';
import { isDeletedStatus, type MainStatus } from './main-status.model';
import type { StatusCatalog, StatusCatalogAnswer } from './main-statuses-api.service';
import { MainStatusesQuery } from './main-statuses.query';
import { MainStatusesService } from './main-statuses.service';

/** Loads the catalog for the status editor, and saves the user's changes. */
@Service()
export class MainStatusesController {
  private readonly mainStatusesQuery = inject(MainStatusesQuery);
  private readonly mainStatusesService = inject(MainStatusesService);

  /** Returns the current catalog without deleted statuses, once it has loaded. */
  async getCatalog(): Promise<StatusCatalog> {
    const updated = await firstValueFrom(
      this.mainStatusesQuery.selectLastUpdate().pipe(filterDefined()),
    );
    const filterBy = (status: MainStatus) => !isDeletedStatus(status);
    return { updated, statuses: [...this.mainStatusesQuery.getAll({ filterBy })] };
  }

  /**
   * Saves the user's changes. The first argument must be the catalog that the user opened, not the
   * current one. Otherwise, saving would undo changes that colleagues have made since then.
   */
  update({ statuses }: StatusCatalog, next: readonly MainStatus[]): Promise<StatusCatalogAnswer> {
    return this.mainStatusesService.update(statuses, next);
  }
}
