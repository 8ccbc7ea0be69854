/*
 * Simulates the backend for active statuses in memory. Statuses and campaign readiness are kept in
 * two maps, and each change to them fires `changes`, which makes every subscriber receive an event
 * built from the maps. The first subscription starts the simulation: after a delay, all existing
 * users get random statuses, and again whenever the mock catalog changes.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { WINDOW } from '@core/platform/window';
import type { ActiveStatusesEvent } from '@core/realtime/status-events.model';
import { randomItem, randomSubset } from '@core/utils/array-utils.model';
import { sleep } from '@core/utils/async-utils.model';
import { randomDate } from '@core/utils/date-utils.model';
import { guidFromNumber } from '@core/utils/guid-utils.model';
import { getRandomInt } from '@core/utils/number-utils.model';
import { defer, firstValueFrom, map, type Observable, repeat, Subject, timer } from 'rxjs';
import { UsersQuery } from '../../users/users.query';
import type { ActiveStatusesApiService } from '../active-statuses-api.service';
import { type ActiveStatus, type InnerPresence, isSelectableAny } from '../main-status.model';
import { mapInnerPresenceToApi } from '../status-records.model';
import { MainMockApiService } from './main-mock-api.service';
import { STATUS_MOCK_SWITCHES } from './status-mock-switches';

const answerDelayMs = 700;
const startDelayMs = 1000;
/**
 * Undefined stands for an offline user who hasn't chosen a presence.
 */
const offlinePresences = ['available', 'dnd', 'outboundCallsOnly', undefined] as const;

/** The backend sends the ids of system statuses as numbers. */
const systemNumbers = new Map([1, 2, 3, 4, 5, 6].map((value) => [guidFromNumber(value), value]));
/**
 * The guid made from 3 becomes "3". Any other id keeps its characters but loses its hyphens.
 */
const toWireId = (id: string): string => String(systemNumbers.get(id) ?? id.replaceAll('-', ''));

/**
 * Gives all users random statuses. Used in development if the environment sets `useMockStatuses`.
 */
@Service({ autoProvided: false })
export class ActiveStatusesMockService implements ActiveStatusesApiService {
  private readonly destroyRef = inject(DestroyRef);
  private readonly mainMockApiService = inject(MainMockApiService);
  private readonly switches = inject(STATUS_MOCK_SWITCHES);
  private readonly usersQuery = inject(UsersQuery);
  private readonly window = inject(WINDOW);

  private readonly main = new Map<string, ActiveStatus>();
  /** Whether each user takes campaign calls, by user guid. */
  private readonly campaign = new Map<string, boolean>();
  /**
   * Carries no data and doesn't replay, so a late subscriber receives nothing until the next
   * change.
   */
  private readonly changes = new Subject<void>();
  private isStarted = false;

  subscribeForActiveStatuses(): Observable<ActiveStatusesEvent> {
    // `defer` delays the start until someone subscribes. `start` sleeps first, so the subscriber
    // is already connected when the first event is sent.
    return defer(() => {
      if (!this.isStarted) void this.start();
      this.isStarted = true;
      return this.changes.pipe(map(() => this.createEvent()));
    });
  }

  async updateMain(
    userGuid: string,
    statusId: string,
    innerPresence?: InnerPresence,
  ): Promise<ActiveStatus> {
    await sleep(answerDelayMs);
    const status = this.mainMockApiService.getStatus(statusId);
    if (!status) throw new Error('not found');
    // Statuses that are selectable only during a call are accepted too, whether or not the user is
    // on a call.
    if (!isSelectableAny(status)) throw new Error(`status "${statusId}" cannot be selected`);
    const active = { id: statusId, lastChange: new Date().toUTCString(), innerPresence };
    this.main.set(userGuid, active);
    // Subscribers are notified synchronously, so they get the event before the caller gets the
    // answer.
    this.changes.next();
    return active;
  }

  async updateCampaign(isReady: boolean): Promise<void> {
    await sleep(answerDelayMs);
    this.campaign.set(await firstValueFrom(this.usersQuery.currentUserGuid$), isReady);
    this.changes.next();
  }

  private async start(): Promise<void> {
    await sleep(startDelayMs);
    // Takes the list of users once. Users who are added later don't get random statuses.
    const users = await firstValueFrom(this.usersQuery.selectAllExistingUsers());
    const guids = users.map(({ userGuid }) => userGuid);
    this.randomize(guids);
    this.exposeStatusControl();
    // A status may have disappeared from the changed catalog, so all users get new ones. This also
    // overwrites statuses set through `updateMain`.
    this.mainMockApiService.changes$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.randomize(guids));
    if (this.switches.useMockRealtimeActiveStatuses) this.randomizeRegularly(guids);
  }

  /** Adds functions that can be called from the browser's developer tools. */
  private exposeStatusControl(): void {
    const statusControl = {
      randomize: (userGuids: string[]) => this.randomize(userGuids),
      // Takes only a status id and applies it to the signed-in user, with the same delay and
      // checks as a normal change.
      setMain: async (statusId: string) =>
        this.updateMain(await firstValueFrom(this.usersQuery.currentUserGuid$), statusId),
      setCampaign: (isReady: boolean) => this.updateCampaign(isReady),
    };
    Object.assign(this.window, { statusControl });
  }

  private randomizeRegularly(guids: readonly string[]): void {
    // `defer` draws a new delay of about 1 to 60 seconds for each round. Without it, `repeat`
    // would reuse the first delay. `takeUntilDestroyed` has to come after `repeat`, which would
    // otherwise subscribe again on completion.
    defer(() => timer(getRandomInt(1000, 60_000)))
      .pipe(repeat(), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.randomize(randomSubset(guids)));
  }

  /**
   * Changes only the given users, but the resulting event still contains everyone in `main`.
   */
  private randomize(userGuids: readonly string[]): void {
    const statuses = this.mainMockApiService.getExisting();
    for (const userGuid of userGuids) {
      const { id, systemPresence } = randomItem(statuses);
      const innerPresence = systemPresence === 'offline' ? randomItem(offlinePresences) : undefined;
      this.main.set(userGuid, { id, lastChange: randomDate('day').toISOString(), innerPresence });
      this.campaign.set(userGuid, Math.random() < 0.5);
    }
    this.changes.next();
  }

  /**
   * Builds a full snapshot in the wire format, so that the mock's events pass through the same
   * decoding as real ones.
   */
  private createEvent(): ActiveStatusesEvent {
    const agents = [...this.main].map(([userGuid, { id: statusId, lastChange, innerPresence }]) => {
      const isReadyForCampaigns = this.campaign.get(userGuid);
      // Ready is 0 and not ready is 1. A user without an entry in `campaign` also gets 1.
      const campaignReadinessCode = isReadyForCampaigns ? 0 : 1;
      return {
        id: userGuid.replaceAll('-', ''),
        s: toWireId(statusId),
        lc: lastChange,
        p: mapInnerPresenceToApi(innerPresence),
        c: campaignReadinessCode,
      };
    });
    return { agents };
  }
}
