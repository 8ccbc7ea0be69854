import { deepMerge, jsonEqual, objectKeys } from '@core/utils/object-utils.model';
import type {
  BusinessHours,
  Campaign,
  CampaignGeneralSettings,
  DialerSettings,
} from '@data/campaigns/campaign.model';
import type {
  DispositionAssignments,
  DispositionResultCode,
} from '@data/dispositions/disposition.model';
import { isSystemDispositionId } from '@data/dispositions/disposition.model';

/** What the user has changed. A field that is present without a value clears the stored one. */
export type CampaignDelta = Partial<Omit<Campaign, 'generalSettings' | 'dialerSettings'>> & {
  generalSettings?: Partial<Omit<CampaignGeneralSettings, 'businessHours'>> & {
    businessHours?: Partial<BusinessHours>;
  };
  dialerSettings?: DialerSettings;
};

/** Returns the stored campaign itself while there are no changes. */
export function applyDelta(stored: Campaign, delta: CampaignDelta): Campaign {
  if (objectKeys(delta).length === 0) return stored;
  const campaign: Campaign = deepMerge(stored, delta);
  return delta.dialerSettings
    ? {
        ...campaign,
        dialerSettings: mergeDialerSettings(stored.dialerSettings, delta.dialerSettings),
      }
    : campaign;
}

/** Assignments are replaced as a whole, so that those which were removed don't come back. */
export function mergeDialerSettings(
  stored: DialerSettings,
  changes: DialerSettings,
): DialerSettings {
  const dispositionAssignments = changes.dispositionAssignments ?? stored.dispositionAssignments;
  return { ...deepMerge(stored, changes), dispositionAssignments };
}

export function isChanged(stored: Campaign, delta: CampaignDelta): boolean {
  const edited = applyDelta(stored, delta);
  return objectKeys(delta).some((key) => !jsonEqual(stored[key], edited[key]));
}

/**
 * Drops the system dispositions that the dialing mode lacks, and gives the others that it has their
 * default result. Returns the same object if all fit.
 */
export function fitAssignments(
  assignments: DispositionAssignments,
  allowedIds: readonly string[],
  defaults: Partial<Record<string, DispositionResultCode>>,
): DispositionAssignments {
  const missing = allowedIds.filter((id) => isSystemDispositionId(id) && !assignments[id]);
  const kept = Object.entries(assignments).filter(
    ([id]) => !isSystemDispositionId(id) || allowedIds.includes(id),
  );
  if (missing.length === 0 && kept.length === Object.keys(assignments).length) return assignments;
  const added = missing.map((id) => [id, { resultCode: defaults[id] ?? 'Final' }]);
  return Object.fromEntries([...kept, ...added]);
}
