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

const numberFormat = new Intl.NumberFormat('en-US', { maximumFractionDigits: 2 });

/** Returns a text such as "+1,234.57" or "45.68%". */
export function formatNumberValue({ value, type, alwaysShowSign }: NumberValue): string {
  if (value == null) return '-';
  const decimal: `${number}` = `${value}`; // Rounds 1.005 up, which as a number lies below.
  const digits = Number.isNaN(value) ? '' : numberFormat.format(decimal);
  return `${alwaysShowSign && value > 0 ? '+' : ''}${digits}${type === 'percent' ? '%' : ''}`;
}
