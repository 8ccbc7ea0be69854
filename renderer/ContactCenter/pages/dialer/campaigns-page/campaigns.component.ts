import { Component, inject, output, signal } from '@angular/core';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { CampaignsPageAnalytics } from '../analytics/campaigns-page-analytics';
import { CampaignsHeaderComponent } from './campaigns-header.component';
import { CampaignsListComponent } from './campaigns-list.component';

/** The campaigns of the tenant, to run, create and edit them. */
@Component({
  selector: 'app-campaigns',
  imports: [CampaignsHeaderComponent, CampaignsListComponent],
  template: `
    <app-campaigns-header [isCreating]="isCreating()" (create)="onCreate()" />
    <app-campaigns-list (create)="onCreate()" (edit)="onEdit($event)" />
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      gap: var(--space-l);
      min-height: 0;
    }
    app-campaigns-list {
      flex: 1;
      min-height: 0;
    }
  `,
})
export class CampaignsComponent {
  /** The id of the new campaign. */
  readonly created = output<string>();
  readonly editStarted = output<string>();

  private readonly campaignsService = inject(CampaignsService);
  private readonly campaignsPageAnalytics = inject(CampaignsPageAnalytics);

  protected readonly isCreating = signal(false);

  protected async onCreate(): Promise<void> {
    // A second click would leave a second draft behind.
    if (this.isCreating()) return;
    this.isCreating.set(true);
    this.campaignsPageAnalytics.sendCreateEvent();
    try {
      this.created.emit(await this.campaignsService.create());
    } catch {
      // The failure is told like that of every other command.
    } finally {
      this.isCreating.set(false);
    }
  }

  protected onEdit(id: string): void {
    this.campaignsPageAnalytics.sendEditCampaignEvent();
    this.editStarted.emit(id);
  }
}
