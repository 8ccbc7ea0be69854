/*
 * Renders one cell of a campaign's row and picks the content by column type. Name and description
 * are plain text that is cut off when too long, while the other columns hand parts of the campaign
 * to a component of their own. Edit requests from the coverage cell and from the menu leave
 * through the same output, so the parent can't tell them apart.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { CampaignStateComponent } from '@data/campaigns/campaign-state.component';
import type { Campaign } from '@data/campaigns/campaign.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { CoverageInfoCellComponent } from '../../local-presence/coverage-info-cell.component';
import type { CampaignColumnType } from '../campaign-columns.model';
import { CampaignActionButtonComponent } from './campaign-action-button.component';
import { CampaignActionsComponent } from './campaign-actions.component';
import { CampaignAgentsComponent } from './campaign-agents.component';
import { CampaignLeadsComponent } from './campaign-leads.component';
import { CampaignScheduleComponent } from './campaign-schedule.component';
import { toCoverageView } from './coverage-view.model';

/** A cell in the campaigns table. `type` determines what the cell shows. */
@Component({
  selector: 'app-campaign-info-cell',
  imports: [
    CampaignActionButtonComponent,
    CampaignActionsComponent,
    CampaignAgentsComponent,
    CampaignLeadsComponent,
    CampaignScheduleComponent,
    CampaignStateComponent,
    CoverageInfoCellComponent,
    CutTextDirective,
  ],
  template: `
    @let campaign = this.campaign();
    @switch (type()) {
      @case ('actions') {
        <app-campaign-action-button [state]="campaign.state" [campaignId]="campaign.id" />
      }
      @case ('status') {
        <app-campaign-state [state]="campaign.state" />
      }
      @case ('name') {
        <b class="text" appCutText>{{ campaign.name }}</b>
      }
      @case ('description') {
        <span class="text" appCutText>{{ campaign.generalSettings.description || '―' }}</span>
      }
      @case ('schedule') {
        <app-campaign-schedule
          [dateStart]="campaign.generalSettings.start"
          [dateEnd]="campaign.generalSettings.end"
        />
      }
      @case ('agents') {
        <app-campaign-agents [agentGuids]="campaign.agents" />
      }
      @case ('leads') {
        <app-campaign-leads [campaign]="campaign" />
      }
      @case ('coverage') {
        <app-coverage-info-cell
          [coverage]="coverage()"
          [emptyText]="LOCAL_PRESENCE_NO_NUMBERS_OR_LIST"
          [mayManage]="mayEditCampaigns"
          (manageClicked)="editRequest.emit()"
        />
      }
      @case ('menu') {
        <app-campaign-actions
          [id]="campaign.id"
          [state]="campaign.state"
          (editRequest)="editRequest.emit()"
        />
      }
    }
  `,
  styles: `
    .text {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class CampaignInfoCellComponent {
  readonly campaign = input.required<Campaign>();
  /**
   * A type without a matching case in the template leaves the cell empty, so a new column needs a
   * new case there.
   */
  readonly type = input.required<CampaignColumnType>();
  /**
   * Carries no id, so the parent has to know which campaign the cell belongs to.
   */
  readonly editRequest = output();

  /**
   * Handed to the coverage cell as its `emptyText`. It fits the cases in which `toCoverageView`
   * returns null: no record list, no score or no business numbers.
   */
  protected readonly LOCAL_PRESENCE_NO_NUMBERS_OR_LIST =
    'Coverage score unavailable. Please add record list and choose business numbers in the campaign edit page to enable calculation.';
  /**
   * Needed only for the coverage cell. The menu's component asks for the same right itself, so it
   * isn't passed on there.
   */
  protected readonly mayEditCampaigns = inject(AutodialerAccessControlService).mayEditCampaigns();
  /**
   * Computed signals are lazy, so the view is built only when the 'coverage' case reads it and
   * cells of other types don't pay for it. With a `coveredTotal` of 30 and an `uncoveredTotal` of
   * 10, the view's `total` is 40.
   */
  protected readonly coverage = computed(() => toCoverageView(this.campaign()));
}
