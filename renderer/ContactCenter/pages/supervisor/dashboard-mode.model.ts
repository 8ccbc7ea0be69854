/** The live calls, those of campaigns, or the board of agents. */
export type DashboardMode = 'default' | 'outcamp' | 'statuses';
/** The dashboard makes room while a conversation is open beside it. */
export type DashboardViewMode = 'full' | 'collapsed';

const modes: readonly DashboardMode[] = ['default', 'outcamp', 'statuses'];

/** Unknown modes count as the first one. */
export const toTabIndex = (mode: DashboardMode): number => Math.max(0, modes.indexOf(mode));
export const toDashboardMode = (index: number): DashboardMode => modes[index] ?? 'default';
