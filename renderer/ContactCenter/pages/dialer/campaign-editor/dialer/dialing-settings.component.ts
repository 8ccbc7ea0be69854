/*
 * Shows the dialing settings of one campaign mode and reports each change to the parent. It keeps
 * no copy of the settings: the shown values and locks are derived from the inputs, and an edit is
 * only emitted, so it becomes visible once the parent passes in new settings. The field
 * definitions, defaults and lock rules come from the fields model, which this class combines with
 * its current inputs.
 */
import { Component, computed, input, output, signal } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuItem } from '@angular/material/menu';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import type { CampaignMode } from '@data/campaigns/campaign.model';
import { DropdownInputComponent } from '@ui-kit/menus/dropdown-input.component';
import { OnboardingComponent } from '@ui-kit/onboarding/onboarding.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { DialingFieldComponent } from './dialing-field.component';
import {
  autoAnswerTime,
  DEFAULT_AUTO_ANSWER_TIME,
  type DialingField,
  type DialingSettings,
  fieldGroups,
  findLockReason,
  isProgressiveOrPredictive,
} from './dialing-fields.model';
import { modeTexts } from './mode-texts.model';

/**
 * How many calls the dialer can place at once for each agent. `undefined` lets the dialer decide.
 */
const callsPerAgentOptions: readonly (number | undefined)[] = [
  undefined,
  ...Array.from({ length: 10 }, (_, index) => index + 1),
];

@Component({
  selector: 'app-dialing-settings',
  imports: [
    DialingFieldComponent,
    DropdownInputComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    MatSlideToggle,
    OnboardingComponent,
    TooltipDirective,
  ],
  templateUrl: './dialing-settings.component.html',
  styleUrl: './dialing-settings.component.scss',
})
export class DialingSettingsComponent {
  readonly mode = input.required<CampaignMode>();
  readonly settings = input.required<DialingSettings>();
  readonly isInProgress = input.required<boolean>();
  /**
   * Carries only the changed keys, not the full settings. The receiver has to merge them into the
   * settings it holds.
   */
  readonly settingsChange = output<Partial<DialingSettings>>();

  protected readonly callsPerAgentOptions = callsPerAgentOptions;
  protected readonly autoAnswerTime = autoAnswerTime;
  protected readonly texts = computed(() => modeTexts[this.mode()]);
  protected readonly groups = computed(() => fieldGroups[this.mode()]);
  protected readonly hasAutoAnswer = computed(() => isProgressiveOrPredictive(this.mode()));
  /**
   * Must use the same test as `findLockReason`, or the switch and the lock of the timeout would
   * contradict each other.
   */
  protected readonly isAutoAnswerOn = computed(() => this.settings().autoAnswerTimeSecs != null);
  /**
   * While auto answer is off, the default of 2 seconds is shown, although no time is stored.
   */
  protected readonly shownAutoAnswerTime = computed(
    () => this.settings().autoAnswerTimeSecs ?? DEFAULT_AUTO_ANSWER_TIME,
  );
  /** The selected option. A stored number that isn't one of the options is shown as "Auto". */
  protected readonly callsPerAgent = computed(() =>
    callsPerAgentOptions.find((option) => option === this.settings().fixedDialingRate),
  );
  /** The feature whose title the user is hovering over. A tooltip explains what is new about it. */
  protected readonly hoveredFeature = signal<string | null>(null);

  /**
   * A default returned here is only displayed and isn't emitted. A stored 0 is kept, because `??`
   * replaces just null and undefined.
   */
  protected getValue({ key, defaultValue }: DialingField): number {
    return this.settings()[key] ?? defaultValue;
  }

  protected getLockReason(field: DialingField): string | null {
    return findLockReason(field, {
      mode: this.mode(),
      isInProgress: this.isInProgress(),
      settings: this.settings(),
    });
  }

  /**
   * A group counts as locked only if none of its fields can be edited. An empty list also gives
   * true.
   */
  protected isGroupLocked(fields: readonly DialingField[]): boolean {
    return fields.every((field) => this.getLockReason(field) !== null);
  }

  protected changeField({ key }: DialingField, value: number): void {
    this.settingsChange.emit({ [key]: value });
  }

  /**
   * Switching off emits the key with an explicit undefined, so that a merge by spreading replaces
   * the stored time. An empty change would leave it on. Switching on starts at the default again,
   * not at the time used earlier.
   */
  protected toggleAutoAnswer(isOn: boolean): void {
    this.settingsChange.emit({ autoAnswerTimeSecs: isOn ? DEFAULT_AUTO_ANSWER_TIME : undefined });
  }
}
