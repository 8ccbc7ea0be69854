import { type Call } from './journal.ts';

/** The id of the voicemail box that all employees share. */
export const GENERAL_VOICEMAIL_BOX_ID = '00000000-0000-0000-0000-000000000001';

/** `id` is a user's guid, `GENERAL_VOICEMAIL_BOX_ID` or, if `isOutside` is true, a phone number. */
export type CallOwner = { id: string; isOutside: boolean };

/**
 * Returns who is responsible for a call. An unanswered call to a workgroup has no owner, unless the
 * client left a voicemail in the general voicemail box. In that case, the box is the owner.
 */
export function findOwner(call: Call): CallOwner | null {
  const { agents, outsiders, answeredAt, workgroupGuid, voicemail } = call;
  const outsideOwner = outsiders.find(({ role }) => role === 'owner');
  if (outsideOwner) return { id: outsideOwner.phone, isOutside: true };
  const mainAgent = agents.find(({ wasConnected }) => wasConnected) ?? agents[0];
  const wasMissedByWorkgroup = !answeredAt && !!workgroupGuid;
  if (mainAgent && !wasMissedByWorkgroup) return { id: mainAgent.guid, isOutside: false };
  const hasAgentReceivedVoicemail = agents.some(({ role }) => role === 'voicemailReceiver');
  const isInGeneralBox = voicemail !== null && !hasAgentReceivedVoicemail;
  return isInGeneralBox ? { id: GENERAL_VOICEMAIL_BOX_ID, isOutside: false } : null;
}
