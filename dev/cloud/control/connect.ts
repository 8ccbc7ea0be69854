import { type CloudControl } from './control.ts';
import { type TelephonyControl } from '../telephony/index.ts';
import { connectOperations, type Remote } from './operations.ts';

/** The control API of a cloud that runs in another process; this works in a page too. */
export const connectControl = (address: string): Remote<CloudControl> =>
  connectOperations<CloudControl>(`${address}/_control`);

export const connectTelephony = (address: string): Remote<TelephonyControl> =>
  connectOperations<TelephonyControl>(`${address}/_control/telephony`);
