import { constants, createContext, runInContext } from 'node:vm';
import type { WindowConfig } from '@bridge/window-config.model';

const addresses = ['appUrl', 'webuiBaseUrl', 'loginUrl'] as const;
const texts = ['authQueryParam', 'webTokenName', 'accessTokenName', 'refreshTokenName'] as const;

/**
 * Runs the script of `app.config` in a context that holds nothing but `window`, and takes the
 * result over as text: no object of the host is in reach of it.
 */
export function readWindowConfig(script: string): WindowConfig {
  const context = createContext(constants.DONT_CONTEXTIFY);
  runInContext('globalThis.window = { config: {} };', context);
  runInContext(script, context);
  const config = JSON.parse(runInContext('JSON.stringify(window.config)', context));

  const missing = [
    ...addresses.filter((key) => !URL.canParse(config[key])),
    ...texts.filter((key) => typeof config[key] !== 'string' || config[key] === ''),
  ];
  if (missing.length > 0) throw new Error(`Missing in the page configuration: ${missing}`);
  return config;
}
