import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { rendererEnvironment } from '@core/environment/environment';
import { isResellerRole } from '@data/users/user-rules.model';
import { IconDangerComponent } from '@ui-kit/icons/icons.component';
import { isTalking } from '../../calls/call-rules.model';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { WebphoneError } from '../../state/webphone-error.model';
import { WebphoneStateQuery } from '../../state/webphone-state.query';
import { ClassicWebphoneService } from './classic-webphone.service';

/** Banner that explains why calls aren't possible and what the user can do about it. */
@Component({
  selector: 'app-webphone-error',
  imports: [IconDangerComponent],
  templateUrl: './webphone-error.component.html',
  styleUrl: './webphone-error.component.scss',
  host: { class: 'dark', role: 'alert' },
})
export class WebphoneErrorComponent {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  protected readonly classicWebphoneService = inject(ClassicWebphoneService);
  private readonly managerInfo = toSignal(inject(ConfigStateQuery).$managerInfo);

  protected readonly WebphoneError = WebphoneError;
  protected readonly environment = rendererEnvironment;
  protected readonly type = inject(WebphoneStateQuery).selectSignal(
    (query) => query.getValue().customError?.type,
  );
  /** During a call, the banner doesn't suggest a reload, because that would end the call. */
  protected readonly isTalking = inject(WebphoneCallQuery).selectSignal(
    (query) => query.getCount(isTalking) > 0,
  );
  protected readonly mayUseClassicWebphone = computed(() =>
    isResellerRole(this.managerInfo()?.managerRole ?? ''),
  );

  protected reportHelp(): void {
    this.analyticsService.sendEvent('Show_Article_Mic', this.analyticsScreen.value);
  }
}
