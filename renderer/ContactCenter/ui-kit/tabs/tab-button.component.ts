/*
 * Turns a native button into a tab whose look and state come entirely from its inputs. It has no
 * outputs, so the parent listens for the button's own click event and decides what is selected.
 * The tab list's arrow keys find these buttons by their `tab` role and read the native `disabled`
 * property to skip some.
 */
import { NgComponentOutlet } from '@angular/common';
import { booleanAttribute, Component, input } from '@angular/core';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import type { TabIcon, TabVariant } from './tab-list.model';

@Component({
  selector: 'button[app-tab-button]',
  imports: [CountBadgeComponent, NgComponentOutlet],
  templateUrl: './tab-button.component.html',
  styleUrl: './tab-button.component.scss',
  host: {
    role: 'tab',
    '[id]': 'id()',
    '[attr.aria-controls]': 'contentId()',
    '[attr.aria-selected]': 'selected()',
    '[class]': 'variant()',
    '[class.dark]': 'dark()',
    '[disabled]': 'disabled()',
  },
})
export class TabButtonComponent {
  readonly id = input.required<string>();
  readonly label = input.required<string>();
  readonly contentId = input.required<string>();
  /**
   * With null, Angular leaves out the `aria-selected` attribute altogether.
   */
  readonly selected = input<boolean | null>(null);
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly variant = input<TabVariant>('bordered');
  readonly dark = input(false, { transform: booleanAttribute });
  readonly icons = input<TabIcon[]>([]);
  readonly loading = input(false, { transform: booleanAttribute });
  readonly hasTooltip = input(false, { transform: booleanAttribute });
  readonly count = input<number | null>(null);
}
