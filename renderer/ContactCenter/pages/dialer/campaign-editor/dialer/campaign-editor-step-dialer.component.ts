/*
 * Shows the dialer settings of the edited campaign and sends each change to the editor service.
 * Settings are kept separately for each mode key: settingsByMode gives the key for the shown mode,
 * and both reading and updating go through it. Right after a change of mode, the campaign already
 * has the new mode, while previousMode keeps the form on the old one. An effect completes the
 * settings whenever the campaign changes.
 */
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { deepEqual } from '@core/utils/object-utils.model';
import { isCampaignInProgress, settingsByMode } from '@data/campaigns/campaign-rules.model';
import type { CampaignMode, DialerSettings } from '@data/campaigns/campaign.model';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { CampaignEditorAnalytics } from '../../analytics/campaign-editor-analytics';
import { CampaignEditorQuery } from '../state/campaign-editor.query';
import { CampaignEditorService } from '../state/campaign-editor.service';
import { DialerModeComponent } from './dialer-mode.component';
import { completeDialerSettings, type DialingSettings } from './dialing-fields.model';
import { DialingSettingsComponent } from './dialing-settings.component';
import type { RetryDefaults } from './dispositions/assignment-form.model';
import { DispositionListsComponent } from './dispositions/disposition-lists.component';

/**
 * A frame callback runs before the browser paints. The timeout moves the work to a later task, so
 * that it doesn't hold up that paint.
 */
const runAfterNextFrame = (callback: () => void) =>
  requestAnimationFrame(() => setTimeout(callback));

/** The step where the user sets how the campaign dials and what it does after each call outcome. */
@Component({
  selector: 'app-campaign-editor-step-dialer',
  imports: [
    DialerModeComponent,
    DialingSettingsComponent,
    DispositionListsComponent,
    ScrollableContainerComponent,
  ],
  templateUrl: './campaign-editor-step-dialer.component.html',
  styleUrl: './campaign-editor-step-dialer.component.scss',
})
export class CampaignEditorStepDialerComponent {
  readonly loading = input(false, { transform: booleanAttribute });

  private readonly campaignEditorQuery = inject(CampaignEditorQuery);
  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly campaignEditorAnalytics = inject(CampaignEditorAnalytics);

  protected readonly campaign = toSignal(this.campaignEditorQuery.selectUpdate());
  protected readonly isInProgress = computed(() => {
    const campaign = this.campaign();
    return !!campaign && isCampaignInProgress(campaign.state);
  });
  /** Set right after a click on a mode, while the form still shows the previous mode. */
  protected readonly previousMode = signal<CampaignMode | null>(null);
  /** The campaign with the mode that the form shows. */
  protected readonly shownCampaign = computed(() => {
    const campaign = this.campaign();
    const previousMode = this.previousMode();
    return campaign && previousMode ? { ...campaign, mode: previousMode } : campaign;
  });
  /**
   * Follows the shown mode, so until previousMode is cleared, reads and updates both use the
   * settings of the mode on screen.
   */
  private readonly settingsKey = computed(() => {
    const campaign = this.shownCampaign();
    return campaign && settingsByMode[campaign.mode];
  });
  /**
   * Null means that there is no campaign yet, while an empty object means that nothing is stored
   * for the shown mode.
   */
  protected readonly settings = computed((): DialingSettings | null => {
    const settingsKey = this.settingsKey();
    return settingsKey ? (this.campaign()?.dialerSettings[settingsKey] ?? {}) : null;
  });
  /**
   * An update creates a new settings object even if these two numbers stay the same. The deep
   * comparison then keeps the previous result, so that its consumers aren't notified.
   */
  protected readonly retryDefaults = computed(
    (): RetryDefaults => {
      const { defaultRetryPeriodSecs = 0, maxAttemptsPerRecord = 0 } = this.settings() ?? {};
      return { retryPeriodSecs: defaultRetryPeriodSecs, maxAttempts: maxAttemptsPerRecord };
    },
    { equal: deepEqual },
  );

  constructor() {
    effect(() => {
      const campaign = this.campaign();
      if (!campaign) return;
      const completeSettings = completeDialerSettings(campaign);
      // Compares references, so completeDialerSettings must return the same object if nothing is
      // missing. Otherwise, each write would change the campaign and run this effect again without
      // end.
      if (completeSettings !== campaign.dialerSettings) {
        this.campaignEditorService.setDialerSettings(completeSettings);
      }
    });
  }

  /**
   * Changes the mode immediately, because the user may save right after the click. The form shows
   * the new mode's settings after the next frame, so that the radio button responds sooner.
   */
  protected onModeChanged(mode: CampaignMode): void {
    // Must be read before setMode changes the campaign. If the user clicks B and then C while A is
    // still shown, the second click stores A again, so the form goes straight from A to C.
    this.previousMode.set(this.shownCampaign()?.mode ?? null);
    this.campaignEditorService.setMode(mode);
    runAfterNextFrame(() => this.previousMode.set(null));
  }

  protected updateSettings(change: Partial<DialingSettings>): void {
    const settingsKey = this.settingsKey();
    // The current settings are spread first, because update replaces the whole entry under this
    // key. Passing only the change would drop the mode's other settings.
    if (settingsKey) this.update({ [settingsKey]: { ...this.settings(), ...change } });
  }

  protected toggleDetection(answeringMachineDetection: boolean): void {
    this.update({ answeringMachineDetection });
    this.campaignEditorAnalytics.sendChangingAMDStatus(answeringMachineDetection);
  }

  /**
   * Merges only the top level: keys missing from the change keep their values, but a nested object
   * is replaced as a whole.
   */
  protected update(change: DialerSettings): void {
    const settings = this.campaign()?.dialerSettings;
    this.campaignEditorService.setDialerSettings({ ...settings, ...change });
  }
}
