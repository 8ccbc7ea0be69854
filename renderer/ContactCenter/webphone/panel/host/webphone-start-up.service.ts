import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { BrowserNotificationController } from '@core/notifications/browser-notification.controller';
import { filterDefined } from '@core/utils/stream-operators.model';
import { combineLatest, distinctUntilChanged, map } from 'rxjs';
import { WebphoneErrorController } from '../../controllers/webphone-error.controller';
import { WebphoneController } from '../../controllers/webphone.controller';
import { MediaDevicesStateQuery } from '../../devices/media-devices-state.query';
import { MediaDevicesController } from '../../devices/media-devices.controller';
import { WebphoneError } from '../../state/webphone-error.model';
import { WebphoneStateQuery } from '../../state/webphone-state.query';

type Situation = { isMicrophoneAllowed: boolean; isManaged: boolean; hasInputDevice: boolean };

const startUpErrors: readonly (WebphoneError | undefined)[] = [
  WebphoneError.NotAllowedMicrophone,
  WebphoneError.ManageViewNotAllowed,
];

/**
 * Connects the softphone when its panel opens and a microphone is available. If the softphone can't
 * be used, shows the reason.
 */
@Service({ autoProvided: false })
export class WebphoneStartUp {
  private readonly webphoneController = inject(WebphoneController);
  private readonly webphoneErrorController = inject(WebphoneErrorController);
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly mediaDevicesController = inject(MediaDevicesController);
  private readonly mediaStateQuery = inject(MediaDevicesStateQuery);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly browserNotificationController = inject(BrowserNotificationController);
  private readonly untilDestroyed = takeUntilDestroyed<Situation>();

  init(): void {
    void this.browserNotificationController.getNotificationPermission(); // Asks the user if needed
    void this.mediaDevicesController.getPermissions();
    combineLatest({
      isMicrophoneAllowed: this.mediaStateQuery
        .select('isMicrophoneAllowed')
        .pipe(filterDefined(), distinctUntilChanged()),
      isManaged: this.configStateQuery.$managerInfo.pipe(map((managerInfo) => !!managerInfo)),
      hasInputDevice: this.mediaStateQuery.selectAudioInputDevice().pipe(
        map((device) => !!device),
        distinctUntilChanged(),
      ),
    })
      .pipe(this.untilDestroyed)
      .subscribe((situation) => this.updateErrorAndConnect(situation));
  }

  private updateErrorAndConnect({
    isMicrophoneAllowed,
    isManaged,
    hasInputDevice,
  }: Situation): void {
    if (isManaged) {
      this.showError(WebphoneError.ManageViewNotAllowed);
      return;
    }
    const hasMicrophone = isMicrophoneAllowed && hasInputDevice;
    if (hasMicrophone) {
      this.clearStartUpError();
      this.connect();
      return;
    }
    this.showError(WebphoneError.NotAllowedMicrophone);
    if (hasInputDevice) void this.mediaDevicesController.getPermissions();
  }

  private connect(): void {
    if (this.webphoneStateQuery.isConnected) return;
    this.webphoneController
      .connect({ register: true, sync: true })
      .catch((error: unknown) => console.error('[WebphoneStartUp.connect]:', error));
  }

  private showError(type: WebphoneError): void {
    this.webphoneErrorController.error({ type, duration: 'permanently' });
  }

  /**
   * Hides an error that prevented the softphone from starting. If the connection is lost, shows the
   * connection error again, because the start-up error may have replaced it.
   */
  private clearStartUpError(): void {
    const { customError } = this.webphoneStateQuery.getValue();
    const isStartUpError = startUpErrors.includes(customError?.type);
    if (!isStartUpError) return;
    const { userAgent, isConnected } = this.webphoneStateQuery;
    const isConnectionLost = !!userAgent && !isConnected;
    if (isConnectionLost) this.showError(WebphoneError.Connection);
    else this.webphoneErrorController.resetError();
  }
}
