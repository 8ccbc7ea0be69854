import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { ConfigStateService } from '@core/config/config-state.service';
import { BaseStore } from '@core/store/base-store';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { firstValueFrom, type Subscription } from 'rxjs';
import { RINGTONES } from './ringtone.model';
import { WebphoneRingApiService } from './webphone-ring-api.service';
import type { WebphoneCustomError } from './webphone-error.model';
import { MediaController } from '../devices/media.controller';
import { WebphoneStorageService } from './webphone-storage.service';

/** Settings that never change. Volumes are percentages. */
const settings = {
  registerExpiresSec: 300,
  /** Seconds after which an unanswered incoming call ends. */
  noAnswerTimeout: 305,
  /** The longest pause between attempts to reconnect. */
  connectionRecoveryIntervalSec: 30,
  /** The interval at which the connection is checked. */
  wsConnectionTimeoutSec: 20,
  audioDir: 'assets/audio/rings/',
  defaultRingVolume: 50,
  defaultRingName: 'Default',
  defaultSpeakerVolume: 50,
  /** The gain factor at 100 percent. */
  microphoneMaxGain: 3,
  defaultMicrophoneGain: 50,
};

export type WebphoneStoreState = typeof settings & {
  /** The business number that other people see when the user calls them. */
  businessNumber: string | null;
  /** The first configured proxy, as "host" or "host:port". SIP addresses contain this proxy. */
  webRtcProxy: string | null;
  /** The id of the timer that checks the connection. */
  checkTimer: number | null;
  /** Plays the ringtones. */
  audioElement: HTMLAudioElement | null;
  ringName: string;
  /** Whether calls switch devices when the user chooses another microphone or speaker. */
  isEmbedded: boolean;
  customError: WebphoneCustomError | null;
  customErrorTimer: number | null;
};

@Service()
export class WebphoneStore extends BaseStore<WebphoneStoreState> {
  private readonly mediaController = inject(MediaController);
  private readonly webphoneStorageService = inject(WebphoneStorageService);
  private readonly webphoneRingApiService = inject(WebphoneRingApiService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly configStateService = inject(ConfigStateService);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly untilDestroyed = takeUntilDestroyed<readonly BusinessNumber[]>();
  private isRingNameKnown = false;
  private businessNumbersSubscription: Subscription | null = null;

  constructor() {
    super(
      {
        ...settings,
        businessNumber: null,
        webRtcProxy: null,
        checkTimer: null,
        audioElement: null,
        ringName: settings.defaultRingName,
        isEmbedded: false,
        customError: null,
        customErrorTimer: null,
        loading: true,
      },
      { name: 'webphone' },
    );
  }

  /**
   * Loads the user's ringtone, and starts to keep the business number up to date. Can be called
   * again after a failure.
   */
  async init(): Promise<boolean> {
    this.setLoading(true);
    this.insertRingPlayer();
    this.watchBusinessNumbers();
    if (!this.isRingNameKnown) this.isRingNameKnown = await this.readRingName();
    this.setLoading(false);
    return this.isRingNameKnown;
  }

  private insertRingPlayer(): void {
    const { audioElement, defaultRingVolume } = this.getValue();
    if (audioElement) return;
    const volumePercent = this.webphoneStorageService.getRingVolume() ?? defaultRingVolume;
    this.update({
      audioElement: this.mediaController.insertAudioElement({
        id: 'webphone-player',
        idTest: 'webphone-audio-player',
        volume: volumePercent / 100,
      }),
    });
  }

  private async readRingName(): Promise<boolean> {
    try {
      const file = await firstValueFrom(this.configStateQuery.$webphoneRingFile);
      const storedRing = RINGTONES.find((ring) => ring.file === file);
      const ring = storedRing ?? (await this.saveDefaultRing());
      this.update({ ringName: ring.name });
      return true;
    } catch (error) {
      console.error('[WebphoneStore.readRingName]:', error);
      return false;
    }
  }

  private async saveDefaultRing() {
    const ring = RINGTONES.find(({ name }) => name === settings.defaultRingName);
    if (!ring) throw new Error(`There is no ring ${settings.defaultRingName}`);
    await this.webphoneRingApiService.setRing(ring.file);
    this.configStateService.updateRingFile(ring.file);
    return ring;
  }

  private watchBusinessNumbers(): void {
    if (this.businessNumbersSubscription) return;
    this.businessNumbersSubscription = this.businessNumbersQuery.withLoading
      .selectBusinessNumbersForCall()
      .pipe(this.untilDestroyed)
      .subscribe((numbers) => void this.chooseBusinessNumber(numbers));
  }

  /**
   * Keeps the current business number if the user may still call from it. Otherwise, chooses the
   * last used number, or else the first one.
   */
  private async chooseBusinessNumber(numbers: readonly BusinessNumber[]): Promise<void> {
    const lastUsedNumber = await firstValueFrom(this.businessNumbersQuery.lastUsedNumber$);
    const currentNumber = this.getValue().businessNumber;
    const allowedNumber =
      numbers.find(({ number }) => number === currentNumber) ??
      numbers.find(({ number }) => number === lastUsedNumber?.number) ??
      numbers[0];
    this.update({ businessNumber: allowedNumber?.number ?? null });
  }
}
