import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import { isGuid } from '@core/utils/guid-utils.model';

export type SupervisionTarget = {
  guid: string;
  command: SessionSupervisionMode;
  telNodeId: string;
};

const modes: readonly unknown[] = [
  'Spy',
  'Whisper',
  'BargeIn',
  'Intercept',
] satisfies SessionSupervisionMode[];
const isMode = (value: unknown): value is SessionSupervisionMode => modes.includes(value);

/**
 * Reads the call to supervise from global variables. The app itself never sets these variables, but
 * a supervisor can set them in the browser's console. Returns null if a variable is missing or
 * invalid.
 */
export function readSupervisionTarget(globals: object): SupervisionTarget | null {
  const { guid, command, telNodeId } = globals as Record<string, unknown>;
  if (typeof guid !== 'string' || !isGuid(guid) || !isMode(command)) return null;
  if (typeof telNodeId !== 'string' || !/^[\w.-]+$/.test(telNodeId)) return null;
  return { guid, command, telNodeId };
}
