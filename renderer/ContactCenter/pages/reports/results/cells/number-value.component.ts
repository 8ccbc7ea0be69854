/*
 * Accepts a plain number or a `NumberValue` and brings both into the object form first, so that
 * the text and the trend are derived from one shape. The trend drives the arrow and, through the
 * host classes, the colour.
 */
import { Component, computed, input } from '@angular/core';
import { formatNumberValue, type NumberValue } from './number-value.model';

/** Shows a number. An arrow and a colour show whether its trend is good or bad. */
@Component({
  selector: 'app-number-value',
  template: `
    @if (trend(); as trend) {
      <small class="arrow">{{ trend.isUp ? '▲' : '▼' }}</small>
    }
    {{ text() }}
  `,
  styles: `
    :host {
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
    :host(.positive) {
      color: var(--accent);
    }
    :host(.negative) {
      color: var(--text-error);
    }
    .arrow {
      font-size: 0.75em;
    }
  `,
  host: {
    '[class.positive]': 'trend()?.isPositive',
    '[class.negative]': 'trend()?.isPositive === false',
  },
})
export class NumberValueComponent {
  readonly value = input<NumberValue | number | null>();

  private readonly number = computed((): NumberValue => {
    const value = this.value();
    // The null check matters because `typeof null` is "object". So 12 becomes `{ value: 12 }`, and
    // null becomes `{ value: null }`, which is formatted as "-".
    return typeof value === 'object' && value !== null ? value : { value };
  });
  protected readonly text = computed(() => formatNumberValue(this.number()));
  protected readonly trend = computed(() => {
    const { value, showTrend, trendUp = false, trendPositive = false } = this.number();
    // Direction and judgement are independent, so a falling number can be positive. With
    // `showTrend` alone, both default to false, which gives a red "▼". Zero keeps its trend, but a
    // missing value gets neither arrow nor colour.
    return showTrend && value != null ? { isUp: trendUp, isPositive: trendPositive } : null;
  });
}
