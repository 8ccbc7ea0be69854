/*
 * Offers a campaign's edit and delete entries in an options menu, for users who may edit
 * campaigns. Edit is only passed to the parent, while delete is handled here: it asks for
 * confirmation, calls the service with a check on the campaign's state, and shows a toast for the
 * outcome.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import type { CampaignState } from '@data/campaigns/campaign.model';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { IconPencilComponent, IconTrashComponent } from '@ui-kit/icons/icons.component';
import { OptionsMenuComponent, type OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { ModalService } from '@ui-kit/modal/modal.service';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { CampaignsPageAnalytics } from '../../analytics/campaigns-page-analytics';
import { isCampaignEditOffered, isDeletable } from './campaign-operations.model';

@Component({
  selector: 'app-campaign-actions',
  imports: [OptionsMenuComponent, TooltipDirective],
  template: `
    @if (mayEditCampaigns) {
      <div appTooltip="Actions"><app-options-menu includeButton [options]="options()" /></div>
    }
  `,
  styles: `
    app-options-menu {
      --options-button-position: static;
    }
  `,
})
export class CampaignActionsComponent {
  readonly id = input.required<string>();
  readonly state = input.required<CampaignState>();
  readonly editRequest = output();

  private readonly campaignsService = inject(CampaignsService);
  private readonly campaignsPageAnalytics = inject(CampaignsPageAnalytics);
  private readonly modalService = inject(ModalService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  /**
   * Read once at creation, so a later change of the right doesn't show or hide the menu of an
   * existing instance.
   */
  protected readonly mayEditCampaigns = inject(AutodialerAccessControlService).mayEditCampaigns();
  protected readonly options = computed((): OptionsMenuOption[] => {
    const edit = {
      label: 'Edit',
      icon: IconPencilComponent,
      action: () => this.editRequest.emit(),
    };
    // Disabling covers only the state this component knows when the menu is used.
    // `handleDeleteClick` checks again for a start that comes later.
    const remove = {
      label: 'Delete',
      icon: IconTrashComponent,
      disabled: this.state() === 'Running',
      tooltip: this.state() === 'Running' ? 'Pause the campaign before deleting it' : null,
      action: () => void this.handleDeleteClick(),
    };
    return isCampaignEditOffered(this.state()) ? [edit, remove] : [remove];
  });

  private async handleDeleteClick(): Promise<void> {
    // Captured before the dialog opens, because the inputs can change while it waits. `seenState`
    // is the state in which the user chose to delete.
    const [campaignId, seenState] = [this.id(), this.state()];
    const confirmation = this.modalService.ask({
      title: 'Delete campaign',
      description:
        "You won't be able to recover it after deleting.\nAre you sure you want to continue?",
      confirmText: 'Delete',
      cancelText: 'Cancel',
    });
    // Sent while the dialog is still open, so deletions that the user then cancels are counted
    // too.
    this.campaignsPageAnalytics.sendDeleteCampaignEvent();
    if (!(await confirmation)) return;
    // A campaign seen as 'Ready' that is now 'Preparing' is kept, because it was started in the
    // meantime. One that was already 'Preparing' at the click may be deleted, and 'Running' is
    // refused in either case.
    const mayDelete = (currentState: CampaignState) => isDeletable(currentState, seenState);
    const result = await this.campaignsService.delete(campaignId, mayDelete);
    // A result other than 'deleted' or 'kept' shows no toast here.
    if (result === 'deleted') {
      this.toastNotificationsService.openSuccess('Campaign successfully deleted');
    } else if (result === 'kept') {
      this.toastNotificationsService.openError(
        'This campaign has just been started. Pause it before deleting it.',
      );
    }
  }
}
