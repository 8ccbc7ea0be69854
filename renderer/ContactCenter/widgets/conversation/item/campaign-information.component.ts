/*
 * Looks up a campaign and the agent's disposition, and shows them in an information menu. The
 * input becomes a stream, each campaign starts its own lookups, and their latest values are merged
 * into `data`. The menu appears only when all the lookups have emitted and a name is known.
 */
import { Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import type { RequestCampaign } from '@data/communications/communication-request.model';
import { dispositionName } from '@data/dispositions/disposition.model';
import { DispositionsQuery } from '@data/dispositions/dispositions.query';
import { InformationMenuComponent } from '@ui-kit/information-menu/information-menu.component';
import { combineLatest, map, of, switchMap } from 'rxjs';

/** Shows the campaign of a call, and which call outcome the agent has selected. */
@Component({
  selector: 'app-campaign-information',
  imports: [InformationMenuComponent],
  template: `
    @if (data(); as data) {
      @if (data.name) {
        <app-information-menu appearance="classic" [header]="data.name">
          {{ data.description }}
          @if (data.outcome) {
            <span footer>Call outcome: {{ data.outcome }}</span>
          }
        </app-information-menu>
      }
    }
  `,
})
export class CampaignInformationComponent {
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly dispositionsQuery = inject(DispositionsQuery);

  readonly campaign = input.required<RequestCampaign>();

  /**
   * Must be declared before `data`, whose initializer reads it.
   */
  private readonly campaign$ = toObservable(this.campaign);
  /**
   * `switchMap` drops the lookups of the previous campaign, so a late result can't replace the
   * current one. `combineLatest` waits for a first value from each source, so a missing
   * disposition is replaced by `of(undefined)`; otherwise the menu would never appear. The
   * archived entity's name takes precedence, but the description comes only from the other
   * campaign lookup.
   */
  protected readonly data = toSignal(
    this.campaign$.pipe(
      switchMap(({ id, agentDispositionId }) =>
        combineLatest({
          archived: this.campaignsQuery.selectArchivedEntity(id),
          campaign: this.campaignsQuery.selectEntity(id, { preventReload: false }),
          disposition: agentDispositionId
            ? this.dispositionsQuery.selectEntity(agentDispositionId)
            : of(undefined),
        }).pipe(
          map(({ archived, campaign, disposition }) => ({
            name: (archived ?? campaign)?.name,
            description: campaign?.generalSettings.description,
            outcome: dispositionName(agentDispositionId, disposition),
          })),
        ),
      ),
    ),
  );
}
