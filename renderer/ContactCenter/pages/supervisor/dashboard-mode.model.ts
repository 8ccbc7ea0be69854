/** The tabs of the dashboard: live calls, campaign calls, and the board of agents. */
export type DashboardMode = 'default' | 'outcamp' | 'statuses';
/** The dashboard is collapsed while a conversation is open beside it. */
export type DashboardViewMode = 'full' | 'collapsed';

export const dashboardTabs = [
  { mode: 'default', id: 'calls-tab', contentId: 'calls', label: 'Calls' },
  {
    mode: 'outcamp',
    id: 'campaign-calls-tab',
    contentId: 'campaign-calls',
    label: 'Campaign calls',
  },
  { mode: 'statuses', id: 'statuses-tab', contentId: 'statuses', label: 'Statuses' },
] as const;

/** Returns the first tab for an unknown mode, because storage may contain any value. */
export const toTabIndex = (mode: DashboardMode): number =>
  Math.max(
    0,
    dashboardTabs.findIndex((tab) => tab.mode === mode),
  );
export const toDashboardMode = (index: number): DashboardMode =>
  dashboardTabs[index]?.mode ?? 'default';
