/*
 * Builds first, then starts the cloud, whose switches and address the application needs. At the
 * end, the application closes before the cloud.
 */
import { findLauncher } from './application.ts';
import { buildApplication } from './build.ts';
import { openApplication, startLocalCloud, waitForEnd } from './session.ts';

const launcher = await findLauncher();
await buildApplication('development', launcher.platform);
const cloud = await startLocalCloud();
const application = openApplication(launcher, cloud);
await waitForEnd(application);
await application?.end();
await cloud.stop();
