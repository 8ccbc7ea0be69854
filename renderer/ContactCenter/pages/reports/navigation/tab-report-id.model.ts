/** Returns the id of the element that contains the report's results. The report's tab refers to it. */
export const tabReportId = (profileId: string): string => `${profileId}__report`;
