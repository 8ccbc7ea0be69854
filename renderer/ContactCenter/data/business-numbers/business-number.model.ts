import type { IsoText } from '@core/utils/iso-text.model';

export type SmsMode = 'NotCapable' | 'Capable' | 'Enabled' | 'Disabled';

/** One of the tenant's phone numbers, and what the signed-in user may do with it. */
export type BusinessNumber = {
  number: string;
  label: string;
  mayCall: boolean;
  mayText: boolean;
  smsMode: SmsMode;
  numberMessagingVerified: boolean;
  isMmsEnabled: boolean;
  isTollFree: boolean;
  /** Set only for deleted numbers. */
  whenDeleted?: IsoText;
};
