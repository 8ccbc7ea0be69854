/*
 * Renders the body of a call card by switching on one derived value. The card's call from
 * WebphoneItemQuery goes through getCallView, and the template mounts the child that matches the
 * result. The campaign, the disposition and the card's size only refine two of the branches: the
 * skeleton in the preview, and the outcome line beside the wrap-up controls.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { countDispositionAssignments } from '@data/campaigns/campaign-rules.model';
import { DispositionsQuery } from '@data/dispositions/dispositions.query';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { WebphoneCallProgressComponent } from '../call-progress/webphone-call-progress.component';
import { WebphoneCallCampaignSkeletonComponent } from '../campaign/webphone-call-campaign-skeleton.component';
import { WebphoneCallCampaignComponent } from '../campaign/webphone-call-campaign.component';
import { WebphoneCallWrapUpComponent } from '../campaign/webphone-call-wrap-up.component';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneCallRingingComponent } from '../ringing/webphone-call-ringing.component';
import { getCallView } from './call-view.model';

/** Shows the view that matches the current phase of the card's call. */
@Component({
  selector: 'app-webphone-call',
  imports: [
    CutTextDirective,
    WebphoneCallCampaignComponent,
    WebphoneCallCampaignSkeletonComponent,
    WebphoneCallProgressComponent,
    WebphoneCallRingingComponent,
    WebphoneCallWrapUpComponent,
  ],
  template: `
    @switch (view()) {
      @case ('preview') {
        @if (campaign() === undefined) {
          <app-webphone-call-campaign-skeleton />
        } @else {
          <app-webphone-call-campaign />
        }
      }
      @case ('unknown') {
        <p>Unknown campaign mode {{ call()?.campaign?.mode }}</p>
      }
      @case ('wrap-up') {
        <div class="wrap-up">
          @if (outcome(); as outcome) {
            <h4 appCutText [class.missing]="!outcome.isChosen">{{ outcome.name }}</h4>
          }
          <app-webphone-call-wrap-up />
        </div>
      }
      @case ('ringing') {
        <app-webphone-call-ringing />
      }
      @case ('progress') {
        <app-webphone-call-progress />
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .wrap-up {
      display: flex;
      align-items: center;
      justify-content: flex-end;
      gap: var(--space-m);
    }
    h4 {
      flex: 1;
      min-width: 0;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .missing {
      color: var(--text-muted);
      font: var(--text-small);
      font-style: italic;
    }
  `,
})
export class WebphoneCallComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);

  protected readonly call = this.webphoneItemQuery.call;
  /**
   * A missing call passes through unchanged, so no case of the template's switch matches and
   * nothing is rendered.
   */
  protected readonly view = computed(() => {
    const call = this.call();
    return call && getCallView(call);
  });
  /** Undefined while the campaign is loading, and null if it can't be loaded. */
  protected readonly campaign = toSignal(this.webphoneItemQuery.selectCallCampaign());
  /**
   * The call's campaign refers to its disposition by id. The entity is looked up here because the
   * outcome line needs its name.
   */
  private readonly disposition = inject(DispositionsQuery).selectSignal((dispositions) =>
    dispositions.getEntity(this.call()?.campaign?.dispositionId ?? ''),
  );
  /**
   * The chosen outcome, or a prompt to choose one. Null if the card is expanded, because an
   * expanded card lists all outcomes.
   */
  protected readonly outcome = computed(() => {
    const campaign = this.campaign();
    const isSmall = this.webphoneItemQuery.item().state === 'small';
    // The check covers both undefined and null, so the line stays hidden while the campaign loads
    // and also if it couldn't be loaded.
    if (!campaign || !isSmall) return null;
    // A count of 0 hides the line, so that the agent isn't prompted to choose where the campaign
    // has no outcomes for agents.
    if (!countDispositionAssignments(campaign, { onlyAgentDispositions: true })) return null;
    const name = this.disposition()?.name;
    // A disposition named "Sold" gives { isChosen: true, name: 'Sold' }. Without a disposition,
    // isChosen is false and the template shows the prompt in the muted, italic style.
    return { isChosen: !!name, name: name ?? 'Select call outcome...' };
  });
}
