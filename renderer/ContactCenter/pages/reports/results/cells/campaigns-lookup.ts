import { inject, Service, signal } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { CampaignsApiService } from '@data/campaigns/campaigns-api.service';
import { CampaignsStore } from '@data/campaigns/campaigns.store';

/** Asks for campaigns that the list of campaigns lacks: once, and for those of all rows together. */
@Service()
export class CampaignsLookup {
  private readonly campaignsApiService = inject(CampaignsApiService);
  private readonly campaignsStore = inject(CampaignsStore);

  private readonly asked = new Set<string>();
  private next: string[] = [];
  private readonly answered = signal<ReadonlySet<string>>(new Set());

  isAnswered(id: string): boolean {
    return this.answered().has(id);
  }

  ask(id: string): void {
    if (this.asked.has(id)) return;
    this.asked.add(id);
    if (this.next.push(id) === 1) queueMicrotask(() => void this.load());
  }

  private async load(): Promise<void> {
    const ids = this.next;
    this.next = [];
    try {
      const { general, archived } = await this.campaignsApiService.getByIds(ids);
      this.campaignsStore.put(general);
      this.campaignsStore.archive(archived);
    } catch (error) {
      console.error('[CampaignsLookup.load]:', toLoggedError(error));
    }
    this.answered.update((answered) => new Set([...answered, ...ids]));
  }
}
