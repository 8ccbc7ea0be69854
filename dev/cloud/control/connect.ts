import { type CloudControl } from './control.ts';
import { type Remote } from './operations.model.ts';
import { connectOperations } from './operations.ts';

/**
 * Connects to the control API of a simulated cloud that runs in another process. Works in Node and
 * in browsers.
 */
export const connectControl = (address: string): Remote<CloudControl> =>
  connectOperations<CloudControl>(`${address}/_control`);
