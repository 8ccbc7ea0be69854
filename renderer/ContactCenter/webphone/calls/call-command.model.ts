import { secondsBetween } from '@core/utils/date-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';
import { noCallOutcomeId } from '@data/dispositions/disposition.model';

/** Of the INFO commands and the wrap-up MESSAGE. */
export const CALL_CONTROL_CONTENT_TYPE = 'application/bv_text';

/** What an agent can have the platform do with a call. A consultation's commands go over its main call. */
export const CallCommandId = {
  ReturnFromMenu: 0,
  Hold: 1,
  DialConsultant: 2,
  Transfer: 3,
  TerminateConsultant: 4,
  SwitchBetweenCalls: 5,
  MergeAll: 6,
  TerminateAll: 7,
  SwitchToMainCall: 8,
  SwitchToConsultant: 9,
} as const;
export type CallCommandId = (typeof CallCommandId)[keyof typeof CallCommandId];

export type CallCommand = {
  id: CallCommandId;
  args?: {
    /** The number that the call is on. */
    callerInfo: string;
    /** The destination's SIP address. */
    number: string;
  };
};

export const toCommandBody = ({ id, args }: CallCommand): string =>
  JSON.stringify({ command: { id, args } });

/** The platform reads the keys in this order. */
type WrapUpEndMessage = {
  Type: 'WrapUpEnd';
  RequestGuid: string;
  AgentDisposition?: string;
  WrapUpTimeSec: number;
  Final?: boolean;
};

/** How the agent closed a campaign call; without a campaign nothing is known of its outcomes. */
export function createWrapUpEndMessage(
  guid: string,
  idleDate: Date,
  dispositionId: string | null,
  campaign: Pick<Campaign, 'dialerSettings'> | undefined,
): WrapUpEndMessage {
  const assignments = campaign?.dialerSettings.dispositionAssignments;
  const result = dispositionId === null ? undefined : assignments?.[dispositionId];
  return {
    Type: 'WrapUpEnd',
    RequestGuid: guid,
    AgentDisposition: dispositionId ?? (assignments ? noCallOutcomeId : undefined),
    WrapUpTimeSec: secondsBetween(idleDate, new Date()),
    Final: result && result.resultCode === 'Final',
  };
}
