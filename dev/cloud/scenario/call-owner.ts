import { type Call } from './journal.ts';

/** The id of the voicemail box that all employees share. */
export const GENERAL_VOICEMAIL_BOX_ID = '00000000-0000-0000-0000-000000000001';

/** `id` is the guid of a user or of the general voicemail box, or the number of somebody outside. */
export type CallOwner = { id: string; isOutside: boolean };

/**
 * Returns who is responsible for a call. An unanswered call to a workgroup has no owner, except that its
 * voicemail belongs to the general box.
 */
export function findOwner(call: Call): CallOwner | null {
  const { agents, outsiders, answeredAt, workgroupGuid, voicemail } = call;
  const outsider = outsiders.find(({ role }) => role === 'owner');
  if (outsider) return { id: outsider.phone, isOutside: true };
  const agent = agents.find(({ wasConnected }) => wasConnected) ?? agents[0];
  if (agent && (answeredAt || !workgroupGuid)) return { id: agent.guid, isOutside: false };
  const isInOwnBox = agents.some(({ role }) => role === 'voicemailReceiver');
  return voicemail && !isInOwnBox ? { id: GENERAL_VOICEMAIL_BOX_ID, isOutside: false } : null;
}
