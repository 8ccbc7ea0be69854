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

/** Returns the campaign with the user's changes, or the original object if there are no changes. */
export function applyDelta(campaign: Campaign, delta: CampaignDelta): Campaign {
  if (objectKeys(delta).length === 0) return campaign;
  const editedCampaign: Campaign = deepMerge(campaign, delta);
  if (!delta.dialerSettings) return editedCampaign;
  const dialerSettings = mergeDialerSettings(campaign.dialerSettings, delta.dialerSettings);
  return { ...editedCampaign, dialerSettings };
}

/**
 * Merges the settings, but replaces all disposition assignments. Merging the assignments would
 * bring back removed ones.
 */
export function mergeDialerSettings(
  settings: DialerSettings,
  changes: DialerSettings,
): DialerSettings {
  const dispositionAssignments = changes.dispositionAssignments ?? settings.dispositionAssignments;
  return { ...deepMerge(settings, changes), dispositionAssignments };
}

export function isChanged(campaign: Campaign, delta: CampaignDelta): boolean {
  const editedCampaign = applyDelta(campaign, delta);
  return objectKeys(delta).some((key) => !jsonEqual(campaign[key], editedCampaign[key]));
}

/**
 * Applies the user's changes to the latest version of the campaign. If a colleague has started the
 * campaign in the meantime, changes that are only allowed before the start are dropped.
 */
export function mergeChanges(
  storedCampaign: Campaign,
  campaignBeforeEdit: Campaign,
  editedCampaign: Campaign,
): { campaign: Campaign; hasKeptAllChanges: boolean } {
  const campaign = mergeAllChanges(storedCampaign, campaignBeforeEdit, editedCampaign);
  if (!hasStartedDuringEdit(storedCampaign, campaignBeforeEdit)) {
    return { campaign, hasKeptAllChanges: true };
  }
  const allowedCampaign = mergeAllChanges(
    storedCampaign,
    campaignBeforeEdit,
    keepChangesAllowedAfterStart(campaignBeforeEdit, editedCampaign),
  );
  return { campaign: allowedCampaign, hasKeptAllChanges: deepEqual(allowedCampaign, campaign) };
}

function mergeAllChanges(
  storedCampaign: Campaign,
  campaignBeforeEdit: Campaign,
  editedCampaign: Campaign,
): Campaign {
  const mergedCampaign = mergeValues(
    storedCampaign,
    campaignBeforeEdit,
    editedCampaign,
  ) as Campaign;
  const hasUserChangedList = !deepEqual(campaignBeforeEdit.recordLists, editedCampaign.recordLists);
  return {
    ...mergedCampaign,
    state: storedCampaign.state,
    // A campaign has only one record list, so the user's list replaces the stored one.
    recordLists: hasUserChangedList ? editedCampaign.recordLists : storedCampaign.recordLists,
    generalSettings: correctPeriod(mergedCampaign.generalSettings, editedCampaign.generalSettings),
  };
}

/**
 * Uses the user's dates if the merged dates would make the campaign end before it starts. This
 * happens if the user and a colleague have each changed one of the dates.
 */
function correctPeriod(
  mergedSettings: CampaignGeneralSettings,
  editedSettings: CampaignGeneralSettings,
): CampaignGeneralSettings {
  const { start, end } = mergedSettings;
  const endsBeforeStart = !!start && !!end && Date.parse(end) < Date.parse(start);
  if (!endsBeforeStart) return mergedSettings;
  return { ...mergedSettings, start: editedSettings.start, end: editedSettings.end };
}

/**
 * Merges the user's changes into the stored value. Objects are merged by key, string arrays by
 * element, and weekly business hours by day.
 */
function mergeValues(
  storedValue: unknown,
  valueBeforeEdit: unknown,
  editedValue: unknown,
): unknown {
  if (deepEqual(valueBeforeEdit, editedValue)) return storedValue;
  if (isPlainObject(editedValue)) {
    return mergeObjects(storedValue, valueBeforeEdit ?? {}, editedValue);
  }
  if (Array.isArray(editedValue)) {
    return mergeLists(storedValue ?? [], valueBeforeEdit ?? [], editedValue);
  }
  return editedValue;
}

