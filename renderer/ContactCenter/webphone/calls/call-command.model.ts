import { secondsBetween } from '@core/utils/date-utils.model';
import type { Campaign } from '@data/campaigns/campaign.model';
import { noCallOutcomeId } from '@data/dispositions/disposition.model';

/** The content type of call commands (SIP INFO) and wrap-up reports (SIP MESSAGE). */
export const CALL_CONTROL_CONTENT_TYPE = 'application/bv_text';

/**
 * The platform's commands for a call. Commands for a consultation go through the SIP session of the
 * main call.
 */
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
    /** The business number or line that the call uses. */
    callerInfo: string;
    /** The destination's SIP address. */
    number: string;
  };
};

export const toCommandBody = ({ id, args }: CallCommand): string =>
  JSON.stringify({ command: { id, args } });

/** The keys must stay in this order, because the platform depends on it. */
export type WrapUpEndMessage = {
  Type: 'WrapUpEnd';
  RequestGuid: string;
  AgentDisposition?: string;
  WrapUpTimeSec: number;
  Final?: boolean;
};

/**
 * Creates the message that reports the disposition of a campaign call. Without `campaign`, the
 * message doesn't say whether the disposition is final.
 */
export function createWrapUpEndMessage(
  guid: string,
  idleDate: Date,
  chosenDispositionId: string | null,
  campaign: Pick<Campaign, 'dialerSettings'> | undefined,
): WrapUpEndMessage {
  const campaignDispositions = campaign?.dialerSettings.dispositionAssignments;
  const defaultDispositionId = campaignDispositions ? noCallOutcomeId : undefined;
  const chosenDisposition =
    chosenDispositionId === null ? undefined : campaignDispositions?.[chosenDispositionId];
  const isFinalIfKnown = chosenDisposition && chosenDisposition.resultCode === 'Final';
  return {
    Type: 'WrapUpEnd',
    RequestGuid: guid,
    AgentDisposition: chosenDispositionId ?? defaultDispositionId,
    WrapUpTimeSec: secondsBetween(idleDate, new Date()),
    Final: isFinalIfKnown,
  };
}
