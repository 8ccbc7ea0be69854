/*
 * Turns a campaign's name and a record index into what a campaign call needs: the client's number,
 * the business number and the details for the softphone. An unknown campaign throws, but an index
 * past the last record gives an empty client.
 */
import { type CampaignMode } from '../scenario/campaigns.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type CallDetails } from './agent-call.ts';

const modeNumbers: Record<CampaignMode, number> = {
  Progressive: 0,
  Preview: 1,
  Predictive: 2,
  Automatic: 3,
};

export type DialedRecord = { client: string; businessNumber: string; details: CallDetails };

/**
 * Returns the data of a campaign call for the softphone. `recordIndex` is the client's index among
 * all records of the campaign.
 */
export function createDialedRecord(
  { dialer, numbers }: Scenario,
  campaignName: string,
  recordIndex: number,
): DialedRecord {
  const campaign = [...dialer.campaigns.values()].find(
    (candidate) => candidate.uniqueName === campaignName,
  );
  if (!campaign) throw new Error(`There is no campaign ${campaignName}`);
  // Joins the lists in the campaign's own order, so the index runs on from one list to the next.
  // With lists of 3 and 2 rows, index 3 is the first row of the second list.
  const lists = campaign.recordLists.flatMap((id) => dialer.recordLists.get(id) ?? []);
  const record = lists.flatMap(({ rows }) => rows)[recordIndex];
  const [client = ''] = record?.phones ?? [];
  const [firstNumber = ''] = numbers.keys();
  return {
    client,
    businessNumber: campaign.generalSettings.businessNumbers?.[0]?.number ?? firstNumber,
    details: {
      client,
      campid: campaign.campaignId,
      campname: campaign.uniqueName,
      sessid: String(recordIndex),
      campmode: modeNumbers[campaign.campaignMode],
      aa: campaign.dialerSettings?.progressiveDialingSettings?.autoAnswerTimeSecs,
    },
  };
}
