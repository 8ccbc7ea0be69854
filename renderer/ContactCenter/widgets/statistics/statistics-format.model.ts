/** Formats a waiting time in minutes and seconds. For example, 4503 seconds are "75:03". */
export function formatWait(seconds: number): string {
  const total = Math.max(0, Math.floor(seconds));
  return [Math.floor(total / 60), total % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
}

/** Formats the service level without a percent sign, for example "87.50" or "100". */
export const formatLevel = (percent: number): string =>
  Number.isInteger(percent) ? String(percent) : percent.toFixed(2);
