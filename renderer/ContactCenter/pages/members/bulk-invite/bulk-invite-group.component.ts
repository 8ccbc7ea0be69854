/*
 * Puts a heading with an optional counter badge above the content that the parent projects.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';

/** A section of the invitation form, with a title and an optional counter. */
@Component({
  selector: 'app-bulk-invite-group',
  imports: [CountBadgeComponent],
  template: `
    <header role="presentation" [class.sticky]="stickyHeader()">
      <h4>{{ header() }}</h4>
      @if (counter(); as counter) {
        <app-count-badge size="small" [current]="counter.current" [total]="counter.max" />
      }
    </header>
    <ng-content />
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-s);
    }
    header {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      padding: var(--space-s) 0;
      background: var(--surface-raised);
    }
    .sticky {
      position: sticky;
      top: 0;
      z-index: 1;
    }
  `,
})
export class BulkInviteGroupComponent {
  readonly header = input.required<string>();
  /**
   * Keeps the header at the top of the scroll area while the section's content moves behind its
   * background.
   */
  readonly stickyHeader = input(false, { transform: booleanAttribute });
  /**
   * Null hides the badge. A counter whose `current` is 0 is still shown, because the template
   * tests the object and not the number.
   */
  readonly counter = input<{ current: number; max: number } | null>(null);
}
