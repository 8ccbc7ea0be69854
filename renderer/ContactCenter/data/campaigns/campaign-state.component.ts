/*
 * Shows the state of a campaign as a tinted icon, with a text label in the full variant. The table
 * of tints drives both the color and the label: a state without an entry gets the warning tint,
 * and its label becomes "Incomplete" unless it is "Preparing". That state has a loader in place of
 * the icon box, so its tint is never visible.
 */
import { Component, computed, input } from '@angular/core';
import {
  IconCheckComponent,
  IconPauseComponent,
  IconPencilComponent,
  IconPhoneComponent,
  IconXCircleComponent,
} from '@ui-kit/icons/icons.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';
import { IconLeverArmComponent, IconScheduledComponent } from './campaign-icons.component';
import type { CampaignState } from './campaign.model';

/**
 * These names are used as CSS classes on the icon box.
 */
type Tint = 'secondary' | 'dark' | 'accent' | 'neutral' | 'warning';

/** "Draft" and "Incomplete" are missing, because both are shown as a warning: "Incomplete". */
const tints: Partial<Record<CampaignState, Tint>> = {
  Completed: 'secondary',
  Expired: 'dark',
  Paused: 'secondary',
  Ready: 'dark',
  Running: 'accent',
  Scheduled: 'secondary',
  Archived: 'neutral',
};

/**
 * Without the visible label, the host element itself gets the role of an image and the label as
 * its accessible name. The full variant needs neither, as its text can be read directly.
 */
@Component({
  selector: 'app-campaign-state',
  imports: [
    IconCheckComponent,
    IconLeverArmComponent,
    IconPauseComponent,
    IconPencilComponent,
    IconPhoneComponent,
    IconScheduledComponent,
    IconXCircleComponent,
    InlineLoaderSComponent,
  ],
  template: `
    @if (state() === 'Preparing') {
      <app-inline-loader-s />
    } @else {
      <span class="box" [class]="tint()">
        @switch (state()) {
          @case ('Completed') {
            <app-icon-check />
          }
          @case ('Expired') {
            <app-icon-check />
          }
          @case ('Paused') {
            <app-icon-pause />
          }
          @case ('Ready') {
            <app-icon-lever-arm />
          }
          @case ('Running') {
            <app-icon-phone type="filled" />
          }
          @case ('Scheduled') {
            <app-icon-scheduled />
          }
          @case ('Archived') {
            <app-icon-x-circle type="filled" />
          }
          @default {
            <app-icon-pencil type="filled" />
          }
        }
      </span>
    }
    @if (variant() === 'full') {
      <span>{{ label() }}</span>
    }
  `,
  styleUrl: './campaign-state.component.scss',
  host: {
    '[attr.role]': `variant() === 'full' ? null : 'img'`,
    '[attr.aria-label]': `variant() === 'full' ? null : label()`,
  },
})
export class CampaignStateComponent {
  readonly state = input.required<CampaignState>();
  /** "minified" leaves out the label. */
  readonly variant = input<'full' | 'minified'>('full');

  protected readonly tint = computed(() => tints[this.state()] ?? 'warning');
  /**
   * For "Draft" there is no tint, so the result is "Incomplete", next to the pencil of the default
   * case. A new state needs an entry in `tints`, or it is shown the same way.
   */
  protected readonly label = computed(() => {
    const state = this.state();
    return state === 'Preparing' || tints[state] ? state : 'Incomplete';
  });
}
