/** Returns "75:03" for an hour, 15 minutes and 3 seconds. */
export function formatWait(seconds: number): string {
  const total = Math.max(0, Math.floor(seconds));
  return [Math.floor(total / 60), total % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
}

/** Returns "87.50" or "100". */
export const formatLevel = (percent: number): string =>
  Number.isInteger(percent) ? String(percent) : percent.toFixed(2);
