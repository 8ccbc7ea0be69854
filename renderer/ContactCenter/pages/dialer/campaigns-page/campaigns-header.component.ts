import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';

@Component({
  selector: 'app-campaigns-header',
  imports: [IconPlusComponent],
  template: `
    <div class="bar">
      <h1>Campaigns</h1>
      @if (mayEditCampaigns) {
        <button type="button" class="accent" [disabled]="isCreating()" (click)="create.emit()">
          <app-icon-plus class="icon--16px" />
          Create campaign
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--space-l);
    }
    .bar {
      display: flex;
      flex: 1;
      align-items: center;
      justify-content: space-between;
      gap: var(--space-l);
      min-height: 72px;
      padding: var(--space-s) var(--space-xl);
      border-radius: var(--radius-l);
      background: var(--surface);
    }
  `,
})
export class CampaignsHeaderComponent {
  readonly isCreating = input(false, { transform: booleanAttribute });
  readonly create = output();

  protected readonly mayEditCampaigns = inject(AutodialerAccessControlService).mayEditCampaigns();
}
