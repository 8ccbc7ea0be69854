import { difference } from '@core/utils/array-utils.model';
import {
  deepEqual,
  deepMerge,
  isPlainObject,
  jsonEqual,
  objectKeys,
} from '@core/utils/object-utils.model';
import { isCampaignInProgress } from '@data/campaigns/campaign-rules.model';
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

/** The user's unsaved changes to a campaign. Setting a key to undefined clears the stored value. */
export type CampaignDelta = Partial<Omit<Campaign, 'generalSettings' | 'dialerSettings'>> & {
  generalSettings?: Partial<Omit<CampaignGeneralSettings, 'businessHours'>> & {
    businessHours?: Partial<BusinessHours>;
  };
  dialerSettings?: DialerSettings;
};

/** Returns the campaign with the user's changes, or `stored` itself if there are no changes. */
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

/**
 * Merges the settings, except for the disposition assignments. The new assignments replace the
 * stored ones, because removed assignments would reappear otherwise.
 */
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
 * Applies the user's changes to the campaign as it is stored now. If a colleague has started it,
 * changes that are no longer allowed are dropped, and `isComplete` is false if there were any.
 */
export function mergeChanges(
  stored: Campaign,
  opened: Campaign,
  edited: Campaign,
): { campaign: Campaign; isComplete: boolean } {
  const campaign = mergeAllChanges(stored, opened, edited);
  if (!hasStartedSince(stored, opened)) return { campaign, isComplete: true };
  const allowed = mergeAllChanges(stored, opened, keepChangesAllowedAfterStart(opened, edited));
  return { campaign: allowed, isComplete: deepEqual(allowed, campaign) };
}

function mergeAllChanges(stored: Campaign, opened: Campaign, edited: Campaign): Campaign {
  const campaign = mergeValues(stored, opened, edited) as Campaign;
  const { start, end } = campaign.generalSettings;
  const isReversed = !!start && !!end && Date.parse(start) > Date.parse(end);
  return {
    ...campaign,
    state: stored.state,
    // A campaign has only one record list, so the user's list replaces the stored one.
    recordLists: deepEqual(opened.recordLists, edited.recordLists)
      ? stored.recordLists
      : edited.recordLists,
    // If the user and a colleague have each changed one of the dates, the campaign may end before
    // it starts. The user's dates win.
    generalSettings: isReversed
      ? {
          ...campaign.generalSettings,
          start: edited.generalSettings.start,
          end: edited.generalSettings.end,
        }
      : campaign.generalSettings,
  };
}

/** Merges objects by key, string arrays by element, and the business hours of a week by day. */
function mergeValues(stored: unknown, opened: unknown, edited: unknown): unknown {
  if (deepEqual(opened, edited)) return stored;
  const records = [stored ?? {}, opened ?? {}, edited];
  if (records.every(isPlainObject)) {
    const [current = {}, before = {}, after = {}] = records;
    const entries = Object.keys({ ...current, ...before, ...after }).map((key) => [
      key,
      mergeValues(current[key], before[key], after[key]),
    ]);
    return Object.fromEntries(entries.filter(([, value]) => value !== undefined));
  }
  const lists = [stored ?? [], opened ?? [], edited];
  if (!lists.every(Array.isArray)) return edited;
  const [current = [], before = [], after = []] = lists;
  if (lists.flat().every((item) => typeof item === 'string')) {
    const kept = difference(current, difference(before, after));
    return [...kept, ...difference(difference(after, before), kept)];
  }
  return current.length === after.length && before.length === after.length
    ? after.map((item, index) => mergeValues(current[index], before[index], item))
    : edited;
}

function hasStartedSince(stored: Campaign, opened: Campaign): boolean {
  const hasStarted = ({ state }: Campaign) => isCampaignInProgress(state) || state === 'Completed';
  const isResumed = opened.state === 'Paused' && stored.state === 'Running';
  return stored.state === 'Preparing' || isResumed || (hasStarted(stored) && !hasStarted(opened));
}

function keepChangesAllowedAfterStart(opened: Campaign, edited: Campaign): Campaign {
  const { description, businessNumbers, localPresence } = edited.generalSettings;
  return {
    ...opened,
    name: edited.name,
    agents: edited.agents,
    generalSettings: { ...opened.generalSettings, description, businessNumbers, localPresence },
  };
}

/**
 * Adapts the system dispositions (call outcomes that the system detects) to the dialing mode.
 * Removes those that the mode doesn't have, and adds missing ones with their default result.
 * Returns the same object if nothing changes.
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
