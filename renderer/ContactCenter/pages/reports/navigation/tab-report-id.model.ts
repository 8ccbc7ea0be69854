/** Returns the id of the element with the report's results. The report's tab refers to this id. */
export const tabReportId = (profileId: string): string => `${profileId}__report`;
