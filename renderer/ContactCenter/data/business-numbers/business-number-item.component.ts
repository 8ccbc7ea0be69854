/*
 * Renders one business number as its label, its formatted phone number and, for a deleted number,
 * an icon. Without a number it shows a dash instead. The inputs feed the template directly, apart
 * from the tooltip text, which is escaped first, and the deleted state, which comes from the
 * shared rule in `isDeletedNumber`.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { DeletedIconComponent } from '@ui-kit/badges/deleted-icon.component';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import type { BusinessNumber } from './business-number.model';
import { isDeletedNumber } from './business-number-rules.model';

/** Shows a business number and its label on one line, or on two if `wide` is set. */
@Component({
  selector: 'app-business-number-item',
  imports: [CutTextDirective, DeletedIconComponent, PhonePipe, TooltipDirective],
  template: `
    @if (businessNumber(); as number) {
      <div
        class="item"
        [class.wide]="wide()"
        [class.small]="fontSize() === 'sm'"
        [appTooltip]="markup()"
      >
        <span
          class="text"
          id-test="bn-label"
          appCutText
          [appTooltipDisabled]="!!tooltip()"
          [class.accent]="accentLabel()"
          >{{ number.label }}</span
        >
        <span class="text number" id-test="bn-number">{{ number.number | phone }}</span>
        @if (isDeleted()) {
          <app-deleted-icon />
        }
      </div>
    } @else {
      <b class="nothing">&#32;―&#32;</b>
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    .item {
      display: flex;
      align-items: center;
      gap: var(--space-s);
    }
    .text {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .accent {
      font-weight: 600;
    }
    .small .number {
      font: var(--text-small);
    }
    .nothing {
      color: var(--text-muted);
    }

    // Keeps the icon of a deleted number on the first line, next to the label.
    .wide {
      display: grid;
      grid-template-columns: auto 1fr;
      gap: 0 var(--space-xs);

      .number {
        grid-area: 2 / 1 / 3 / -1;
        color: var(--text-muted);
      }
    }
  `,
})
export class BusinessNumberItemComponent {
  /**
   * Null and undefined are both accepted and lead to the dash.
   */
  readonly businessNumber = input<BusinessNumber | null>();
  /**
   * `booleanAttribute` lets a parent write the bare attribute `wide` instead of binding `true`.
   * The same goes for `accentLabel`.
   */
  readonly wide = input(false, { transform: booleanAttribute });
  readonly accentLabel = input(false, { transform: booleanAttribute });
  readonly fontSize = input<'sm' | 'md'>('md');
  /**
   * Covers the whole item. While it is set, the label's own tooltip is disabled through
   * `appTooltipDisabled`, so the two don't compete.
   */
  readonly tooltip = input('');

  /**
   * Callers pass plain text, because it is escaped here before it reaches `appTooltip`.
   */
  protected readonly markup = computed(() => escapeHtml(this.tooltip()));
  protected readonly isDeleted = computed(() => {
    const number = this.businessNumber();
    // The check for a number has to come first, since `isDeletedNumber` destructures its argument
    // and would throw on null.
    return !!number && isDeletedNumber(number);
  });
}
