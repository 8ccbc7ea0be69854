/*
 * Draws a participant's role and call result as a small coloured badge. `describeParticipant`
 * makes every decision, and the template only maps its result: the kind selects the icon, the
 * state becomes the CSS class that sets the colours, and the tooltip also serves as the accessible
 * label. The state names must therefore match the class names in the styles. A kind without its
 * own case, such as "unknown", falls through to the warning icon, so a newly added kind would show
 * that icon without any error until it gets a case.
 */
import { Component, computed, input } from '@angular/core';
import {
  IconCloseComponent,
  IconHangUpComponent,
  IconPhoneComponent,
  IconPlusComponent,
  IconSandClockComponent,
  IconVoiceMailComponent,
  IconWarningComponent,
} from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import {
  IconArrowRightComponent,
  IconCallComponent,
  IconMergeRightComponent,
  IconMoonComponent,
} from '../../icons/results-icons.component';
import { describeParticipant, type Participant } from './participant.model';

/** Shows which role a person had in a call, and whether the person was reached. */
@Component({
  selector: 'app-participant-icon',
  imports: [
    IconArrowRightComponent,
    IconCallComponent,
    IconCloseComponent,
    IconHangUpComponent,
    IconMergeRightComponent,
    IconMoonComponent,
    IconPhoneComponent,
    IconPlusComponent,
    IconSandClockComponent,
    IconVoiceMailComponent,
    IconWarningComponent,
    TooltipDirective,
  ],
  template: `
    <span
      class="badge"
      role="img"
      [class]="mark().state"
      [attr.aria-label]="mark().tooltip"
      [appTooltip]="mark().tooltip"
      [appTooltipShowDelay]="500"
    >
      @switch (mark().kind) {
        @case ('consultation') {
          <app-icon-plus size="small" />
        }
        @case ('transfer') {
          <app-icon-arrow-right />
        }
        @case ('merged') {
          <app-icon-merge-right />
        }
        @case ('voicemail') {
          <app-icon-voice-mail type="filled" />
        }
        @case ('connected') {
          <app-icon-phone type="filled" />
        }
        @case ('no-response') {
          <app-icon-sand-clock type="filled" />
        }
        @case ('declined') {
          <app-icon-close />
        }
        @case ('abandoned') {
          <app-icon-hang-up type="filled" />
        }
        @case ('dnd') {
          <app-icon-moon />
        }
        @case ('busy') {
          <app-icon-call type="filled" />
        }
        @default {
          <app-icon-warning type="filled" />
        }
      }
    </span>
  `,
  styles: `
    .badge {
      display: flex;
      align-items: center;
      justify-content: center;
      width: 20px;
      height: 20px;
      padding: 4px;
      border-radius: var(--radius-s);
    }
    .success {
      color: var(--color-primary-220);
      background: var(--color-accent-120);
    }
    .failed {
      color: var(--color-primary-100);
      background: var(--color-warn-130);
    }
    .uncertain {
      color: var(--color-primary-100);
      background: var(--color-primary-190);
    }
  `,
})
export class ParticipantIconComponent {
  readonly item = input.required<Participant>();

  /**
   * One mark feeds the icon, the colour and the label, so the three can't disagree. For example,
   * the role "TRANSFER_RECEIVER" with the status "AGENT_BUSY" gives the arrow icon in the "failed"
   * colours with the tooltip "Missed call transfer".
   */
  protected readonly mark = computed(() => describeParticipant(this.item()));
}
