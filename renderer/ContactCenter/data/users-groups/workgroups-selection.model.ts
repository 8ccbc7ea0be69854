import { unique } from '@core/utils/array-utils.model';
import { getFullUserName } from '../users/user-rules.model';
import type { UsersGroup } from './users-group.model';

/** The guids of the selected workgroups, and whether calls without a workgroup are included. */
export type WorkgroupsSelection = { directCalls?: true; guids: string[] };

/** The ids of the options "Direct calls" and "Calls to my workgroups". */
export const directOptionId = 'direct';
export const mineOptionId = 'mine';

/**
 * Returns the ids of the selected options. If `isFullView` is false, one option covers all of the
 * user's workgroups.
 */
export function toOptionIds(
  { directCalls, guids }: WorkgroupsSelection,
  { isFullView }: { isFullView: boolean },
): string[] {
  const hasSingleWorkgroupOption = !isFullView;
  const workgroupIds = hasSingleWorkgroupOption && guids.length > 0 ? [mineOptionId] : guids;
  return directCalls ? [directOptionId, ...workgroupIds] : workgroupIds;
}

export function toSelection(
  ids: readonly string[],
  groups: readonly UsersGroup[],
): WorkgroupsSelection {
  const workgroupIds = ids.filter((id) => id !== directOptionId);
  const ownGuids = groups.map(({ guid }) => guid);
  const guids = workgroupIds.flatMap((id) => (id === mineOptionId ? ownGuids : [id]));
  const selection: WorkgroupsSelection = { guids: unique(guids) };
  if (ids.includes(directOptionId)) selection.directCalls = true;
  return selection;
}

export const toOption = ({ guid, name, members }: UsersGroup) => ({
  id: guid,
  value: { main: name, sub: members.map(getFullUserName).join(', ') },
});
