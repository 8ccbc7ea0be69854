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

  /** Saves what differs from the present catalog; its deleted statuses stay out of it. */
  async update(next: readonly MainStatus[]): Promise<StatusCatalogAnswer> {
    const current = await firstValueFrom(this.mainStatusesQuery.selectStatuses());
    return this.mainStatusesService.update(current, next);
  }
}
