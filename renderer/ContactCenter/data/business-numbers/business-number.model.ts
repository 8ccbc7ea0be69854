export type SmsMode = 'NotCapable' | 'Capable' | 'Enabled' | 'Disabled';

/** A number of the tenant, with what the signed-in user may do with it. */
export type BusinessNumber = {
  number: string;
  label: string;
  mayCall: boolean;
  mayText: boolean;
  smsMode: SmsMode;
  numberMessagingVerified: boolean;
  isMmsEnabled: boolean;
  isTollFree: boolean;
  /** ISO text; deleted numbers only. */
  whenDeleted?: string;
};
