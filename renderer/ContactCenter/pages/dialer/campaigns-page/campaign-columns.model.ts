import { LOCAL_PRESENCE_COVERAGE_TOOLTIP } from '../local-presence/local-presence.model';

export type CampaignColumnType =
  | 'actions'
  | 'status'
  | 'name'
  | 'description'
  | 'schedule'
  | 'agents'
  | 'leads'
  | 'coverage'
  | 'menu';

export type CampaignColumn = {
  type: CampaignColumnType;
  name: string;
  /** An explanation of the column, as HTML. */
  tooltip?: string;
};

/** These columns stay in place when the user scrolls the table sideways. */
export const stickyColumns: readonly CampaignColumn[] = [
  { type: 'actions', name: '' },
  { type: 'status', name: '' },
  { type: 'name', name: 'Name' },
];

export const scrolledColumns: readonly CampaignColumn[] = [
  { type: 'description', name: 'Description' },
  { type: 'agents', name: 'Agents' },
  { type: 'leads', name: 'Records' },
  { type: 'coverage', name: 'Coverage score', tooltip: LOCAL_PRESENCE_COVERAGE_TOOLTIP },
  { type: 'menu', name: '' },
];
