import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { MainStatus } from './main-status.model';
import type { StatusCatalogAnswer } from './main-statuses-api.service';
import { MainStatusesQuery } from './main-statuses.query';
import { MainStatusesService } from './main-statuses.service';

@Service()
export class MainStatusesController {
  private readonly mainStatusesQuery = inject(MainStatusesQuery);
  private readonly mainStatusesService = inject(MainStatusesService);

  /** Saves the differences to the present catalog, apart from its deleted statuses. */
  async update(next: readonly MainStatus[]): Promise<StatusCatalogAnswer> {
    const current = await firstValueFrom(this.mainStatusesQuery.selectStatuses());
    return this.mainStatusesService.update(current, next);
  }
}
