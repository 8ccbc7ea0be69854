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

/** Thrown when the settings were changed only a short while ago. */
export class FdncRateLimitError extends Error {
  override readonly name = 'FdncRateLimitError';
}
