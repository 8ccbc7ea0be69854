import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createEnvironment } from './environment.model';

// This path works for the sources and for the bundle, which is also in a folder named `main`.
const hostFolder = join(import.meta.dirname, '../main');

export const environment = createEnvironment(
  JSON.parse(readFileSync(join(hostFolder, 'config.json'), 'utf8')),
  {
    hostFolder,
    executable: process.execPath,
    production: process.env['BREVANE_ENVIRONMENT'] !== 'development',
  },
);
