type Names = {
  tenantIdx: number;
  userGuid: string;
  /** Spreads the users of all tenants over several channels. */
  presenceIndex: string;
  isSupervisor: boolean;
};

/** The channels of the signed-in user. */
export type RealtimeChannels = Record<
  'rtsData' | 'rtsGlobal' | 'tenant' | 'user' | 'unsGlobal',
  string
>;

export function createRealtimeChannels(names: Names): RealtimeChannels {
  const { tenantIdx, userGuid, presenceIndex, isSupervisor } = names;
  const tenant = `tenant_${tenantIdx}`;
  return {
    rtsData: isSupervisor ? `rts_tenant:stat:${tenantIdx}` : `rts_tenant:${tenantIdx}`,
    rtsGlobal: `rts_global${presenceIndex}`,
    tenant,
    user: `${tenant}:user_${userGuid}`,
    unsGlobal: `uns_global${presenceIndex}`,
  };
}
