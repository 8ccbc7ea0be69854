/*
 * Provides an arrow icon for four directions, and a button that shows either this arrow or a
 * cross. The button hands its direction to the icon, which looks up the angle and rotates its
 * host, so one upward drawing serves all directions.
 */
import { Component, computed, input, signal } from '@angular/core';
import { chevronUp } from '@ui-kit/icons/drawings.model';
import { IconBaseDirective, iconTemplate } from '@ui-kit/icons/icon-base.directive';
import { IconCloseComponent } from '@ui-kit/icons/icons.component';

export type ChevronDirection = 'up' | 'right' | 'down' | 'left';
/**
 * Clockwise turns from the upward drawing. The transition runs between the plain numbers, so going
 * from up to left turns three quarters clockwise, not one quarter back.
 */
const angles: Record<ChevronDirection, string> = {
  up: '0deg',
  right: '90deg',
  down: '180deg',
  left: '270deg',
};

/** A chevron that turns smoothly when its direction changes. */
@Component({
  selector: 'app-icon-chevron',
  template: iconTemplate,
  styles: `
    :host {
      transition:
        rotate 0.2s ease,
        fill 0.2s ease;
    }
  `,
  host: { '[style.rotate]': 'angle()' },
})
export class IconChevronComponent extends IconBaseDirective {
  readonly direction = input<ChevronDirection>('up');

  protected readonly drawing = signal(chevronUp);
  protected readonly angle = computed(() => angles[this.direction()]);
}

/** The pill-shaped button that closes, collapses or expands a panel. */
@Component({
  selector: '[app-chevron]',
  imports: [IconChevronComponent, IconCloseComponent],
  template: `
    <span class="icon">
      @switch (icon()) {
        @case ('arrow') {
          <app-icon-chevron [direction]="direction()" />
        }
        @case ('close') {
          <app-icon-close type="filled" />
        }
      }
    </span>
  `,
  styleUrl: './chevron.component.scss',
  host: { '[class.light]': `theme() === 'light'`, '[class.dark]': `theme() === 'dark'` },
})
export class ChevronComponent {
  readonly theme = input<'light' | 'dark'>('light');
  readonly icon = input<'arrow' | 'close'>('arrow');
  /**
   * Read only in the `arrow` case, so it has no effect while the cross is shown.
   */
  readonly direction = input<ChevronDirection>('up');
}
