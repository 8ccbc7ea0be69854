import { buildApplication } from '../tools/build.ts';

/** Builds the application before the end-to-end tests, so that they test the current code. */
export default (): Promise<void> => buildApplication('development', 'chromium');
