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
  '--test-type', // This suppresses the warning about switches.
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  ...(hasDisplay
    ? []
    : ['--ozone-platform=headless', '--ozone-override-screen-size=1920,1080', '--disable-gpu']),
];
const disabledFeatures = ['Translate', 'MediaRouter', 'GlobalMediaControls'];

/**
 * Returns the switches for starting Chromium: our own, and those of this process's command line,
 * which Electron would also use.
 */
export function chromiumSwitches(dataFolder: string): string[] {
  const given = process.argv.slice(2).filter((argument) => /^--[\w-]+(=|$)/.test(argument));
  const ours = /^--(user-data-dir|disable-features|remote-debugging-\w+)(=|$)/;
  const features = [...disabledFeatures, commandLineValue('disable-features') ?? []].flat();
  return [
    ...ownSwitches,
    ...given.filter((argument) => !ours.test(argument)),
    `--disable-features=${features.join()}`,
    `--user-data-dir=${dataFolder}`,
  ];
}
