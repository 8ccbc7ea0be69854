/*
 * Derives a report's initial settings from its profile and the user's time zone. Analyses start
 * with a mode, breakdowns and no search type, whereas logs have neither mode nor breakdowns and
 * search by client.
 */
import { isAnalyticsReportProfileId } from '../report.model';
import { DEFAULT_PERIOD_ID } from '../report-period.model';
import { findFilter, getDefaultBreakdowns, type ReportProfile } from '../report-profile.model';
import type { ReportPreferences } from './report-preferences.model';

/** Returns the settings that a report has until the user changes them. */
export function DefaultPreferencesFactory({
  profile,
  userTimeZone,
}: {
  profile: ReportProfile;
  userTimeZone: string;
}): ReportPreferences {
  const isAnalysis = isAnalyticsReportProfileId(profile.id);
  // The fallback applies if the profile has no date filter, or if that filter names no preset.
  const id = findFilter(profile, 'date')?.options?.defaultPreset ?? DEFAULT_PERIOD_ID;
  return {
    reportProfileId: profile.id,
    isCompact: false,
    filters: {},
    period: { id, timezoneId: userTimeZone },
    sorting: {},
    search: { target: '', type: isAnalysis ? null : 'client' },
    ...(isAnalysis && { mode: profile.defaultMode, breakdowns: getDefaultBreakdowns(profile) }),
  };
}
