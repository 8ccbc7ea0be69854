/*
 * Decides which of two stacked figures to show and leaves their formatting to
 * `NumberValueComponent`. "N/A" replaces both figures only if neither is defined. Otherwise the
 * main figure is always rendered, and below it comes a dash for an ignored zero, the second value,
 * or nothing.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { isDefined } from '@core/utils/value-utils.model';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { NumberValueComponent } from './number-value.component';
import type { NumberValue } from './number-value.model';

/** Shows a number, with an optional second value below it, such as the trend. */
@Component({
  selector: 'app-number-cell',
  imports: [NumberValueComponent, TooltipDirective],
  template: `
    <span
      class="figures"
      appTooltipPosition="right"
      [appTooltip]="tooltipText()"
      [appTooltipDisabled]="!tooltipEnabled()"
    >
      @if (isEmpty()) {
        <i [class.tooltip-dashed]="tooltipEnabled()">N/A</i>
      } @else {
        <app-number-value [value]="value()" />
        @if (isIgnoredZero()) {
          <span class="additional">&#32;—&#32;</span>
        } @else if (hasAdditionalValue()) {
          <app-number-value class="additional" [value]="additionalValue()" />
        }
      }
    </span>
  `,
  styleUrl: './figures.scss',
})
export class NumberCellComponent {
  readonly value = input<NumberValue | number | null>();
  readonly additionalValue = input<NumberValue | number | null>();
  readonly ignoreZeroAdditionalValue = input(false, { transform: booleanAttribute });
  /**
   * Also gives "N/A" its dashed style, as a hint that there is a tooltip.
   */
  readonly tooltipEnabled = input(false, { transform: booleanAttribute });
  readonly tooltipText = input('');

  protected readonly hasAdditionalValue = computed(() => isDefined(this.additionalValue()));
  /**
   * A second value alone is enough to leave the "N/A" state: with `value` null and
   * `additionalValue` 5, the cell shows "-" above 5.
   */
  protected readonly isEmpty = computed(
    () => !isDefined(this.value()) && !this.hasAdditionalValue(),
  );
  /**
   * The template tests this before `hasAdditionalValue`, because a zero is a defined value too and
   * would otherwise be printed as 0.
   */
  protected readonly isIgnoredZero = computed(() => {
    const additional = this.additionalValue();
    // Both 0 and `{ value: 0 }` give 0 here. The `?.` is needed because `typeof null` is also
    // "object".
    const number = typeof additional === 'object' ? additional?.value : additional;
    return this.ignoreZeroAdditionalValue() && number === 0;
  });
}
