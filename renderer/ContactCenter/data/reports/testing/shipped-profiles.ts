/*
 * Gives tests the report profiles from the application's own JSON file, so that they run against
 * real definitions instead of invented ones. It also supplies empty catalogs and a factory for
 * statuses.
 */
import type { MainStatus } from '../../statuses/main-status.model';
import definitions from '../../../assets/features/reports.json';
import type { ReportCatalogs } from '../profiles/column-sources.model';
import { mapReportProfile } from '../profiles/map-profile.model';
import type { ReportProfileDefinition } from '../profiles/profile-definition.model';
import type { ReportProfile } from '../report-profile.model';

/**
 * The cast skips type checking: a mistake in the JSON file shows up only when a test runs.
 */
export const shippedDefinitions = definitions as unknown as ReportProfileDefinition[];

export const noCatalogs: ReportCatalogs = {
  dispositions: [],
  statuses: [],
  managerRole: undefined,
};

/** Creates a report's profile from the profiles file that the application ships with. */
export function getShippedProfile(
  id: string,
  catalogs: Partial<ReportCatalogs> = {},
): ReportProfile {
  const definition = shippedDefinitions.find((definition) => definition.id === id);
  if (!definition) throw new Error(`There is no profile ${id}`);
  // The given catalogs replace the empty ones one by one, so a test passes only those it needs.
  return mapReportProfile(definition, { ...noCatalogs, ...catalogs });
}

export const createStatus = (id: string, fields: Partial<MainStatus>): MainStatus => ({
  id,
  name: 'Lunch',
  systemPresence: 'dnd',
  selectable: 'selectable',
  isSystem: false,
  isDeleted: false,
  ...fields,
});
