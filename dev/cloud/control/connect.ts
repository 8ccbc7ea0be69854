import { type CloudControl } from './control.ts';
import { connectOperations, type Remote } from './operations.ts';

/** The control API of a cloud that runs in another process; this works in a page too. */
export const connectControl = (address: string): Remote<CloudControl> =>
  connectOperations<CloudControl>(`${address}/_control`);
