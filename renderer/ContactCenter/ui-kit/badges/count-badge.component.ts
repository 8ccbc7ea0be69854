/*
 * Shows a count, optionally followed by a total, as in "3 of 8", with the look chosen by host
 * classes.
 */
import { Component, input } from '@angular/core';

@Component({
  selector: 'app-count-badge',
  template: `{{ current() }}
    @if (total()) {
      <span class="of"> of </span>{{ total() }}
    }`,
  styleUrl: './count-badge.component.scss',
  host: {
    '[class]': 'color() + " " + size()',
    '[class.empty]': 'current() === 0',
    '[class.stretched]': '(current() ?? 0) > 9 || total() !== null',
  },
})
export class CountBadgeComponent {
  /**
   * Null shows no number and, unlike 0, does not set `empty`. From 10 on, the class `stretched` is
   * added.
   */
  readonly current = input<number | null>(null);
  readonly total = input<number | null>(null);
  readonly color = input<'light' | 'dark' | 'accent'>('light');
  readonly size = input<'large' | 'small'>('large');
}
