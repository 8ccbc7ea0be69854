/** A registry value of the current user. If it has no name, it is the default value of its key. */
export type RegistryValue = { key: string; name?: string; data: string };

/** Returns the registry keys that register the application as a handler of URL schemes. */
export function createRegistryKeys(application: string) {
  const LocalCapabilitiesKey = `Software\\${application}\\Capabilities`;
  const CapabilitiesKey = `HKCU\\${LocalCapabilitiesKey}`;
  const getBaseProtocolKey = (scheme: string) =>
    `HKCU\\Software\\Classes\\${application}.${scheme}`;
  return {
    LocalCapabilitiesKey,
    CapabilitiesKey,
    URLAssociationsKey: `${CapabilitiesKey}\\URLAssociations`,
    RegisteredApplicationsKey: 'HKCU\\Software\\RegisteredApplications',
    getBaseProtocolKey,
    getDefaultIconKey: (scheme: string) => `${getBaseProtocolKey(scheme)}\\DefaultIcon`,
    getShellCommandKey: (scheme: string) => `${getBaseProtocolKey(scheme)}\\shell\\open\\command`,
  };
}

export function applicationValues(application: string): RegistryValue[] {
  const keys = createRegistryKeys(application);
  return [
    { key: keys.CapabilitiesKey, name: 'ApplicationName', data: application },
    { key: keys.CapabilitiesKey, name: 'ApplicationDescription', data: application },
    { key: keys.RegisteredApplicationsKey, name: application, data: keys.LocalCapabilitiesKey },
  ];
}

export function protocolValues(
  application: string,
  scheme: string,
  executable: string,
): RegistryValue[] {
  const keys = createRegistryKeys(application);
  return [
    { key: keys.URLAssociationsKey, name: scheme, data: `${application}.${scheme}` },
    { key: keys.getDefaultIconKey(scheme), data: executable },
    { key: keys.getShellCommandKey(scheme), data: `"${executable}" "%1"` },
  ];
}

/** Returns the arguments for the system's `reg` program. */
export const keyArguments = (key: string): string[] => ['add', key, '/f'];
export const valueArguments = ({ key, name, data }: RegistryValue): string[] => [
  'add',
  key,
  ...(name === undefined ? ['/ve'] : ['/v', name]),
  ...['/t', 'REG_SZ', '/d', data, '/f'],
];
