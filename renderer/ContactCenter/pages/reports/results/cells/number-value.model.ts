import { formatNumber } from '@angular/common';

/** A figure with the way in which it is shown. */
export type NumberValue = {
  value?: number | null;
  type?: 'number' | 'percent';
  /** Shows "+" before numbers above zero. */
  alwaysShowSign?: boolean;
  /** Shows an arrow, and whether the change is good. */
  showTrend?: boolean;
  trendUp?: boolean;
  trendPositive?: boolean;
};

/** Returns a text such as "+1,234.57" or "45.68%". */
export function formatNumberValue({ value, type, alwaysShowSign }: NumberValue): string {
  if (value == null) return '-';
  const digits = Number.isNaN(value) ? '' : formatNumber(value, 'en-US', '1.0-2');
  return `${alwaysShowSign && value > 0 ? '+' : ''}${digits}${type === 'percent' ? '%' : ''}`;
}
