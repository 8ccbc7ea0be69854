import { type Call } from './journal.ts';

/** Stands for the voicemail box that is nobody's own. */
export const GENERAL_VOICEMAIL_BOX_ID = '00000000-0000-0000-0000-000000000001';

/** A user or the general voicemail box by its guid, somebody outside by their number. */
export type CallOwner = { id: string; isOutside: boolean };

/** The one whose call it is. A group's call that nobody took belongs to nobody, its voicemail to the general box. */
export function findOwner(call: Call): CallOwner | null {
  const { agents, outsiders, answeredAt, workgroupGuid, voicemail } = call;
  const outsider = outsiders.find(({ role }) => role === 'owner');
  if (outsider) return { id: outsider.phone, isOutside: true };
  const agent = agents.find(({ wasConnected }) => wasConnected) ?? agents[0];
  if (agent && (answeredAt || !workgroupGuid)) return { id: agent.guid, isOutside: false };
  const isInOwnBox = agents.some(({ role }) => role === 'voicemailReceiver');
  return voicemail && !isInOwnBox ? { id: GENERAL_VOICEMAIL_BOX_ID, isOutside: false } : null;
}
