/*
 * Copies the softphone's calls into the communication history, and steps back once the service has
 * its own entry for a call. Calls flow from the query streams through handleCalls into a queue per
 * call guid, where writeRequest builds an entry and compares it with the stored one. The set of
 * temporary entries decides who owns the stored entry, and so whether it may be replaced, updated
 * or only completed with an outcome.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filterDefined } from '@core/utils/stream-operators.model';
import { TaskQueues } from '@core/utils/task-queues.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import type { CommunicationRequest } from '@data/communications/communication-request.model';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import { InteractionsQuery } from '@data/interactions/interactions.query';
import { UsersQuery } from '@data/users/users.query';
import { filter, firstValueFrom, map, merge, switchMap } from 'rxjs';
import { createCallRequest, toRequestCampaign } from '../calls/call-request.model';
import { isCallIdle, WebphoneCampaignCallUtils } from '../calls/call-rules.model';
import { callChanged, changedCalls } from '../calls/call-stream.model';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';

/** Shows the softphone's calls in the open conversation until the service sends its own entries. */
@Service()
export class WebphoneCommunicationsService {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly interactionsQuery = inject(InteractionsQuery);
  private readonly communicationsQuery = inject(CommunicationsQuery);
  private readonly communicationsService = inject(CommunicationsService);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly usersQuery = inject(UsersQuery);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * Keyed by call guid, so a slow write delays later changes to the same call but not those to
   * other calls.
   */
  private readonly writeQueues = new TaskQueues<string>();
  /** The history entries that this class has created. The service replaces them later. */
  private readonly temporaryRequests = new WeakSet<CommunicationRequest>();

  /** Updates the open conversation when a call changes or the user opens another conversation. */
  init(): void {
    const allCallsThenChanges$ = this.webphoneCallQuery.selectAll().pipe(changedCalls());
    const changedPreviousCall$ = this.webphoneCallQuery.selectPreviousCall().pipe(
      filterDefined(),
      callChanged(),
      map((call) => [call]),
    );
    const callsForOpenHistory$ = merge(allCallsThenChanges$, changedPreviousCall$);
    const conversationOpened$ = this.interactionsQuery.selectActiveId();
    // Each new active id drops the old subscription and subscribes to the merged stream again, so
    // calls already in progress also reach the conversation that was just opened.
    // takeUntilDestroyed comes last so that it ends the inner stream too.
    conversationOpened$
      .pipe(
        switchMap(() => callsForOpenHistory$),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((calls) => this.handleCalls(calls));
  }

  /** Writes the calls to the history. Changes to the same call are written in order. */
  handleCalls(calls: readonly WebphoneCall[]): void {
    for (const call of calls) {
      const willDialerCallAgain = WebphoneCampaignCallUtils.doesCampaignCallKeepCalling(call);
      // The guid is the queue key, so a call without one cannot be written yet. A campaign call
      // that the dialer will repeat is left out as well.
      if (!call.guid || willDialerCallAgain) continue;
      this.writeQueues
        .run(call.guid, () => this.writeRequest(call))
        .catch((error: unknown) =>
          console.error('[WebphoneCommunicationsService.handleCalls]:', call.callid, error),
        );
    }
  }

  async findBusinessNumber(number: string): Promise<BusinessNumber> {
    // The lookup starts only after the list of business numbers has emitted, and only its first
    // result counts. An unknown number rejects, which makes writeRequest fail before it writes
    // anything.
    const businessNumber$ = this.businessNumbersQuery.withLoading
      .selectBusinessNumbers()
      .pipe(switchMap(() => this.businessNumbersQuery.selectByNumber(number)));
    const businessNumber = await firstValueFrom(businessNumber$);
    if (!businessNumber) throw new Error(`business number has not been found: ${number}`);
    return businessNumber;
  }

  /** Waits until the history has loaded, and returns its entry for the call. */
  async getCurrentRequest(guid: string): Promise<CommunicationRequest | undefined> {
    const isLoading$ = this.communicationsQuery.selectLoading();
    // Before loading ends, an entry of the service could seem to be missing, and writeRequest
    // would put a temporary one in its place.
    await firstValueFrom(isLoading$.pipe(filter((isLoading) => !isLoading)));
    return this.communicationsQuery.getEntity(guid);
  }

  /**
   * Chooses between four results: write a temporary entry if there is none or only a temporary
   * one, update the service's entry while the call goes on, add the outcome after it has ended, or
   * do nothing.
   */
  private async writeRequest(call: WebphoneCall): Promise<void> {
    const [currentUser, businessNumber] = await Promise.all([
      firstValueFrom(this.usersQuery.current$),
      this.findBusinessNumber(call.target.number),
    ]);
    const request = createCallRequest(call, {
      currentUser,
      businessNumber,
      businessNumbersCount: this.businessNumbersQuery.getCount(),
      findUser: (guid) => this.usersQuery.getExistingUser(guid),
    });
    if (!request) return;
    const existingRequest = await this.getCurrentRequest(request.requestGuid);
    // Membership goes by object identity. Once another object replaces the temporary entry in the
    // store, it is no longer in the set and counts as the service's.
    const isFromService = !!existingRequest && !this.temporaryRequests.has(existingRequest);
    if (!isFromService) return this.writeTemporaryRequest(request);
    if (!isCallIdle(call)) return this.communicationsService.upsertRequest(request);
    // The service's entry for an ended call lacks only the outcome that the agent chose, so add it.
    const hasOutcome = !!call.campaign?.dispositionId;
    if (!hasOutcome) return;
    const campaign = toRequestCampaign(call);
    // Spreading the existing entry keeps everything the service has sent; only the campaign is
    // replaced.
    this.communicationsService.upsertRequest({ ...existingRequest, campaign });
  }

  private writeTemporaryRequest(request: CommunicationRequest): void {
    this.communicationsService.upsertRequest(request);
    // The set must hold the very object that getEntity will return later, which need not be the
    // one passed to upsertRequest, so read it back at once.
    const storedRequest = this.communicationsQuery.getEntity(request.requestGuid);
    if (storedRequest) this.temporaryRequests.add(storedRequest);
  }
}
