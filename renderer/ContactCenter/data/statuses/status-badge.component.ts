import { booleanAttribute, Component, computed, input } from '@angular/core';
import { IconPencilComponent, IconPhoneComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { InnerPresence } from './main-status.model';
import { ShownStatusDirective } from './shown-status.directive';

/**
 * The sizes are 24 px and 16 px. "adaptive" uses one of them, depending on the width of the window.
 */
export const StatusBadgeSize = { Large: 'large', Medium: 'medium', Adaptive: 'adaptive' } as const;
export type StatusBadgeSize = (typeof StatusBadgeSize)[keyof typeof StatusBadgeSize];

const statusClasses: Record<InnerPresence, string> = {
  available: 'status-available',
  dnd: 'status-dnd',
  onCall: 'status-talking',
  wrapUp: 'status-wrap-up',
  outboundCallsOnly: 'status-outbound-only',
  offline: 'status-offline',
};
/** For offline users, the badge is a ring in the colour of the presence that they have chosen. */
const innerStatusClasses: Partial<Record<InnerPresence, string>> = {
  available: 'inner-status-available',
  dnd: 'inner-status-dnd',
  outboundCallsOnly: 'inner-status-outbound-only',
};

/**
 * A dot in the colour of the status, or a thin bar if `inline` is set. The edge of the dot should
 * have the colour of the background, which containers can set with
 * `--availability-status-border-color`.
 */
@Component({
  selector: 'app-status-badge',
  imports: [IconPencilComponent, IconPhoneComponent, TooltipDirective],
  templateUrl: './status-badge.component.html',
  styleUrl: './status-badge.component.scss',
  host: {
    role: 'img',
    '[attr.aria-label]': 'title()',
    '[class]': 'classes()',
    '[class.dark]': 'dark()',
    '[class.inline]': 'inline()',
  },
})
export class StatusBadgeComponent extends ShownStatusDirective {
  readonly size = input<StatusBadgeSize>('medium');
  readonly dark = input(false, { transform: booleanAttribute });
  readonly tooltipDisabled = input(false, { transform: booleanAttribute });
  readonly inline = input(false, { transform: booleanAttribute });

  protected readonly classes = computed(() => {
    const presence = this.shownStatus()?.systemPresence;
    const innerPresence = presence === 'offline' && this.innerPresence();
    return [
      this.size(),
      presence && statusClasses[presence],
      innerPresence && innerStatusClasses[innerPresence],
    ].filter(Boolean);
  });
}
