import type { IsoText } from '@core/utils/iso-text.model';

/** "Forced" means that the service decides, and nothing can be changed here. */
export type FdncCheckMode = 'Disabled' | 'Enabled' | 'Forced';

/**
 * Whether the numbers that campaigns call are checked against the national do-not-call registry.
 */
export type FdncSettings = {
  checkFdncForCampaignsMode: FdncCheckMode;
  /** The time of the last change. For a while after it there can't be another. */
  updatedAt: IsoText;
  updatePeriodInSeconds: number;
};

export const isCheckOn = ({ checkFdncForCampaignsMode }: Partial<FdncSettings>): boolean =>
  checkFdncForCampaignsMode !== 'Disabled';

/** Thrown when the settings were changed only a short while ago. */
export class FdncRateLimitError extends Error {
  override readonly name = 'FdncRateLimitError';
}

/** Returns for how long the setting can't be changed yet. `now` is in ms. */
export function secondsUntilChange(
  { updatedAt = '', updatePeriodInSeconds = 0 }: Partial<FdncSettings>,
  now: number,
): number {
  const end = Date.parse(updatedAt) + updatePeriodInSeconds * 1000;
  return Math.max(0, Math.ceil((end - now) / 1000)) || 0; // without a readable date
}
