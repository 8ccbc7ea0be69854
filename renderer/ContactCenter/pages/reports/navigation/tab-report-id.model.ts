/** Returns the id of the element that contains the report's results, so that its tab can refer to it. */
export const tabReportId = (profileId: string): string => `${profileId}__report`;
