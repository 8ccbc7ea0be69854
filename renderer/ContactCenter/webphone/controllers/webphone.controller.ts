/*
 * Brings the softphone online in a fixed order: audio, host listener, optional sync, user agent,
 * then optional registration. Later calls to `connect` run these steps again, so two flags keep
 * the host listener and the sync services from being set up twice. Numbers from the desktop host
 * take a separate path to the call methods, and their failures end in a log entry or a toast.
 */
import { inject, Service } from '@angular/core';
import { IPC_PLATFORM } from '@core/platform/window';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { singleFlight } from '@core/utils/async-utils.model';
import { filter, firstValueFrom } from 'rxjs';
import { WebphoneRtcService } from '../call-control/webphone-rtc.service';
import { WebphoneCallInProgressError } from '../state/webphone-error.model';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { WebphoneCommunicationsService } from '../sync/webphone-communications.service';
import { WebphoneInteractionsService } from '../sync/webphone-interactions.service';
import { WebphoneAudioController } from './webphone-audio.controller';
import { WebphoneCallMethodsController } from './webphone-call-methods.controller';

export type ConnectOptions = { register: boolean; sync: boolean };

/** Connects the softphone to the telephone platform. */
@Service()
export class WebphoneController {
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly webphoneAudioController = inject(WebphoneAudioController);
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly webphoneRtcService = inject(WebphoneRtcService);
  private readonly webphoneInteractionsService = inject(WebphoneInteractionsService);
  private readonly webphoneCommunicationsService = inject(WebphoneCommunicationsService);
  private readonly toast = inject(ToastNotificationsService);
  private isSynced = false;
  private isListeningToHost = false;

  /** Several softphone panels may call this at the same time, but they share one connection. */
  @singleFlight()
  async connect({ register, sync }: ConnectOptions): Promise<void> {
    this.webphoneAudioController.embed();
    this.listenToHost();
    if (sync) this.initSync();
    const userAgent = await this.webphoneRtcService.setupUserAgent();
    // Without a user agent nothing is started or registered, but the host listener and any sync
    // set up above stay in place.
    if (!userAgent) return;
    userAgent.start();
    if (!register) return;
    // `register` does nothing until the agent is connected, so wait for that event. If the event
    // stream completes first, `firstValueFrom` rejects and so does `connect`.
    await firstValueFrom(userAgent.events$.pipe(filter(({ type }) => type === 'connected')));
    this.register();
  }

  initSync(): void {
    if (this.isSynced) return;
    // Set before the two `init` calls, so a repeated call returns early.
    this.isSynced = true;
    this.webphoneInteractionsService.init();
    this.webphoneCommunicationsService.init();
  }

  /**
   * Returns whether a registration was requested, not whether it succeeded. False means there is
   * no connected agent or it is already registered.
   */
  register(): boolean {
    const { userAgent } = this.webphoneStateQuery;
    if (!userAgent?.isConnected || userAgent.isRegistered) return false;
    userAgent.register();
    return true;
  }

  /** Dials a number that the desktop host has received, for example from a clicked link. */
  async makePlatformCall(number: string): Promise<void> {
    try {
      await this.webphoneCallMethodsController.call({ number });
    } catch (error) {
      console.info('[WebphoneController.MakePlatformCall]:', error);
      // Only a call in progress is shown to the agent; other errors are just logged. Since errors
      // are caught here, the host listener can discard the promise.
      if (error instanceof WebphoneCallInProgressError) this.toast.openError(error.message);
    }
  }

  private listenToHost(): void {
    if (this.isListeningToHost) return;
    this.isListeningToHost = true;
    // Where there is no desktop host, `ipcPlatform` is empty and nothing is subscribed.
    this.ipcPlatform?.onNumberTransferred((number) => void this.makePlatformCall(number));
  }
}
