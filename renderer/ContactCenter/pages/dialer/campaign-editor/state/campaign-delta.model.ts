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
 * Lays what the user has changed since the editor was opened over the campaign as it is stored now.
 * If a colleague has started it meanwhile, only what can be changed in every state is taken over, and
 * `isComplete` tells whether that was all.
 */
export function layChangesOver(
  stored: Campaign,
  opened: Campaign,
  edited: Campaign,
): { campaign: Campaign; isComplete: boolean } {
  const campaign = layAllOver(stored, opened, edited);
  if (!hasStartedSince(stored, opened)) return { campaign, isComplete: true };
  const free = layAllOver(stored, opened, keepFreeChanges(opened, edited));
  return { campaign: free, isComplete: deepEqual(free, campaign) };
}

function layAllOver(stored: Campaign, opened: Campaign, edited: Campaign): Campaign {
  const campaign = layOver(stored, opened, edited) as Campaign;
  const { start, end } = campaign.generalSettings;
  const isReversed = !!start && !!end && Date.parse(start) > Date.parse(end);
  return {
    ...campaign,
    state: stored.state,
    // A campaign has one list, so a new one takes the place of the other.
    recordLists: deepEqual(opened.recordLists, edited.recordLists)
      ? stored.recordLists
      : edited.recordLists,
    // The ends of the period were changed by different people, and don't fit each other.
    generalSettings: isReversed
      ? {
          ...campaign.generalSettings,
          start: edited.generalSettings.start,
          end: edited.generalSettings.end,
        }
      : campaign.generalSettings,
  };
}

/** Records are merged by their entries, lists of texts by their elements, and weeks by their days. */
function layOver(stored: unknown, opened: unknown, edited: unknown): unknown {
  if (deepEqual(opened, edited)) return stored;
  const records = [stored ?? {}, opened ?? {}, edited];
  if (records.every(isPlainObject)) {
    const [current = {}, before = {}, after = {}] = records;
    const entries = Object.keys({ ...current, ...before, ...after }).map((key) => [
      key,
      layOver(current[key], before[key], after[key]),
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
    ? after.map((item, index) => layOver(current[index], before[index], item))
    : edited;
}

function hasStartedSince(stored: Campaign, opened: Campaign): boolean {
  const hasStarted = ({ state }: Campaign) => isCampaignInProgress(state) || state === 'Completed';
  const isResumed = opened.state === 'Paused' && stored.state === 'Running';
  return stored.state === 'Preparing' || isResumed || (hasStarted(stored) && !hasStarted(opened));
}

/** Leaves out all changes that a started campaign refuses. */
function keepFreeChanges(opened: Campaign, edited: Campaign): Campaign {
  const { description, businessNumbers, localPresence } = edited.generalSettings;
  return {
    ...opened,
    name: edited.name,
    agents: edited.agents,
    generalSettings: { ...opened.generalSettings, description, businessNumbers, localPresence },
  };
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
