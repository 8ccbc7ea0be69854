import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createEnvironment } from './environment.model';

// The sources and the bundle are both in a folder named `main`, so this path works for both.
const hostFolder = join(import.meta.dirname, '../main');

export const environment = createEnvironment(
  JSON.parse(readFileSync(join(hostFolder, 'config.json'), 'utf8')),
  {
    hostFolder,
    executable: process.execPath,
    production: process.env['BREVANE_ENVIRONMENT'] !== 'development',
  },
);
