/*
 * Prepares the data for the campaign details and writes the agent's choices back. The item query
 * supplies the call and its campaign, and its callid selects the session. The campaign's
 * assignments then narrow the loaded dispositions to the outcomes on offer, which in turn decide
 * whether there is a second tab. Changes go to the campaign controller under the current callid,
 * so nothing chosen is stored in this component.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DispositionsQuery } from '@data/dispositions/dispositions.query';
import { isAgentDisposition } from '@data/dispositions/disposition.model';
import { switchMapDefined } from '@core/utils/stream-operators.model';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { TabListComponent } from '@ui-kit/tabs/tab-list.component';
import type { TabListTab } from '@ui-kit/tabs/tab-list.model';
import { wasAnswered, WebphoneCampaignCallUtils } from '../../calls/call-rules.model';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { WebphoneCampaignController } from '../../controllers/webphone-campaign.controller';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneCampaignCallOutcomeComponent } from './webphone-campaign-call-outcome.component';
import { WebphoneCampaignContactComponent } from './webphone-campaign-contact.component';
import { WebphoneCampaignSkeletonComponent } from './webphone-campaign-skeleton.component';
import { WebphoneCampaignWrapUpComponent } from './webphone-campaign-wrap-up.component';

/**
 * Links a tab to its content through contentId. The template gets the same constants from the
 * fields below, so that both sides agree.
 */
const CONTACT_SECTION_ID = 'webphone-campaign__contact';
const OUTCOME_SECTION_ID = 'webphone-campaign__call-outcome';

/** Details of a campaign call, with information about the client and the outcome to choose. */
@Component({
  selector: 'app-webphone-campaign',
  imports: [
    ScrollableContainerComponent,
    TabListComponent,
    WebphoneCampaignCallOutcomeComponent,
    WebphoneCampaignContactComponent,
    WebphoneCampaignSkeletonComponent,
    WebphoneCampaignWrapUpComponent,
  ],
  templateUrl: './webphone-campaign.component.html',
  styleUrl: './webphone-campaign.component.scss',
})
export class WebphoneCampaignComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCampaignController = inject(WebphoneCampaignController);
  private readonly dispositionsQuery = inject(DispositionsQuery);

  protected readonly contactSectionId = CONTACT_SECTION_ID;
  protected readonly outcomeSectionId = OUTCOME_SECTION_ID;

  protected readonly call = this.webphoneItemQuery.call;
  protected readonly campaign = toSignal(this.webphoneItemQuery.selectCallCampaign());
  /**
   * Follows the callid: when the item moves to another call, the session of that call is selected
   * instead.
   */
  protected readonly session = toSignal(
    this.webphoneItemQuery.$callid.pipe(
      switchMapDefined((callid) => this.webphoneCallQuery.selectCallCampaignSession(callid)),
    ),
  );
  private readonly dispositions = toSignal(
    this.dispositionsQuery.withLoading(
      this.dispositionsQuery.selectAll({ filterBy: isAgentDisposition }),
    ),
  );
  /** The outcomes that the agent can choose from. Undefined while they are loading. */
  protected readonly agentDispositions = computed(() => {
    // The assignments are keyed by disposition id. Example: with keys a and b, the loaded
    // dispositions a, b and c are reduced to a and b.
    const assignments = this.campaign()?.dialerSettings.dispositionAssignments;
    return assignments && this.dispositions()?.filter(({ id }) => id in assignments);
  });
  protected readonly isWrapUp = computed(() => {
    const call = this.call();
    // False without a call, so the wrap-up isn't shown before the call is known.
    return !!call && WebphoneCampaignCallUtils.isCampaignCallWrapUp(call);
  });

  protected readonly tabs = computed((): TabListTab[] => {
    const call = this.call();
    const contact = { id: 'contact', label: 'Contact', contentId: CONTACT_SECTION_ID };
    // Covers both an empty list and one that is still loading, so the outcome tab may appear
    // later.
    if (!this.agentDispositions()?.length) return [contact];
    // The outcome tab is visible but can't be opened until the call was answered.
    const disabled = !!call && !wasAnswered(call);
    const outcome = { id: 'outcome', label: 'Call outcome', contentId: OUTCOME_SECTION_ID };
    return [contact, { ...outcome, disabled }];
  });
  /**
   * Can be set by the user, and keeps that choice when the tabs are recomputed as long as the
   * index exists. Example: index 1 stays with two tabs, but with one tab 1 < 1 is false and it
   * returns to 0.
   */
  protected readonly selectedTabIndex = linkedSignal<number, number>({
    source: () => this.tabs().length,
    computation: (count, previous) => (previous && previous.value < count ? previous.value : 0),
  });

  protected async changeDisposition(id: string): Promise<void> {
    // As the method is async, a missing callid rejects the returned promise. In
    // changeDoNotCallData the same error is thrown directly.
    const callid = this.getCallid('ChangeDisposition');
    await this.webphoneCampaignController.setAgentDisposition(callid, id);
  }

  protected changeDoNotCallData(doNotCall: boolean): void {
    const callid = this.getCallid('ChangeDoNotCallData');
    this.webphoneCampaignController.updateDoNotCallData(callid, doNotCall);
  }

  /**
   * Returns a callid that is certain to be set, or throws with the name of the operation, so that
   * no change is written without a call.
   */
  private getCallid(operation: string): string {
    const { callid } = this.webphoneItemQuery;
    if (callid) return callid;
    throw new Error(`[WebphoneCampaignComponent.${operation}]: Callid is undefined`);
  }
}
