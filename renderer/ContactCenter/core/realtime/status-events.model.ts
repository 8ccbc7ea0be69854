// The service shortens the field names in these events. `data/statuses/status-records.model.ts`
// converts them to readable names.

/** The content of a "statuses_config_update" event: all statuses, but without descriptions. */
export type CatalogEvent = {
  upd: string;
  st: { id: string; n: string; p: number; f: number; se: number; o: number }[];
};

/** The content of a "status_batch_update" event: the agents whose status has changed. */
export type ActiveStatusesEvent = {
  agents: { id: string; s: string; lc: string; p?: number }[];
};
