import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import { sleep } from '@core/utils/async-utils.model';
import type { LiveCallsSnapshot } from './live-call.model';

const SHARED_FOR_MS = 1000;

export abstract class RealtimeSnapshotApiService {
  abstract loadSnapshot(): Promise<LiveCallsSnapshot>;
}

@Service({ autoProvided: false })
export class HttpRealtimeSnapshotApiService
  extends RestApiService
  implements RealtimeSnapshotApiService
{
  protected readonly serviceLogName = 'RealtimeSnapshotApiService';
  private recentSnapshot?: Promise<LiveCallsSnapshot>;

  /**
   * Requests a snapshot. If the last snapshot is less than a second old or still loading, returns
   * that snapshot instead. A failed request isn't reused, so that "Try again" sends a new one.
   */
  loadSnapshot(): Promise<LiveCallsSnapshot> {
    if (this.recentSnapshot) return this.recentSnapshot;
    const snapshot = this.requestSnapshot();
    this.recentSnapshot = snapshot;
    const forgetSnapshot = () => {
      this.recentSnapshot = undefined;
    };
    snapshot.then(() => sleep(SHARED_FOR_MS)).then(forgetSnapshot, forgetSnapshot);
    return snapshot;
  }

  private async requestSnapshot(): Promise<LiveCallsSnapshot> {
    const requestedAt = performance.now();
    const snapshot = await this.send<Pick<LiveCallsSnapshot, 'callRequests' | 'currentServerTime'>>(
      'loadSnapshot',
      'GET',
      ['getRtbStatisticsUrl', 'api', 'realtime', 'calls'],
    );
    const clockAtAnswer = Date.now();
    const durationMs = performance.now() - requestedAt;
    const clockAtRequest = clockAtAnswer - durationMs;
    return { ...snapshot, requestedAt, clockAtRequest, clockAtAnswer };
  }
}
