/*
 * Renders the heading of the campaigns page, with a button for creating a campaign and the
 * `app-tdnc` element, each only if the user has the matching permission. The component creates
 * nothing itself: a click emits `create`, and the parent does the work and reports it back through
 * `isCreating`.
 */
import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';
import { TdncComponent } from '../do-not-call/tdnc.component';

@Component({
  selector: 'app-campaigns-header',
  imports: [IconPlusComponent, TdncComponent],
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
    @if (mayEditLists) {
      <app-tdnc />
    }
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
  /**
   * Disables the button while the parent is creating a campaign, so that a second click can't emit
   * `create` again.
   */
  readonly isCreating = input(false, { transform: booleanAttribute });
  readonly create = output();

  private readonly autodialerAccessControlService = inject(AutodialerAccessControlService);
  /**
   * Both permissions are plain values read once, when the component is created. A later change has
   * no effect on an existing header.
   */
  protected readonly mayEditCampaigns = this.autodialerAccessControlService.mayEditCampaigns();
  protected readonly mayEditLists = this.autodialerAccessControlService.mayEditLists();
}
