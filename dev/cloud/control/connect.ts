import { type CloudControl } from './control.ts';
import { type Remote } from './operations.model.ts';
import { connectOperations } from './operations.ts';

/** Connects to the control API of a cloud in another process. This also works in a page. */
export const connectControl = (address: string): Remote<CloudControl> =>
  connectOperations<CloudControl>(`${address}/_control`);
