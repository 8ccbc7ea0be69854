export type NumberValue = {
  value?: number | null;
  type?: 'number' | 'percent';
  /** Whether numbers above zero get a "+". */
  alwaysShowSign?: boolean;
  /** Whether to show the trend with an arrow and a colour. */
  showTrend?: boolean;
  trendUp?: boolean;
  trendPositive?: boolean;
};

const numberFormat = new Intl.NumberFormat('en-US', { maximumFractionDigits: 2 });

/** Returns a string such as "+1,234.57" or "45.68%". */
export function formatNumberValue({ value, type, alwaysShowSign }: NumberValue): string {
  if (value == null) return '-';
  // Formats a string, so that 1.005 is rounded up although its binary value is slightly lower.
  const decimal: `${number}` = `${value}`;
  const digits = Number.isNaN(value) ? '' : numberFormat.format(decimal);
  return `${alwaysShowSign && value > 0 ? '+' : ''}${digits}${type === 'percent' ? '%' : ''}`;
}
