/*
 * Keeps interactions and calls in step in both directions. Changed calls go through a queue per
 * callid to updateInteractions, which writes the call into the interactions of the party in
 * startedParty. Added, updated or newly set interactions go the other way through refreshCalls,
 * which replaces the copies held by the call parties. Writes are skipped when a party list stays
 * the same, so that the two directions do not keep triggering each other.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Interaction } from '@data/interactions/interaction.model';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { InteractionsService } from '@data/interactions/interactions.service';
import { createSyntheticInteraction } from '@data/interactions/synthetic-interaction.model';
import { isSameList } from '@core/store/read-on-change';
import { filterDefined, filterTruthy } from '@core/utils/stream-operators.model';
import { TaskQueues } from '@core/utils/task-queues.model';
import { firstValueFrom, switchMap } from 'rxjs';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import { mapInteractionByCall } from '../calls/call-interaction.model';
import { replacePartyInteraction } from '../calls/call-party.model';
import { isEchoOrTestCall, WebphoneCampaignCallUtils } from '../calls/call-rules.model';
import { changedCalls, endedConsultations } from '../calls/call-stream.model';
import type { CallParty, WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';

/**
 * Updates the list of interactions when the softphone's calls change, and updates the parties of
 * the calls when the list changes.
 */
@Service()
export class WebphoneInteractionsService {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly interactionsService = inject(InteractionsService);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * Keyed by callid, so that an older state of a call cannot overwrite a newer one when updates
   * overlap.
   */
  private readonly writeQueues = new TaskQueues<string>();

  /**
   * Three streams lead to sendInteractions: changed calls, the previous call and ended
   * consultations. The same call may arrive through more than one of them; the queue then handles
   * its updates one after another.
   */
  init(): void {
    this.webphoneCallQuery
      .selectAll()
      .pipe(changedCalls(), takeUntilDestroyed(this.destroyRef))
      .subscribe((calls) => {
        for (const call of calls) void this.sendInteractions(call);
      });
    this.webphoneCallQuery
      .selectPreviousCall()
      .pipe(filterDefined(), takeUntilDestroyed(this.destroyRef))
      .subscribe((call) => void this.sendInteractions(call));
    this.webphoneCallQuery
      .selectAll()
      .pipe(endedConsultations(), takeUntilDestroyed(this.destroyRef))
      .subscribe((call) => void this.sendInteractions(call));
    this.refreshCallsWhenInteractionsChange();
  }

  private refreshCallsWhenInteractionsChange(): void {
    // Nothing is refreshed until the clients have loaded. After that, only the three listed
    // actions matter; others leave the copies in the calls as they are.
    this.interactionsQuery
      .selectClientsLoaded()
      .pipe(
        filterTruthy(),
        switchMap(() => this.interactionsQuery.selectEntityAction('add', 'update', 'set')),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ ids }) => this.refreshCalls(ids));
  }

  /**
   * Updates the interactions of the person on the call. Changes to the same call are made in order,
   * even if one of them fails.
   */
  sendInteractions(call: WebphoneCall): Promise<void> {
    return this.writeQueues.run(call.callid, () => this.updateInteractions(call));
  }

  private async updateInteractions(call: WebphoneCall): Promise<void> {
    const willDialerCallAgain = WebphoneCampaignCallUtils.doesCampaignCallKeepCalling(call);
    if (isEchoOrTestCall(call) || willDialerCallAgain) return;
    // Catching here lets the queued task resolve, so callers can ignore the promise. A failure
    // also skips the remaining interactions of this call, but not later updates.
    try {
      const interactions = await this.getInteractions(call.startedParty);
      // The user's own entry is left out, so a call is not recorded as an interaction with
      // oneself.
      const otherPeople = interactions.filter(({ is_me }) => !is_me);
      for (const interaction of otherPeople) {
        await this.interactionsService.updateInteraction(mapInteractionByCall(interaction, call));
      }
    } catch (error) {
      console.error('[WebphoneInteractionsService.sendInteractions]:', call.callid, error);
    }
  }

  /** Returns the party's interactions, or a new one if there are none yet. */
  async getInteractions(party: CallParty | null): Promise<readonly Interaction[]> {
    if (!party) return [];
    const { user, number } = party;
    if (!user) {
      // Several interactions can share a phone number, and then all of them are returned and
      // updated. A number without a match gets one synthetic interaction, so the result is never
      // empty here.
      const interactions = this.interactionsQuery.getAllByPhone(number);
      return interactions.length > 0 ? interactions : [createSyntheticInteraction(number)];
    }
    const { userGuid, created_at, is_me } = user;
    const colleague = await firstValueFrom(
      this.interactionsQuery.selectInteractionWithInfo(userGuid),
    );
    // Without a stored interaction, the colleague's guid serves as the id. is_me is copied because
    // updateInteractions filters by it.
    return [colleague ?? { id: userGuid, userGuid, created: new Date(created_at), is_me }];
  }

  /** Updates every call that has a copy of this interaction. */
  handleCallsFromInteractions(interaction: Interaction, calls: readonly WebphoneCall[]): void {
    const getCurrentId = (id: string) => this.interactionsQuery.getCurrentId(id);
    for (const call of calls) {
      const parties = replacePartyInteraction(call.parties, interaction, getCurrentId);
      // An unchanged list must not be written, because updateParties changes the call and could
      // send it through the streams of init again.
      if (isSameList(parties, call.parties)) continue;
      this.webphoneCallStateService.updateParties(call.callid, parties);
    }
  }

  /**
   * Works through every pair of id and call: two changed interactions and three calls mean six
   * party lists to compare.
   */
  private refreshCalls(interactionIds: readonly string[]): void {
    if (this.webphoneCallQuery.getCount() === 0) return; // Skips the loop below, which can take long
    for (const id of interactionIds) {
      const interaction = this.interactionsQuery.getEntity(id);
      // An id may no longer have an entity by the time the action is handled.
      if (!interaction) continue;
      // Read the calls again each time. Otherwise the second client of a conference would undo the
      // update of the first.
      this.handleCallsFromInteractions(interaction, this.webphoneCallQuery.getAll());
    }
  }
}
