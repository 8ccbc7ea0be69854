import { inject, Service } from '@angular/core';
import { defer, distinctUntilChanged, filter, firstValueFrom, map, type Observable } from 'rxjs';
import type { StoreStatus } from '../store/base-store';
import { StoreQuery } from '../store/store-query';
import {
  isConfigDocument,
  type AccessControlInfo,
  type ConfigDocument,
  type Endpoints,
  type InstanceSettings,
  type ResellerPolicies,
  type SubscriptionLimits,
  type SupportInfo,
  type TimeZone,
  type VoiceRules,
  type WebphoneConnectionConfig,
  type WebRtcLineConfig,
} from './config-document.model';
import { ConfigStore } from './config.store';

type ConfigState = Partial<ConfigDocument> & StoreStatus;

/**
 * Provides the configuration document. The first subscription starts the load, and subscribers get
 * an error if the load fails. `select()` without an argument is different: it never starts a load,
 * and immediately emits the current state.
 */
@Service()
export class ConfigStateQuery extends StoreQuery<Partial<ConfigDocument>> {
  private readonly configStore = inject(ConfigStore);

  readonly $config = this.select((document) => document);
  readonly $auth = this.select('authInfo');
  readonly $profile = this.select('profile');
  readonly $userGuid = this.select(({ profile }) => profile.userGuid);
  readonly $managerInfo = this.select('managerInfo');
  readonly $managementSettings = this.select('teamManagementSettings');
  readonly $usersBatchLimit = this.select(
    ({ teamManagementSettings }) => teamManagementSettings.userOperationSizeLimit,
  );
  readonly $subscriptionLimits = this.select('subscriptionLimits');
  readonly $product = this.select('product');
  readonly $support = this.select('support');
  readonly $resellerPolicies = this.select('resellerPolicies');
  readonly $onboardingInfo = this.select('onboardingInfo');
  readonly isEmergencyAddressRequired$ = this.select(
    ({ webPhoneSettings }) => webPhoneSettings.isEmergencyAddressRequired,
  );
  readonly $emergencyConfig = this.select(({ webPhoneSettings }) => webPhoneSettings.emergency);
  readonly $webphoneRingFile = this.select(
    ({ webPhoneSettings }) => webPhoneSettings.webPhoneRingtone,
  );
  readonly $webphoneCallScreening = this.select(
    ({ webPhoneSettings }) => webPhoneSettings.callScreening,
  );
  readonly $loading = this.selectLoading();

  constructor() {
    super(inject(ConfigStore));
  }

  /** Undefined before the document is loaded. */
  get subscriptionLimits(): SubscriptionLimits | undefined {
    return this.getValue().subscriptionLimits;
  }

  override select(): Observable<ConfigState>;
  override select<Key extends keyof ConfigDocument>(key: Key): Observable<ConfigDocument[Key]>;
  override select<Value>(project: (document: ConfigDocument) => Value): Observable<Value>;
  override select(projection?: keyof ConfigDocument | ((document: ConfigDocument) => unknown)) {
    const includesStateBeforeLoad = projection === undefined;
    if (includesStateBeforeLoad) return super.select();
    const project =
      typeof projection === 'function'
        ? projection
        : (document: ConfigDocument) => document[projection];
    const loadingState$ = defer(() => {
      void this.configStore.init();
      return super.select();
    });
    return loadingState$.pipe(
      filter(({ loading }) => !loading),
      map((state) => {
        if (!isConfigDocument(state)) throw state.error;
        return project(state);
      }),
      distinctUntilChanged(),
    );
  }

  selectSubscriptionLimits(): Observable<SubscriptionLimits> {
    return this.$subscriptionLimits;
  }

  selectCreatedDate(): Observable<string> {
    return this.select(({ subscriptionLimits }) => subscriptionLimits.CreatedDateTime);
  }

  selectInstanceSettings(): Observable<InstanceSettings> {
    return this.select('instanceSettings');
  }

  selectVoiceRules(): Observable<VoiceRules> {
    return this.select('voiceRules');
  }

  selectUserTimezone(): Observable<string> {
    return this.select(({ profile }) => profile.timezone_id);
  }

  selectTimezones(): Observable<TimeZone[]> {
    return this.select('timeZones');
  }

  getEndpoints(): Observable<Endpoints> {
    return this.select('endpoints');
  }

  getAccessControl(): Promise<AccessControlInfo> {
    return firstValueFrom(this.select('accessControl'));
  }

  getSubscriptionLimits(): Promise<SubscriptionLimits> {
    return firstValueFrom(this.$subscriptionLimits);
  }

  getSupportInfo(): Promise<SupportInfo> {
    return firstValueFrom(this.$support);
  }

  getResellerPolicies(): Promise<ResellerPolicies | undefined> {
    return firstValueFrom(this.$resellerPolicies);
  }

  getWebphoneConnectionConfig(): Promise<WebphoneConnectionConfig> {
    return firstValueFrom(this.select(({ webPhoneSettings }) => webPhoneSettings.connectionConfig));
  }

  getWebphoneLineConfig(): Promise<WebRtcLineConfig> {
    return firstValueFrom(this.select(({ webPhoneSettings }) => webPhoneSettings.webRTCLineConfig));
  }
}
