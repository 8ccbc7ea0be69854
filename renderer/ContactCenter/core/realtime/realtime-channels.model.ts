type Names = {
  tenantIdx: number;
  userGuid: string;
  presenceIndex: string;
};

/**
 * The names of the channels. Calls and messages arrive in `rtsData`, or in `rtsStatData` for
 * supervisors. `rtsGlobal` and `unsGlobal` carry no messages. The page enters these two channels to
 * report that the user is present.
 */
export type RealtimeChannels = Record<
  'rtsData' | 'rtsStatData' | 'rtsGlobal' | 'tenant' | 'user' | 'unsGlobal',
  string
>;

export function createRealtimeChannels(names: Names): RealtimeChannels {
  const { tenantIdx, userGuid, presenceIndex } = names;
  const tenant = `tenant_${tenantIdx}`;
  return {
    rtsData: `rts_tenant:${tenantIdx}`,
    rtsStatData: `rts_tenant:stat:${tenantIdx}`,
    rtsGlobal: `rts_global${presenceIndex}`,
    tenant,
    user: `${tenant}:user_${userGuid}`,
    unsGlobal: `uns_global${presenceIndex}`,
  };
}
