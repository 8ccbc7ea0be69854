import { constants, createContext, runInContext } from 'node:vm';
import type { WindowConfig } from '@bridge/window-config.model';

const requiredAddresses = ['appUrl', 'webuiBaseUrl', 'loginUrl'] as const;
const requiredTexts = [
  'authQueryParam',
  'webTokenName',
  'accessTokenName',
  'refreshTokenName',
] as const;

/**
 * Runs the `app.config` script in a context that contains only `window`. The result is copied as
 * text, so that the script can't access the host's objects.
 */
export function readWindowConfig(script: string): WindowConfig {
  const context = createContext(constants.DONT_CONTEXTIFY);
  runInContext('globalThis.window = { config: {} };', context);
  runInContext(script, context);
  const config = JSON.parse(runInContext('JSON.stringify(window.config)', context));

  const isMissing = (key: string) => typeof config[key] !== 'string' || config[key] === '';
  const missingKeys = [
    ...requiredAddresses.filter((key) => !URL.canParse(config[key])),
    ...requiredTexts.filter(isMissing),
  ];
  if (missingKeys.length > 0) throw new Error(`Missing in the page configuration: ${missingKeys}`);
  return config;
}
