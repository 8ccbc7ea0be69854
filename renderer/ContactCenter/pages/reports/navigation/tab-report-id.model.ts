/** The id of the element with a report's results, which the tab of the report controls. */
export const tabReportId = (profileId: string): string => `${profileId}__report`;
