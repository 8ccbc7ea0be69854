import { buildApplication } from '../tools/build.ts';

/** The journeys take what is built, so that has to be today's code. */
export default (): Promise<void> => buildApplication('development', 'chromium');
