import { isPlainObject } from '@core/utils/object-utils.model';

const kinds = ['audioinput', 'audiooutput', 'videoinput'] as const;
export type DeviceKind = (typeof kinds)[number];
export type MediaDevice = { deviceId: string; kind: DeviceKind; label: string };

/** Keys in the browser's storage. The last one is misspelt, but stored data already uses it. */
export const MediaDeviceStorageKey: Record<DeviceKind, string> = {
  audioinput: 'media.audio.input.device',
  audiooutput: 'media.audio.output.device',
  videoinput: 'media.video.input.devic',
};

export class MicrophoneNotAllowedError extends Error {}

/** The browser leaves ids and labels empty until the user has allowed access to the microphone. */
export const toMediaDevice = ({ deviceId, kind, label }: MediaDeviceInfo): MediaDevice => ({
  deviceId: deviceId || 'default',
  kind,
  label: label || 'Default',
});

export const isMediaDevice = (value: unknown): value is MediaDevice =>
  isPlainObject(value) &&
  typeof value['deviceId'] === 'string' &&
  typeof value['label'] === 'string' &&
  kinds.some((kind) => kind === value['kind']);

export const isSameDevice = (a: MediaDevice, b: MediaDevice): boolean =>
  a.kind === b.kind && a.deviceId === b.deviceId;

/** Also compares labels, because the id stays "default" when the default device changes. */
export const isSameChoice = (a: MediaDevice | null, b: MediaDevice | null): boolean =>
  a?.deviceId === b?.deviceId && a?.label === b?.label;

export function findDefaultDevice(
  devices: readonly MediaDevice[],
  kind: DeviceKind,
): MediaDevice | null {
  const devicesOfKind = devices.filter((device) => device.kind === kind);
  const defaultDevice = devicesOfKind.find(
    ({ deviceId, label }) => deviceId === 'default' || label.toLowerCase() === 'default',
  );
  return defaultDevice ?? devicesOfKind[0] ?? null;
}
