import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import type { Disposition } from './disposition.model';
import { DispositionsApiService } from './dispositions-api.service';
import { DispositionsStore } from './dispositions.store';

/** Changes the dispositions of the tenant. The store shows whether a change has failed. */
@Service()
export class DispositionsService {
  private readonly dispositionsApiService = inject(DispositionsApiService);
  private readonly dispositionsStore = inject(DispositionsStore);

  async create(name: string): Promise<void> {
    this.dispositionsStore.update({ loading: true, error: false });
    await this.change('Create', async () => {
      const id = await this.dispositionsApiService.create(name);
      this.dispositionsStore.add({ id, name: name.trim(), type: 'Agent' });
    });
    this.dispositionsStore.setLoading(false);
  }

  async replace(disposition: Disposition): Promise<void> {
    this.dispositionsStore.setError(false);
    await this.change('Replace', async () => {
      await this.dispositionsApiService.replace(disposition);
      const name = disposition.name.trim();
      this.dispositionsStore.update(disposition.id, { ...disposition, name });
    });
  }

  private async change(operation: string, run: () => Promise<void>): Promise<void> {
    try {
      await run();
    } catch (error) {
      console.error(`[DispositionsService.${operation}]:`, toLoggedError(error));
      this.dispositionsStore.setError(true);
    }
  }
}
