import { commandLineValue } from '../command-line.ts';
import { hasDisplay } from '../desktop.ts';

const ownSwitches = [
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-default-apps',
  '--disable-sync',
  '--disable-auto-reload', // Like Electron, Chromium should not reload failed pages by itself.
  '--hide-crash-restore-bubble',
  '--password-store=basic',
  '--use-mock-keychain',
  '--autoplay-policy=no-user-gesture-required',
  '--test-type', // Suppresses the warning about unsupported switches.
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  ...(hasDisplay
    ? []
    : ['--ozone-platform=headless', '--ozone-override-screen-size=1920,1080', '--disable-gpu']),
];
const unwantedFeatures = ['Translate', 'MediaRouter', 'GlobalMediaControls'];
const isSwitch = (argument: string): boolean => /^--[\w-]+(=|$)/.test(argument);
/** Whether the switch must not be copied from the command line, because `dev/chromium` sets it. */
const isSetHere = (argument: string): boolean =>
  /^--(user-data-dir|disable-features|remote-debugging-\w+)(=|$)/.test(argument);

/**
 * Returns the switches for starting Chromium. They include the switches from this process's command
 * line, because Electron passes those to Chromium too.
 */
export function createChromiumSwitches(dataFolder: string): string[] {
  const commandLineSwitches = process.argv
    .slice(2)
    .filter((argument) => isSwitch(argument) && !isSetHere(argument));
  const disabledFeatures = [...unwantedFeatures];
  const featuresDisabledByUser = commandLineValue('disable-features');
  if (featuresDisabledByUser !== undefined) disabledFeatures.push(featuresDisabledByUser);
  return [
    ...ownSwitches,
    ...commandLineSwitches,
    `--disable-features=${disabledFeatures.join()}`,
    `--user-data-dir=${dataFolder}`,
  ];
}
