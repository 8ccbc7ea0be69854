import type { IsoText } from '@core/utils/iso-text.model';

/** "Forced" means that the service has switched the check on and the user can't change it. */
export type FdncCheckMode = 'Disabled' | 'Enabled' | 'Forced';

/**
 * Settings for checking the numbers that campaigns call against the national do-not-call registry.
 */
export type FdncSettings = {
  checkFdncForCampaignsMode: FdncCheckMode;
  /** The time of the last change. Further changes are refused for `updatePeriodInSeconds`. */
  updatedAt: IsoText;
  updatePeriodInSeconds: number;
};

export const isCheckOn = ({ checkFdncForCampaignsMode }: Partial<FdncSettings>): boolean =>
  checkFdncForCampaignsMode !== 'Disabled';

/** Thrown when the settings can't be changed yet, because the last change is too recent. */
export class FdncRateLimitError extends Error {
  override readonly name = 'FdncRateLimitError';
}

/** Returns how long the user must wait before the next change. `now` is in ms. */
export function secondsUntilChange(
  { updatedAt = '', updatePeriodInSeconds = 0 }: Partial<FdncSettings>,
  now: number,
): number {
  const lastChangeTime = Date.parse(updatedAt);
  if (Number.isNaN(lastChangeTime)) return 0;
  const nextChangeTime = lastChangeTime + updatePeriodInSeconds * 1000;
  return Math.max(0, Math.ceil((nextChangeTime - now) / 1000));
}
