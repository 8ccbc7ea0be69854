/*
 * Translates campaigns between the backend's format and the one used in the app. Reading flattens
 * user and number references to plain strings, merges the two lists of disposition assignments
 * into one map and fills gaps with defaults. Saving reverses this and completes the retry rules
 * with the limits of the campaign's own dialing mode.
 */
import {
  mapDispositionAssignmentsFromApi,
  mapDispositionAssignmentsToApi,
} from '../dispositions/disposition-assignments.model';
import {
  defaultWeekSchedule,
  getDefaultRetryPeriodSecs,
  getMaxAttemptsPerRecord,
} from './campaign-rules.model';
import type {
  ArchivedCampaign,
  ArchivedCampaignApiRecord,
  Campaign,
  CampaignApiRecord,
  CampaignMode,
} from './campaign.model';

/** The mode of campaigns that the backend returns without a mode, such as some drafts. */
const defaultMode: CampaignMode = 'Preview';

/**
 * Converts a campaign from the backend's format. Fields that the app doesn't use are kept, because
 * saving the campaign must send them back.
 */
export function mapCampaignFromApi(record: CampaignApiRecord, userTimezone: string): Campaign {
  const { generalSettings, dialerSettings } = record;
  // Timezone and week are filled in separately, as either may be missing. The default week is
  // cloned, so that editing one campaign's hours can't change the shared constant.
  const { timezone, weekSchedule } = generalSettings?.businessHours ?? {};
  return {
    ...record,
    id: record.campaignId,
    name: record.uniqueName ?? '',
    mode: record.campaignMode ?? defaultMode,
    agents: (generalSettings?.agents ?? []).map(({ userGuid }) => userGuid),
    createdBy: record.createdBy.userGuid,
    updatedBy: record.updatedBy?.userGuid,
    generalSettings: {
      ...generalSettings,
      businessHours: {
        timezone: timezone || userTimezone,
        weekSchedule: weekSchedule ?? structuredClone([...defaultWeekSchedule]),
      },
      businessNumbers: generalSettings?.businessNumbers?.map(({ number }) => number),
    },
    dialerSettings: dialerSettings
      ? {
          ...dialerSettings,
          dispositionAssignments: mapDispositionAssignmentsFromApi(dialerSettings),
        }
      : {},
    recordLists: record.recordLists ?? [],
  };
}

/**
 * The spread comes first so that the entries after it win. `updated` and `updatedBy` are set to
 * `undefined`, which JSON leaves out of the request.
 */
export function mapCampaignToApi(campaign: Campaign): CampaignApiRecord {
  const { generalSettings, dialerSettings } = campaign;
  return {
    ...campaign,
    updated: undefined,
    updatedBy: undefined,
    campaignId: campaign.id,
    campaignMode: campaign.mode,
    uniqueName: campaign.name,
    createdBy: { userGuid: campaign.createdBy },
    generalSettings: {
      ...generalSettings,
      businessNumbers: generalSettings.businessNumbers?.map((number) => ({ number })),
      agents: campaign.agents.map((userGuid) => ({ userGuid })),
      start: omitInvalidDate('start', generalSettings.start),
      end: omitInvalidDate('end', generalSettings.end),
    },
    dialerSettings: {
      ...dialerSettings,
      ...mapDispositionAssignmentsToApi(dialerSettings.dispositionAssignments ?? {}, {
        maxAttempts: getMaxAttemptsPerRecord(campaign),
        retryPeriodSecs: getDefaultRetryPeriodSecs(campaign),
      }),
    },
  };
}

/**
 * Deleted campaigns carry their mode in `dialingMode`, not in `campaignMode`.
 */
export function mapArchivedCampaign(record: ArchivedCampaignApiRecord): ArchivedCampaign {
  return { ...record, mode: record.dialingMode ?? defaultMode };
}

/**
 * Returns a valid date unchanged, without reformatting it. A missing date is omitted silently, but
 * a text such as "soon" is also logged.
 */
function omitInvalidDate(field: string, text?: string): string | undefined {
  if (!text) return undefined;
  const isValidDate = !Number.isNaN(Date.parse(text));
  if (isValidDate) return text;
  console.warn(`[CampaignMapper.omitInvalidDate]: ${field} is not a date:`, text);
  return undefined;
}
