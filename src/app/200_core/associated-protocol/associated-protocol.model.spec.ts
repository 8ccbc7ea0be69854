/*
 * Checks two parts of the phone link handling by their return values alone: how a link is turned
 * into a number to dial, and which registry values are produced for Windows. Nothing is written to
 * the registry here.
 */
import { expect, it } from 'vitest';
import { readPhoneLink } from './phone-link.model';
import { applicationValues, protocolValues } from './windows-registry.model';

it.each([
  ['tel:+1 (555) 000-0011', '+15550000011'],
  ['tel:1-555-000-0011', '+15550000011'],
  ['tel:555-000-0011', '+15550000011'],
  ['callto:+44 20 7946 0018', '+442079460018'],
  ['tel:011 44 20 7946 0018', '+442079460018'],
  ['tel:0044-20-7946-0018', '+442079460018'],
  ['brevane:%2B15550000011', '+15550000011'],
  ['callto://+15550000011', '+15550000011'],
  ['tel:+15550000011;ext=12', '+15550000011'],
  ['tel:5550000011,,12', '+15550000011'],
  ['tel:(512) 555-8001 x204', '+15125558001'],
  ['tel:(+49) 30 901820', '+4930901820'],
  ['tel:+49 (0)30 901820', '+4930901820'],
  ['tel:0049 (0)30 901820', '+4930901820'],
  ['tel:+39 (0)6 12345678', '+390612345678'],
  ['tel:(512) 555-8001 %23204', '+15125558001'],
  ['tel:%E2%80%8E+15550000011', '+15550000011'],
  ['tel:911', '911'],
  ['tel:12', '12'],
  ['tel:abc', ''],
  ['tel:+', ''],
])('reads %s as "%s"', (link, number) => expect(readPhoneLink(new URL(link))).toBe(number));

it('registers the application in Windows for the current user', () => {
  // The path contains a space, so the expected open command has it in quotes.
  const executable = String.raw`C:\Program Files\Brevane\Brevane.exe`;
  const values = [...applicationValues('Brevane'), ...protocolValues('Brevane', 'tel', executable)];
  // Flattens each value to one line. The order counts, because toEqual compares the lists item by
  // item.
  expect(values.map(({ key, name = '', data }) => [key, name, data].join(' | '))).toEqual([
    String.raw`HKCU\Software\Brevane\Capabilities | ApplicationName | Brevane`,
    String.raw`HKCU\Software\Brevane\Capabilities | ApplicationDescription | Brevane`,
    String.raw`HKCU\Software\RegisteredApplications | Brevane | Software\Brevane\Capabilities`,
    String.raw`HKCU\Software\Brevane\Capabilities\URLAssociations | tel | Brevane.tel`,
    String.raw`HKCU\Software\Classes\Brevane.tel\DefaultIcon |  | ${executable}`,
    String.raw`HKCU\Software\Classes\Brevane.tel\shell\open\command |  | "${executable}" "%1"`,
  ]);
});
