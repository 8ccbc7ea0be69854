import type { LocalPresenceCoverage } from '@data/campaigns/campaign.model';

/** How well a campaign's phone numbers cover the area codes of its record list. */
export type LocalPresenceScore = LocalPresenceCoverage & {
  /** Area codes in the record list without a matching phone number in the account. */
  notInAccountAreaCodes: string[];
  /** The account's phone numbers that cover at least one area code in the record list. */
  suggestedBns: string[];
};

export type CoverageView = LocalPresenceCoverage & {
  /** Set only in the campaigns table. The editor shows the coverage of unsaved changes. */
  campaignId?: string;
  listId: string;
  campaignName: string;
  businessNumbers: readonly string[];
  /** The number of different area codes in the record list. */
  total: number;
  loading: boolean;
  presenceEnabled: boolean;
};

/** A coverage below this percentage is shown as a warning. */
export const LOW_COVERAGE_PERCENT = 60;

export const LOCAL_PRESENCE_COVERAGE_TOOLTIP =
  '<p>This metric shows the percentage and number of unique area codes in your record list that are either directly covered or overlaid by your selected business numbers.</p><p>For example, if your record list has 10 unique area codes and 5 are either directly matched or covered by overlays, the score will be 50% (5 of 10 covered).</p><p>A higher score indicates better coverage and improved connection rates. To optimize effectiveness and avoid being flagged as spam, ensure all unique area codes in your record list are either directly covered or included in overlays, or consider purchasing additional numbers.</p>';
