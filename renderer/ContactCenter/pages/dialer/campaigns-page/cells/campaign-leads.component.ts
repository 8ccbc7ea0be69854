/*
 * Combines two sources for a campaign's leads: the name and count recorded on the campaign, and
 * its record list from the store. Name and count fall back to the list separately, and a dash
 * replaces both if either is missing.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { Campaign } from '@data/campaigns/campaign.model';
import { RecordListsQuery } from '@data/record-lists/record-lists.query';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';

/**
 * Shows the record list that the campaign was started with, or its current list if it hasn't
 * started yet.
 */
@Component({
  selector: 'app-campaign-leads',
  imports: [CutTextDirective],
  template: `
    @if (name() && amount()) {
      <div class="name" appCutText>{{ name() }}.csv</div>
      <div class="amount">{{ formattedAmount() }}</div>
    } @else {
      —
    }
  `,
  styles: `
    :host {
      min-width: 0;
    }
    .name {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .amount {
      color: var(--text-muted);
    }
  `,
})
export class CampaignLeadsComponent {
  readonly campaign = input.required<Campaign>();

  /**
   * Only the campaign's first record list is considered.
   */
  private readonly recordList = inject(RecordListsQuery).selectSignal((lists) =>
    lists.getEntity(this.campaign().recordLists[0] ?? ''),
  );
  protected readonly name = computed(
    () => this.campaign().recordListNameOnRun || this.recordList()?.name,
  );
  /**
   * Unlike `||` for the name, `??` keeps a recorded count of 0 instead of falling back to the
   * list. The template treats that 0 as missing and shows the dash.
   */
  protected readonly amount = computed(
    () => this.campaign().sessionsCountOnRun ?? this.recordList()?.validLines,
  );
  protected readonly formattedAmount = computed(() => formatThousands(this.amount()));
}
