/** Returns the id of the element with the report's results, to which the report's tab refers. */
export const tabReportId = (profileId: string): string => `${profileId}__report`;
