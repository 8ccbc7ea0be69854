/** The event "statuses_config_update": the whole catalog, without descriptions. */
export type CatalogEvent = {
  upd: string;
  st: { id: string; n: string; p: number; f: number; se: number; o: number }[];
};

/** The event "status_batch_update": the agents whose status changed. */
export type ActiveStatusesEvent = {
  agents: { id: string; s: string; lc: string; p?: number }[];
};
