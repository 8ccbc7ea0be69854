/*
 * Offers campaigns in a dropdown, existing ones first and deleted ones after them, and passes the
 * selected campaign ids to the parent. Both lists come from one query and are merged by
 * toCampaignItems whenever either changes. The parent owns the selection and gets each event
 * unchanged.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { PlainDropdownFilterComponent } from '@ui-kit/filters/plain-dropdown-filter.component';
import { IconTalkingSpeakerComponent } from '@ui-kit/icons/icons.component';
import { toCampaignItems } from './filter-choices.model';
import { FilterLoadFailures } from './filter-load-failures';

@Component({
  selector: 'app-campaigns-filter',
  imports: [IconTalkingSpeakerComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      label="Campaign"
      isSearch
      ignoreSearchSub
      searchPlaceholder="Search by campaign name"
      deletedLabel="Deleted campaign"
      [popupWidth]="256"
      [ready]="isReady()"
      [items]="items()"
      [selectedIds]="selected()"
      (applied)="applied.emit($event)"
      (cleared)="cleared.emit()"
      (changed)="changed.emit($event)"
    >
      <app-icon-talking-speaker />
    </app-plain-dropdown-filter>
  `,
})
export class CampaignsFilterComponent {
  readonly selected = input<readonly string[]>([]);
  readonly applied = output<string[]>();
  readonly cleared = output();
  readonly changed = output<string[]>();

  private readonly campaignsQuery = inject(CampaignsQuery);
  /**
   * Needs a FilterLoadFailures from a parent such as the filter pane, because that service isn't
   * provided automatically. The call must stay in a field initializer, since watch uses toSignal,
   * which needs an injection context, and it must follow campaignsQuery, which it reads.
   */
  protected readonly isReady = inject(FilterLoadFailures).watch(this.campaignsQuery);
  private readonly campaigns = toSignal(this.campaignsQuery.selectAll(), { initialValue: [] });
  private readonly archived = toSignal(this.campaignsQuery.selectArchived(), { initialValue: [] });
  protected readonly items = computed(() => toCampaignItems(this.campaigns(), this.archived()));
}
