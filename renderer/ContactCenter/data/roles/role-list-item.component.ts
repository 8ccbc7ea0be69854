/*
 * Shows one role as a row and offers its full name as a tooltip when the name doesn't fit. The
 * inputs drive the template; after rendering, an effect measures the name element and stores the
 * result in a signal for the tooltip.
 */
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  type ElementRef,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { IconProfileComponent } from '@ui-kit/icons/icons.component';
import {
  IconHeadsetComponent,
  IconNecktieComponent,
  IconSunglassesComponent,
} from './icons/role-icons.component';
import type { RoleListItem } from './role-list-item.model';
import { SupervisorBadgeComponent } from './supervisor-badge.component';

/** A row in the list of roles. The parent component handles clicks. */
@Component({
  selector: 'app-role-list-item',
  imports: [
    CountBadgeComponent,
    IconHeadsetComponent,
    IconNecktieComponent,
    IconProfileComponent,
    IconSunglassesComponent,
    MatTooltip,
    SupervisorBadgeComponent,
  ],
  templateUrl: './role-list-item.component.html',
  styleUrl: './role-list-item.component.scss',
  host: {
    '[class.selected]': 'selected()',
    '[attr.id-test]': '"role-item-" + role().id',
  },
})
export class RoleListItemComponent {
  readonly role = input.required<RoleListItem>();
  readonly selected = input(false, { transform: booleanAttribute });
  /** The number of users with the role. */
  readonly count = input<number | null>(null);

  /**
   * Required, so the template must always render an element with the reference `name`; reading the
   * query without one throws.
   */
  private readonly nameElement = viewChild.required<ElementRef<HTMLElement>>('name');
  /** The full name if it is cut off in the row, otherwise empty. */
  protected readonly tooltip = signal('');

  constructor() {
    // The widths are known only once the new name is in the DOM. The read phase comes after the
    // write phases, which avoids additional layout work.
    afterRenderEffect({
      read: () => {
        // Reading the role here makes the effect run again when the role changes.
        const { name } = this.role();
        const { clientWidth, scrollWidth } = this.nameElement().nativeElement;
        this.tooltip.set(clientWidth < scrollWidth ? name : '');
      },
    });
  }
}
