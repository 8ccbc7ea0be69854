/*
 * Shows the campaigns header above the list and turns their requests into outputs for the parent.
 * The header and the list can both ask for a new campaign; either request goes through `onCreate`,
 * which creates it through the service and emits its id. An edit request only passes on an id, so
 * opening the editor is left to the parent.
 */
import { Component, inject, output } from '@angular/core';
import { SingleRun } from '@core/utils/task-queues.model';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { CampaignsPageAnalytics } from '../analytics/campaigns-page-analytics';
import { CampaignsHeaderComponent } from './campaigns-header.component';
import { CampaignsListComponent } from './campaigns-list.component';

@Component({
  selector: 'app-campaigns',
  imports: [CampaignsHeaderComponent, CampaignsListComponent],
  template: `
    <app-campaigns-header [isCreating]="creation.isRunning()" (create)="onCreate()" />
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
  /** Emits the id of the new campaign. */
  readonly created = output<string>();
  readonly editStarted = output<string>();

  private readonly campaignsService = inject(CampaignsService);
  private readonly campaignsPageAnalytics = inject(CampaignsPageAnalytics);

  /**
   * Shared by the create requests of the header and the list. Its `isRunning()` also tells the
   * header that a creation is under way.
   */
  protected readonly creation = new SingleRun();

  protected async onCreate(): Promise<void> {
    await this.creation.run(() => this.create());
  }

  protected onEdit(id: string): void {
    this.campaignsPageAnalytics.sendEditCampaignEvent();
    this.editStarted.emit(id);
  }

  private async create(): Promise<void> {
    this.campaignsPageAnalytics.sendCreateEvent();
    try {
      // A rejected creation skips the emit, so the parent gets no id to open. The `catch` ends the
      // failure here, and `creation.run` sees a normal completion.
      this.created.emit(await this.campaignsService.create());
    } catch {
      // `CampaignToastsService` shows the error.
    }
  }
}
