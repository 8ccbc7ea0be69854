import { type CloudControl } from './control.ts';
import { type Remote } from './operations.model.ts';
import { connectOperations } from './operations.ts';

/** The control API of a cloud that runs in another process; this works in a page too. */
export const connectControl = (address: string): Remote<CloudControl> =>
  connectOperations<CloudControl>(`${address}/_control`);