function mergeObjects(
  storedObject: unknown,
  objectBeforeEdit: unknown,
  editedObject: Record<string, unknown>,
): Record<string, unknown> {
  // If a colleague has removed the object, its unchanged values are needed too.
  if (!isPlainObject(storedObject) || !isPlainObject(objectBeforeEdit)) return editedObject;
  const mergedObject: Record<string, unknown> = {};
  for (const key of Object.keys({ ...storedObject, ...objectBeforeEdit, ...editedObject })) {
    const value = mergeValues(storedObject[key], objectBeforeEdit[key], editedObject[key]);
    if (value !== undefined) mergedObject[key] = value;
  }
  return mergedObject;
}

function mergeLists(
  storedList: unknown,
  listBeforeEdit: unknown,
  editedList: unknown[],
): unknown[] {
  if (!Array.isArray(storedList) || !Array.isArray(listBeforeEdit)) return editedList;
  const allItems: unknown[] = [...storedList, ...listBeforeEdit, ...editedList];
  if (allItems.every((item) => typeof item === 'string')) {
    return mergeItems(storedList, listBeforeEdit, editedList);
  }
  const haveSameLength =
    storedList.length === editedList.length && listBeforeEdit.length === editedList.length;
  if (!haveSameLength) return editedList;
  return editedList.map((item, index) =>
    mergeValues(storedList[index], listBeforeEdit[index], item),
  );
}

/** Applies the user's additions and removals to the stored items. */
function mergeItems(
  storedItems: unknown[],
  itemsBeforeEdit: unknown[],
  editedItems: unknown[],
): unknown[] {
  const removedItems = difference(itemsBeforeEdit, editedItems);
  const addedItems = difference(editedItems, itemsBeforeEdit);
  const keptItems = difference(storedItems, removedItems);
  return [...keptItems, ...difference(addedItems, keptItems)];
}

function hasStartedDuringEdit(storedCampaign: Campaign, campaignBeforeEdit: Campaign): boolean {
  const hasStarted = ({ state }: Campaign) => isCampaignInProgress(state) || state === 'Completed';
  if (storedCampaign.state === 'Preparing') return true;
  if (storedCampaign.state === 'Running' && campaignBeforeEdit.state === 'Paused') return true;
  return hasStarted(storedCampaign) && !hasStarted(campaignBeforeEdit);
}

function keepChangesAllowedAfterStart(
  campaignBeforeEdit: Campaign,
  editedCampaign: Campaign,
): Campaign {
  const { description, businessNumbers, localPresence } = editedCampaign.generalSettings;
  return {
    ...campaignBeforeEdit,
    name: editedCampaign.name,
    agents: editedCampaign.agents,
    generalSettings: {
      ...campaignBeforeEdit.generalSettings,
      description,
      businessNumbers,
      localPresence,
    },
  };
}

/**
 * Removes system dispositions (call outcomes that the system detects) that the dialing mode doesn't
 * support, and adds missing ones with their default result. Returns the original object if nothing
 * changes.
 */
export function fitAssignmentsToMode(
  assignments: DispositionAssignments,
  allowedIds: readonly string[],
  defaultResults: Partial<Record<string, DispositionResultCode>>,
): DispositionAssignments {
  const isAllowed = (id: string) => !isSystemDispositionId(id) || allowedIds.includes(id);
  const missingIds = allowedIds.filter((id) => isSystemDispositionId(id) && !assignments[id]);
  if (missingIds.length === 0 && Object.keys(assignments).every(isAllowed)) return assignments;
  const allowedAssignments = Object.entries(assignments).filter(([id]) => isAllowed(id));
  const missingAssignments = missingIds.map((id) => [
    id,
    { resultCode: defaultResults[id] ?? 'Final' },
  ]);
  return Object.fromEntries([...allowedAssignments, ...missingAssignments]);
}
